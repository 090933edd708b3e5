import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { ARGEE_TAG_PROTOCOL_JUHE } from '@/lib/const/agreement'
import { whileHere } from '@/utils/layers'

/** Opens the agreement to aggregated delivery: the service calls couriers for the merchant through its own accounts. */
export function useJuheAgreement() {
  const router = useRouter()

  async function openJuheAgreement() {
    try {
      const tag = ARGEE_TAG_PROTOCOL_JUHE
      const { data } = await whileHere($api.call<{ link?: string }>('/protocol/getByTag/', { tag }))
      await router.push(pageInput('/webview', { url: data?.link }, { hidden: true }))
    } catch (error) {
      showFailure(error)
    }
  }

  return { openJuheAgreement }
}
