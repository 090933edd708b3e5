import { computed, ref } from 'vue'
import { $api, isUnanswered, showFailure } from '@/api'
import { isOn } from '@/composables/pageInput'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { Failure } from '@/types/reply'
import { wait } from '@/utils/timing'
import { titleLimits, type TitleLimits } from './goodsChecks'
import { fillForm } from './goodsRecord'
import { usePhotos } from './usePhotos'

type Id = number | string

export interface GoodsFormInput {
  /** The goods to change; none: a new one. */
  id: Id
  /** The goods is the start of a new one. */
  iscopy: unknown
  /** `id` names an entry of the library of standard goods, from which the service makes a goods first. */
  isShop: unknown
}

/** The goods that is made or changed. The form's parts and pages work on the one record `form`. */
export function useGoodsForm({ id = '', iscopy, isShop }: Partial<GoodsFormInput>) {
  const store = useGoodsFormStore()
  const power = useGoodsStore()
  // Nothing of the last goods may reach this one. What is answered late goes into the record of its own opening.
  store.resetForm()
  const { form } = store

  /** The goods that is stored already. */
  const goodsId = ref(isOn(isShop) ? '' : id)
  let isCreated = false

  /** The service makes a goods of a standard one: only once, also when nobody knows what has become of it. */
  async function createGoods() {
    const unknown: Failure = { message: '商品可能已创建，请到商品列表中查看' }
    if (isCreated) throw unknown
    isCreated = true
    try {
      const { data } = await $api.call<{ goodsId?: Id }>(`${API_GOODS}/standard/created/`, {
        standard_id: id,
      })
      if (!data?.goodsId) throw unknown
      goodsId.value = data.goodsId
    } catch (error) {
      isCreated = isUnanswered(error)
      throw error
    }
  }

  async function loadGoods() {
    if (!goodsId.value) return {}
    const record = await store.initGoodsDetail(goodsId.value)
    Object.assign(form, fillForm(record), isOn(iscopy) && { id: '', photos: [], name: '' })
    // The page is drawn in a task of its own.
    await wait(0)
    return { price_status: record.price_status }
  }

  const loaded = useLoad(async () => {
    await store.initGoodsConfig()
    if (isOn(isShop) && !goodsId.value) await createGoods()
    const lists = [store.getGoodsUnit(), store.getChannelList(), store.getCategoryConfig()]
    // Without an answer the head office's restrictions hold.
    if (!power.quotePower) lists.push(power.getQuotePower().catch(showFailure))
    const [goods] = await Promise.all([loadGoods(), ...lists])
    return goods
  })

  /** Without a platform the limits stay as they were. */
  const limits = computed<TitleLimits>((former) =>
    former && !form.channels.length ? former : titleLimits(form.channels),
  )

  return { form, goodsId, loaded, limits, photos: usePhotos(form) }
}

export type EditedGoods = ReturnType<typeof useGoodsForm>
