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
  /** The document's category; none: a purchase. */
  flag: StockCategoryKey
  /** How a purchase was begun. */
  field: string
  name: string
  warehouse_id: string
}

/** The header of a document, as the service takes it. */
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

/** What is said of a new document before its lines are chosen. */
export function useHeader() {
  const router = useRouter()
  const back = useBack()
  const store = useStockStore()
  const input = usePageInput<HeaderInput>().value
  const { flag, field, warehouse_id } = input

  const forget = () => store.setOrderSubmit({ cover: true })
  // The lines are those of an earlier document; of a proposal they are there already.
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
    // What was entered is of the former warehouse, or supplier.
    if (form[key] !== chosen.key && (key === 'warehouse_id' || key === 'supplier_id')) forget()
    form[key] = chosen.key
    form[`${key}_text`] = chosen.label
  }

  /** The service says what is to be counted. */
  async function readCount() {
    // Whoever chooses the items by hand after all, or goes elsewhere, isn't taken from there.
    const { showGoods } = await whileHere(store.checkSubmit({ params: JSON.stringify(form) }))
    store.setOrderSubmit({ goods: withEntered(listOf(showGoods), store.orderSubmitData.goods) })
  }

  async function next() {
    if (rows.some((row) => validateForm({ value: form[row.field], title: row.title }))) return
    if (field && getTime(form.cdate.trim())! > getTime(form.pdate.trim())!)
      return $toast('期望到货日期需大于等于订单日期')
    if (warehouse_id) form.warehouse_id = warehouse_id
    const isCount = flag === STOCK_ORDER_CATEGORY_CHECK
    // They say whether the count begins at what there is. Unknown, each item would begin at 0.
    if (isCount && !hasFields(store.initSetting)) await whileHere(underMask(store.setting))
    store.setOrderSubmit({ params: { ...form } })
    const given = {
      ...input,
      warehouse_id: form.warehouse_id || undefined,
      supplier_id: form.supplier_id || undefined,
    }
    const openLines = () => router.push(pageInput('stockEditGoods', given))
    if (warehouse_id) return openLines()

    // Of several taps only one gets there.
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
