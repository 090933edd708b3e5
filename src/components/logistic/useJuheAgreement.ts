import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { ARGEE_TAG_PROTOCOL_JUHE } from '@/lib/const/agreement'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'

/** The agreement under which the service books couriers for the merchant. */
export function useJuheAgreement() {
  const router = useRouter()
  /** Begins as the user agreed when they signed in; a tick holds for all that the page opens. */
  const isComplyAgreement = ref(!!service.getLoginInfo().isComplyAgreement)

  /** For what needs the tick: asks for it where it is missing. */
  function hasAgreed() {
    if (!isComplyAgreement.value) $toast('请先阅读并同意勾选《聚合配送服务协议》')
    return isComplyAgreement.value
  }

  async function openJuheAgreement() {
    try {
      const { data } = await $api.call<{ link?: string }>('/protocol/getByTag/', {
        tag: ARGEE_TAG_PROTOCOL_JUHE,
      })
      await router.push(pageInput('/webview', { url: data?.link }, { hidden: true }))
    } catch (error) {
      showFailure(error)
    }
  }

  return { isComplyAgreement, hasAgreed, openJuheAgreement }
}
