import { computed, reactive } from 'vue'
import { usePageInput } from '@/composables/pageInput'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import type { StockItem } from '@/types/stock'
import { partsOf } from '@/utils/data'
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

/** A stock item as it is made or changed. */
export function useItemForm() {
  const store = useStockStore()
  const { id = '' } = usePageInput<{ id: string }>().value
  const isNew = !id
  const form = reactive(emptyItem())
  /** Which of the rows have been filled in, whatever with. */
  const filled = reactive({ unit: !isNew, forewarn: !isNew })

  /** A stored one can be changed once it is there. */
  const detail = useLoad(async () => {
    if (isNew) return form
    const stored = await store.goodsDetail({ id })
    for (const field of Object.keys(form) as (keyof StockItem)[]) form[field] = (stored[field] || '') as never
    return Object.assign(form, { id })
  })
  const categories = useLoad(() => store.goodsCategory())
  const warehouses = useLoad(() => store.warehouseList())

  const texts = computed(() => ({
    category: categories.data?.find(({ value }) => String(value) === String(form.category_id))?.name,
    unit: filled.unit && `1${form.buy_unit}=${form.buy_number}${form.stock_unit}`,
    forewarn: filled.forewarn && `上限${form.stock_max}/下限${form.stock_min}`,
    warehouses: form.warehouses && `${partsOf(form.warehouses).length}个仓库`,
  }))

  /** What was lost on the way is asked for again. */
  async function listOf<T>(list: { data?: T; load(): Promise<void> }) {
    if (!list.data) await whileHere(underMask(list.load))
    return list.data
  }

  const edit = {
    async category() {
      form.category_id = await chooseCategory((await listOf(categories)) ?? [], form.category_id)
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
      form.warehouses = await editWarehouses((await listOf(warehouses)) ?? [], form)
    },
  }

  const back = useBack()
  const { isSending, submit } = useSubmit()

  async function saveItem() {
    const { data } = await underMask(() => store.goodsSubmit({ ...form }))
    // If the rest fails, the next try must not make another one.
    form.id ||= data?.id ?? ''
  }

  const save = () =>
    submit(async () => {
      const fields = [
        // Without the list nobody knows its name.
        { title: '物品类别', value: categories.data ? texts.value.category : form.category_id },
        { title: '物品名称', value: form.name },
        { title: '物品单位', value: texts.value.unit },
      ]
      if (fields.some(validateForm)) return
      await (form.id ? saveItem() : sendOrWarn(saveItem, '物品列表'))
      await underMask(() => store.goodsSync({ ids: form.id, wids: form.warehouses }))
      $toast('物品添加成功')
      back()
    })

  return { isNew, form, detail, texts, edit, isSending, save }
}
