import { useCustomerService } from '@/components/service/useCustomerService'
import { useRegisterStore } from '@/store/modules/register'
import { dial } from '@/utils/device'
import { Statistic } from '@/utils/statistic'

/** What all steps of the sign-up share. `page` is the route's name; names in the statistics begin with it. */
export function useRegisterStep(page: string) {
  const register = useRegisterStore()
  const { contactService } = useCustomerService()

  const report = (step: string) => Statistic.eventTrig('register', { action: page + step })

  /** Opens customer service. A merchant who can't open it from the app calls by phone. */
  function contact() {
    report('__btn_service')
    return contactService(page, register.baseData, dial)
  }

  report('__init')
  register.registerIndex().catch(() => {})

  return { report, contact }
}
