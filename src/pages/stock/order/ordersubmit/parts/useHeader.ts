import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { namesOf } from '@/components/stock/choices'
import { documentDay } from '@/components/stock/dates'
import { withEntered } from '@/components/stock/useChosen'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { pickDate, pickOne } from '@/composables/pickers'
import { useBack } from '@/composables/useBack'
import {
  buyHeader,
  STOCK_ORDER_CATEGORY_CHECK,
  STOCK_ORDER_CATEGORY_MAP,
  STOCK_ORDER_FORM_TPL_MAP,
  type StockCategoryKey,
  type StockHeaderRow,
} from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import { level } from '@/styles/tokens'
import { hasFields, listOf } from '@/utils/data'
import { dateFormat, getTime } from '@/utils/date'
import { whileHere } from '@/utils/layers'
import { keepLoaded } from '@/utils/lazy'
import { $toast, underMask } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import { supplierNames } from './supplierNames'

interface HeaderInput {
  /** The document's category; missing for a purchase. */
  flag: StockCategoryKey
  /** The way in which a purchase was started: `query` of a `Starter`. */
  field: string
  name: string
  warehouse_id: string
}

/** The header of a document in the service's format. */
const emptyHeader = () => ({
  warehouse_id: 0 as string | number,
  warehouse_id_text: '',
  supplier_id: 0 as string | number,
  supplier_id_text: '',
  branch_id: 0 as string | number,
  branch_id_text: '',
  category: '',
  type: 0 as string | number,
  type_text: '',
  cdate: '',
  pdate: '',
  remark: '',
})
export type StockHeader = ReturnType<typeof emptyHeader>

const DAY = 86_400_000

/** Form for the header of a new document. The items are chosen after it. */
export function useHeader() {
  const router = useRouter()
  const back = useBack()
  const store = useStockStore()
  const input = usePageInput<HeaderInput>().value
  const { flag, field, warehouse_id } = input

  const forget = () => store.setOrderSubmit({ cover: true })
  // Forget the lines of an earlier document. With `warehouse_id` the lines are a proposal for this purchase.
  if (!warehouse_id) forget()

  const form = reactive(emptyHeader())
  const rows = (flag ? STOCK_ORDER_FORM_TPL_MAP[flag] : buyHeader(field === 'supplier', !!warehouse_id)) ?? []
  const textOf = ({ field: key, type }: StockHeaderRow) =>
    type === 'select' ? form[`${key}_text` as 'type_text'] : form[key]

  const warehouses = keepLoaded(async () => namesOf((await store.orderConfig()).warehouse))
  const suppliers = keepLoaded(supplierNames)
  for (const load of [warehouses, suppliers]) load().catch(showFailure)

  const choices = {
    warehouse_id: { title: '选择仓库', load: warehouses },
    branch_id: { title: '目标仓库', load: warehouses },
    supplier_id: { title: '供应商', load: suppliers },
    type: { title: '类型', load: async () => (flag ? STOCK_ORDER_CATEGORY_MAP[flag].types : {}) },
  }

  async function choose({ field: key, title }: StockHeaderRow) {
    if (key === 'cdate' || key === 'pdate') {
      const value = dateFormat(new Date(Date.now() + (key === 'pdate' ? DAY : 0)), 'yyyy-MM-dd')
      form[key] = documentDay(await pickDate({ title, value }))
      return
    }
    const { load, title: question } = choices[key]
    const itemData = await whileHere(underMask(load))
    const chosen = await pickOne({ title: question, itemData, value: form[key], zIndex: level.sheet })
    // The entered lines belong to the former warehouse or supplier.
    if (form[key] !== chosen.key && (key === 'warehouse_id' || key === 'supplier_id')) forget()
    form[key] = chosen.key
    form[`${key}_text`] = chosen.label
  }

  /** Loads the items that the service wants counted. */
  async function readCount() {
    // `whileHere`: if the user has opened another page meanwhile, the reply must not lead away from it.
    const { showGoods } = await whileHere(store.checkSubmit({ params: JSON.stringify(form) }))
    store.setOrderSubmit({ goods: withEntered(listOf(showGoods), store.orderSubmitData.goods) })
  }

  async function next() {
    if (rows.some((row) => validateForm({ value: form[row.field], title: row.title }))) return
    if (field && getTime(form.cdate.trim())! > getTime(form.pdate.trim())!)
      return $toast('期望到货日期需大于等于订单日期')
    if (warehouse_id) form.warehouse_id = warehouse_id
    const isCount = flag === STOCK_ORDER_CATEGORY_CHECK
    // The settings say whether a count starts at the known stock. Without them each item would start at 0.
    if (isCount && !hasFields(store.initSetting)) await whileHere(underMask(store.setting))
    store.setOrderSubmit({ params: { ...form } })
    const given = {
      ...input,
      warehouse_id: form.warehouse_id || undefined,
      supplier_id: form.supplier_id || undefined,
    }
    const openLines = () => router.push(pageInput('stockEditGoods', given))
    if (warehouse_id) return openLines()

    // After a double tap only one of the navigations succeeds.
    const isMissed = await router.push(pageInput('stockSelectGoods', given))
    if (isMissed || !isCount || form.type === '1') return
    await readCount()
    await openLines()
  }

  function leave() {
    back()
    forget()
  }

  return { input, form, rows, textOf, choose, next, forget, leave }
}
