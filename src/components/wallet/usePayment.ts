import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { whileHere } from '@/utils/layers'
import { withField } from '@/utils/link'

interface Payment {
  type: 'quelvor' | 'juhe' | 'pps'
  /** Yuan. For the delivery wallets the user chooses the amount on the page that opens. */
  amount?: number
  /** The `flag` of the chosen payment method. */
  platform?: string
}

/**
 * Opens the page where a wallet is recharged. That page reports nothing back, so a shown balance must be loaded again.
 */
export function usePayment() {
  const router = useRouter()

  async function openPayment(payment: Payment) {
    const { data } = await whileHere($api.call<{ url?: string }>('/service/recharge/', { ...payment }))
    const address = data?.url ?? ''
    const url = payment.type === 'quelvor' ? address : withField(address, 'is_app=1')
    await router.push(pageInput('/webview', { url, title: '充值', hideBack: true }, { hidden: true }))
  }

  return { openPayment }
}
