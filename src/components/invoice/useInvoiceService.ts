import { useCustomerService } from '@/components/service/useCustomerService'
import { useSubmit } from '@/composables/useSubmit'
import { useMyStore } from '@/store/modules/my'
import { whileHere } from '@/utils/layers'

/** Opens customer service from an invoice page. `page` tells it which page the user comes from. */
export function useInvoiceService(page: string) {
  const { getMenuData } = useMyStore()
  const { contactService } = useCustomerService()
  const { submit } = useSubmit()

  const customerService = () =>
    submit(async () => {
      const { customer_type } = await whileHere(getMenuData())
      await contactService(page, { customer_type })
    })

  return { customerService }
}
