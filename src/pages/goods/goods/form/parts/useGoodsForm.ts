import { computed } from 'vue'
import { isOn } from '@/composables/pageInput'
import { useLoad } from '@/composables/useLoad'
import { useGoodsStore } from '@/store/modules/goods'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { GoodsDetail, GoodsForm } from '@/types/goods'
import { deepClone } from '@/utils/data'
import { wait } from '@/utils/timing'
import { titleLimits, type TitleLimits } from './goodsChecks'
import { fillForm } from './goodsRecord'
import { usePhotos } from './usePhotos'

type Id = number | string

export interface GoodsFormInput {
  /** Id of the goods item to change; empty for a new one. */
  id: Id
  /** Whether to create a new goods item as a copy of this one. */
  iscopy: unknown
}

interface LoadedGoods extends Partial<Pick<GoodsDetail, 'price_status'>> {
  /** The goods item with which the form began; undefined for a new one. */
  stored?: GoodsForm
}

/** The goods item that is created or changed. All parts and subpages of the form share the record `form`. */
export function useGoodsForm({ id = '', iscopy }: Partial<GoodsFormInput>) {
  const store = useGoodsFormStore()
  const power = useGoodsStore()
  // Start with a new record. A late reply for the goods item opened before only changes the old record.
  store.resetForm()
  const { form } = store

  async function loadGoods(): Promise<LoadedGoods> {
    if (!id) return {}
    const record = await store.initGoodsDetail(id)
    const isCopy = isOn(iscopy)
    const stored = fillForm(record)
    Object.assign(form, deepClone(stored), isCopy && { id: '', photos: [], name: '' })
    // Filling in the form and drawing the page are separate browser tasks, so that neither blocks for long.
    await wait(0)
    // A copy is a new goods item, so its prices haven't been refused.
    return isCopy ? {} : { price_status: record.price_status, stored }
  }

  const loaded = useLoad(async () => {
    await store.initGoodsConfig()
    const lists = [store.getGoodsUnit(), store.getChannelList(), store.getCategoryConfig()]
    // Without the account's rights the form doesn't know what may be changed.
    if (!power.quotePower) lists.push(power.getQuotePower())
    const [goods] = await Promise.all([loadGoods(), ...lists])
    return goods
  })

  /** While no platform is chosen, the former limits stay. */
  const limits = computed<TitleLimits>((former) =>
    former && !form.channels.length ? former : titleLimits(form.channels),
  )

  return { form, goodsId: id, loaded, limits, photos: usePhotos(form) }
}

export type EditedGoods = ReturnType<typeof useGoodsForm>
