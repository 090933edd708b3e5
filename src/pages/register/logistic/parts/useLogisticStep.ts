import { onActivated, onDeactivated, reactive } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useLogisticBinding } from '@/components/logistic/binding/useLogisticBinding'
import Guide from '@/components/logistic/juhe/Guide.vue'
import { useJuheAgreement } from '@/components/logistic/useJuheAgreement'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { AGREE_JUHE_PROTOCOL } from '@/lib/const/agreement'
import type { LogisticEntry, LogisticList } from '@/types/logistic'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'
import { $toast, underMask } from '@/utils/toast'
import { useRegisterStep } from '../../parts/useRegisterStep'

/** Providers whose couriers the service can book for the shop. */
interface JuheOffer {
  /** Markup. */
  tips?: string
  logistic?: Pick<LogisticEntry, 'tag' | 'name' | 'checked'>[]
}

/** The last step of the sign-up: the couriers that the new shop can call. */
export function useLogisticStep() {
  const router = useRouter()
  const { report, contact } = useRegisterStep('registerLogistic')
  const { isSending, submit } = useSubmit()
  const { openJuheAgreement } = useJuheAgreement()
  const { id: shop_id = 0 } = service.getRegisterShopInfo()
  let isAgreed = service.getLoginInfo().isComplyAgreement ?? false

  const providers = useLoad(
    async () => (await $api.call<LogisticList>('/register/getLogisticList/', { shop_id })).data ?? {},
  )
  const { onClickLogistic } = useLogisticBinding({
    page: 'registerLogistic',
    shopId: () => shop_id,
    reload: providers.load,
    contact,
  })

  // On the provider's own page the shop may have been bound.
  let wasLeft = false
  onDeactivated(() => (wasLeft = true))
  onActivated(() => wasLeft && providers.load())

  async function openAll(entries: NonNullable<JuheOffer['logistic']>) {
    report('__open_all_juhe__click')
    const tag = entries.flatMap((entry) => (entry.checked ? entry.tag : [])).join()
    try {
      await underMask(() =>
        $api.call('/logistic/openAllJuhe/', { shop_id, tag, agree_juhe_protocol: AGREE_JUHE_PROTOCOL }),
      )
    } catch (error) {
      report('__open_all_juhe__field')
      throw error
    }
    report('__open_all_juhe__success')
    $toast('开通成功')
  }

  /** Answers once the merchant has opened them or doesn't want them. */
  const offerJuhe = ({ tips = '', logistic = [] }: JuheOffer) =>
    openSheet<void>((sheet) => {
      const entries = reactive(logistic.map((entry) => ({ ...entry, checked: true })))
      const opening = useSubmit()

      function decline() {
        report('__open_all_juhe__close')
        sheet.answer()
      }

      function open() {
        if (!isAgreed) return $toast('请先阅读并同意勾选《聚合配送服务协议》')
        void opening.submit(() => openAll(entries).then(sheet.answer))
      }

      return {
        id: 'page-popup',
        title: '提示',
        component: Guide,
        options: {
          tips,
          logistic: entries,
          isComplyAgreement: isAgreed,
          buttons: [
            { text: '不需要', cb: decline },
            { text: '一键开通', class: 'primary', cb: open },
          ],
        },
        events: {
          checkJuheAgree: (agreed: boolean) => void (isAgreed = agreed),
          openAgreement: openJuheAgreement,
        },
        showFooter: true,
      }
    })

  const finish = () =>
    submit(async () => {
      report('__check_open_juhe_request')
      const { data } = await underMask(() => $api.call<JuheOffer>('/logistic/checkOpenJuhe/', { shop_id }))
      if (data?.logistic?.length) await offerJuhe(data)
      await router.replace({ name: 'orderIndex' })
    })

  function skip() {
    report('__btn_ignore')
    return finish()
  }

  return { providers, isSending, contact, onClickLogistic, finish, skip }
}
