/*
 * Loads the couriers for the stored shop and connects them to the binding of a courier. Both ways
 * out, finish and skip, first offer aggregated delivery and then open the order list; they differ
 * only in what is reported.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useLogisticBinding } from '@/components/logistic/binding/useLogisticBinding'
import { useJuhe } from '@/components/logistic/juhe/useJuhe'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { LogisticList } from '@/types/logistic'
import { withLists } from '@/utils/data'
import { service } from '@/utils/service'
import { useRegisterStep } from '../../parts/useRegisterStep'

const page = 'registerLogistic'

/** The last step of the sign-up: the couriers that the new shop can call. */
export function useLogisticStep() {
  const router = useRouter()
  const { report, contact } = useRegisterStep(page)
  const { isSending, submit } = useSubmit()
  const { offerJuhe } = useJuhe(page)
  const { id: shop_id = 0 } = service.getRegisterShopInfo()

  const providers = useLoad(async () => {
    const { data } = await $api.call<LogisticList>('/register/getLogisticList/', { shop_id })
    // A reply without data becomes an empty object first, so withLists has something to work on.
    return withLists(data ?? {}, 'city', 'other')
  })
  useFresh(providers.load)
  const { onClickLogistic } = useLogisticBinding({
    page,
    // The id is read once at setup, so this returns the same value for as long as the page lives.
    shopId: () => shop_id,
    contact,
  })

  const finish = () =>
    submit(async () => {
      // The offer has to end before the page changes. If it rejects, the replace is not reached
      // and the user stays on this step.
      await offerJuhe(shop_id)
      await router.replace({ name: 'orderIndex' })
    })

  function skip() {
    report('__btn_ignore')
    return finish()
  }

  return { providers, isSending, contact, onClickLogistic, finish, skip }
}
