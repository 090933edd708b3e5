import { computed, reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { usePageInput } from '@/composables/pageInput'
import { holdBackWhile } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { announcePhone } from '@/store/announcePhone'
import { switchMerchant, type SwitchReply } from '@/store/session'
import { listOf } from '@/utils/data'
import { loginDevice } from '@/utils/device'
import { onThisPage, whileHere } from '@/utils/layers'
import { service } from '@/utils/service'
import { $toast, underMask } from '@/utils/toast'
import type { ChainMerchant } from './MerchantRow.vue'

interface Brand {
  id: string | number
  name: string
}

/** The merchants of a chain, brand by brand, and the switch to another of them. */
export function useMerchants(reload: () => void) {
  const { chain_id = 0 } = usePageInput<{ chain_id: string | number }>().value
  const router = useRouter()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)

  const keyword = ref('')
  /** The parameters of the merchant list, which loads again when one of them changes. */
  const listParams = reactive<Record<'keyword' | 'chain_id' | 'brand_id', string | number>>({
    keyword: '',
    chain_id: 0,
    brand_id: 0,
  })

  const brands = useLoad(async () => {
    const { data } = await $api.call<Brand[]>('/merchant/getChainBrandNames/')
    listParams.chain_id = chain_id
    listParams.brand_id = data?.[0]?.id ?? 0
    // Without a chain and brands these parameters haven't changed, so the list has to be told to load.
    if (!Number(chain_id) && !Number(listParams.brand_id)) reload()
    return listOf(data)
  })
  const chainBrands = computed(() => brands.data ?? [])
  const brandIndex = computed({
    get: () => chainBrands.value.findIndex(({ id }) => String(id) === String(listParams.brand_id)),
    set: (index) => (listParams.brand_id = chainBrands.value[index]?.id ?? 0),
  })
  const current = service.getMerchantInfo().id
  const isCurrent = ({ merchant_id }: ChainMerchant) => String(merchant_id) === String(current)

  const loginSwitch = ({ merchant_id, merchant_name }: ChainMerchant) =>
    submit(() =>
      underMask(async () => {
        const isHere = onThisPage()
        try {
          const answer = $api.call<SwitchReply>('/login/switch/', { merchant_id, ...loginDevice() })
          // Who has left the page before the answer stays with the merchant on show.
          const { data } = await whileHere(answer)
          if (!(await switchMerchant(data))) return $toast('登录失败，请重试')
          // Who leaves only now is on a page of the new merchant already.
          if (isHere()) await router.replace('/')
          else $toast(`已切换到${merchant_name}`)
        } catch (error) {
          if (error === 'close') $toast('商户未切换')
          throw error
        } finally {
          // The service may have switched where this phone hasn't, also after a tap on a page that was left. This phone
          // must get the pushes of the merchant on show.
          announcePhone()
        }
      }),
    )

  return {
    keyword,
    listParams,
    brands,
    chainBrands,
    brandIndex,
    search: () => (listParams.keyword = keyword.value),
    isCurrent,
    loginSwitch,
  }
}
