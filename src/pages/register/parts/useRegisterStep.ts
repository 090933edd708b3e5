import { useCustomerService } from '@/components/service/useCustomerService'
import { useRegisterStore } from '@/store/modules/register'
import { dial } from '@/utils/device'
import { Statistic } from '@/utils/statistic'

/** What all steps of the sign-up do; the route's name begins the names under which each is counted. */
export function useRegisterStep(page: string) {
  const register = useRegisterStore()
  const { contactService } = useCustomerService()

  const report = (step: string) => Statistic.eventTrig('register', { action: page + step })

  /** Whoever isn't served inside the app can call. */
  function contact() {
    report('__btn_service')
    return contactService(page, register.baseData, dial)
  }

  report('__init')
  register.registerIndex().catch(() => {})

  return { report, contact }
}
