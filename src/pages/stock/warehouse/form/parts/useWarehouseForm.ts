/*
 * Holds the form for creating or changing a warehouse and the shops linked to it. The page's `id`
 * decides which of the two it is: an empty or zero id means a new warehouse, for which no details
 * are requested. Stored values are converted when they are loaded and converted back in `ready`
 * before they are sent. Shops load separately, and the form keeps just their keys.
 */
import { reactive } from 'vue'
import type { Key } from '@/components/kit/choices'
import { usePageInput } from '@/composables/pageInput'
import { pickMany } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import { listOf, partsOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

export function useWarehouseForm() {
  const store = useStockStore()
  const { id = '' } = usePageInput<{ id: string }>().value
  const isNew = !Number(id)
  const form = reactive({ name: '', status: 1, source: [] as Key[] })

  const stored = storedRecord(
    () => form,
    async () => {
      if (isNew) return {}
      const { name, status, source_id } = await store.warehouseDetail({ id })
      // `switchChecked` compares strictly with 1, so a status of '1' has to become a number;
      // otherwise the first tap would turn '1' into 1 and change nothing.
      return { name, status: Number(status), source: partsOf(source_id) }
    },
  )
  /** Until a stored warehouse is there, it can't be changed. */
  const detail = useLoad(stored.load)
  const shops = useLoad(async () => listOf((await store.warehouseConfig()).source))
  // Keys are compared as strings, as 7 and '7' mean the same shop. Gives undefined until the shops
  // are loaded.
  const nameOf = (shop: Key) => shops.data?.find(({ value }) => String(value) === String(shop))?.name

  async function shopSelect() {
    // Tries again if the shops aren't there yet. The picker gets an empty list if there is still
    // no data.
    if (!shops.data) await whileHere(underMask(shops.load))
    form.source = await pickMany({
      title: '关联门店',
      options: shops.data ?? [],
      value: form.source,
      valueKey: 'value',
      titleKey: 'name',
      filterKey: 'name',
      searchPlaceholder: '请输入门店名称',
      zIndex: level.sheet,
    })
  }
  // This comparison is strict: pass the key just as it stands in `source`, since 7 would not
  // remove '7'.
  const deleteShopId = (shop: Key) => void (form.source = form.source.filter((each) => each !== shop))
  const switchChecked = () => void (form.status = form.status === 1 ? 0 : 1)

  const back = useBack()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  function ready() {
    const { name, status, source } = form
    if (!name) throw { message: '仓库名称不能为空' } satisfies Failure
    // Joins the keys with commas, so ['3', '8'] is sent as '3,8'.
    return { id, name, status, source_id: source.join() }
  }
  const save = () =>
    submit(async () => {
      // If saving is rejected, for example by the missing name in `ready`, neither the toast nor
      // the way back is reached.
      await stored.save(ready, store.warehouseSubmit, isNew && '仓库列表')
      $toast(isNew ? '添加成功' : '修改成功')
      back()
    })

  return { isNew, form, detail, shops, nameOf, shopSelect, deleteShopId, switchChecked, isSending, save }
}
