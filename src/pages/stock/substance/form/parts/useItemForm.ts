import { computed, reactive, ref } from 'vue'
import { usePageInput } from '@/composables/pageInput'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useFirstEntry } from '@/composables/useFirstEntry'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import type { Failure } from '@/types/reply'
import type { StockItem } from '@/types/stock'
import { hasFields, partsOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import { editBounds, editUnits, editWarehouses, chooseCategory } from './editors'

const emptyItem = (): StockItem => ({
  id: '',
  name: '',
  thumb: '',
  category_id: '',
  sku_name: '',
  brand_name: '',
  goods_barcode: '',
  code: '',
  buy_unit: '',
  buy_number: '',
  stock_unit: '',
  stock_max: '',
  stock_min: '',
  expire_day: '',
  expire_warning: '',
  warehouses: '',
})

export function useItemForm() {
  const store = useStockStore()
  const { id = '' } = usePageInput<{ id: string }>().value
  const isNew = !id
  const form = reactive<StockItem>({ ...emptyItem(), id })
  /** The warehouses that the user has chosen. Until then they are those of the item, whoever changes them. */
  const chosen = ref<string>()
  const wids = computed(() => chosen.value ?? form.warehouses)
  /** Whether the user has confirmed the units and the alarm limits. For a stored item both count as confirmed. */
  const filled = reactive({ unit: !isNew, forewarn: !isNew })

  const stored = storedRecord(
    () => form,
    async () => {
      if (!form.id) return {}
      const item = await store.goodsDetail({ id: form.id })
      if (!hasFields(item)) throw { message: '物品不存在' } satisfies Failure
      const fields = Object.keys(form) as (keyof StockItem)[]
      return { ...Object.fromEntries(fields.map((field) => [field, item[field] || ''])), id: form.id }
    },
    [
      ['buy_unit', 'buy_number', 'stock_unit'],
      ['stock_max', 'stock_min'],
    ],
  )
  /** Until a stored item is there, it can't be changed. */
  const detail = useLoad(stored.load)
  const categories = useLoad(() => store.goodsCategory())
  const warehouses = useLoad(() => store.warehouseList())

  const texts = computed(() => ({
    category: categories.data?.find(({ value }) => String(value) === String(form.category_id))?.name,
    unit: filled.unit && `1${form.buy_unit}=${form.buy_number}${form.stock_unit}`,
    forewarn: filled.forewarn && `上限${form.stock_max}/下限${form.stock_min}`,
    warehouses: wids.value && `${partsOf(wids.value).length}个仓库`,
  }))

  /** Returns a list, and loads it again if that failed before. */
  async function listOf<T>(list: { data?: T; load(): Promise<void> }) {
    if (!list.data) await whileHere(underMask(list.load))
    return list.data
  }

  const needEntry = useFirstEntry()
  const edit = {
    async category() {
      // If they failed to load, that has been toasted.
      if (!(await listOf(categories))) return
      const way = { title: '暂无分类', text: '去添加', name: 'stockItemCategory' }
      // The first row stands for all items.
      await needEntry(() => categories.data!.slice(1), categories.load, way)
      form.category_id = await chooseCategory(categories.data!, form.category_id)
    },
    async unit() {
      Object.assign(form, await editUnits(form))
      filled.unit = true
    },
    async forewarn() {
      Object.assign(form, await editBounds(form))
      filled.forewarn = true
    },
    async warehouses() {
      const all = (await listOf(warehouses)) ?? []
      chosen.value = await editWarehouses(all, { ...form, warehouses: wids.value })
    },
  }

  const back = useBack()
  const { isSending, submit, underMask: cover } = useSubmit()
  holdBackWhile(isSending)

  function ready() {
    // `goodsSync` sends the warehouses.
    const { warehouses: _warehouses, ...item } = form
    return item
  }
  async function submitItem(item: ReturnType<typeof ready>) {
    const { data } = await store.goodsSubmit(item)
    // If `goodsSync` fails afterwards, the next try must not create the item again.
    form.id ||= data?.id ?? ''
  }

  const save = () =>
    submit(async () => {
      const fields = [
        // If the categories failed to load, the category's name is missing, so check its id.
        { title: '物品类别', value: categories.data ? texts.value.category : form.category_id },
        { title: '物品名称', value: form.name },
        { title: '物品单位', value: texts.value.unit },
      ]
      if (fields.some(validateForm)) return
      const missing = wids.value ? '（如已有该物品，其同步仓库尚未保存，请打开它补上）' : ''
      await stored.save(ready, submitItem, !form.id && `物品列表${missing}`)
      await cover(() => store.goodsSync({ ids: form.id, wids: wids.value }))
      $toast('物品添加成功')
      back()
    })

  return { isNew, form, detail, texts, edit, isSending, save }
}
