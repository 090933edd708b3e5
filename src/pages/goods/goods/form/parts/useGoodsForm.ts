import { computed } from 'vue'
import { isOn } from '@/composables/pageInput'
import { useLoad } from '@/composables/useLoad'
import { useGoodsStore } from '@/store/modules/goods'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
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
}

/** The goods that is made or changed. The form's parts and pages work on the one record `form`. */
export function useGoodsForm({ id = '', iscopy }: Partial<GoodsFormInput>) {
  const store = useGoodsFormStore()
  const power = useGoodsStore()
  // Nothing of the last goods may reach this one. What is answered late goes into the record of its own opening.
  store.resetForm()
  const { form } = store

  async function loadGoods() {
    if (!id) return {}
    const record = await store.initGoodsDetail(id)
    const isCopy = isOn(iscopy)
    Object.assign(form, fillForm(record), isCopy && { id: '', photos: [], name: '' })
    // The page is drawn in a task of its own.
    await wait(0)
    // The prices of a new goods have not been refused.
    return isCopy ? {} : { price_status: record.price_status }
  }

  const loaded = useLoad(async () => {
    await store.initGoodsConfig()
    const lists = [store.getGoodsUnit(), store.getChannelList(), store.getCategoryConfig()]
    // Without an answer nobody knows what may be changed.
    if (!power.quotePower) lists.push(power.getQuotePower())
    const [goods] = await Promise.all([loadGoods(), ...lists])
    return goods
  })

  /** Without a platform the limits stay as they were. */
  const limits = computed<TitleLimits>((former) =>
    former && !form.channels.length ? former : titleLimits(form.channels),
  )

  return { form, goodsId: id, loaded, limits, photos: usePhotos(form) }
}

export type EditedGoods = ReturnType<typeof useGoodsForm>
