import { ref } from 'vue'
import { onBeforeRouteLeave, onBeforeRouteUpdate, useRouter } from 'vue-router'
import { withEntered } from '@/components/stock/useChosen'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useLook } from '@/composables/useLook'
import { useSubmit } from '@/composables/useSubmit'
import { CHECK_ALL, type StockCategoryKey } from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import { level } from '@/styles/tokens'
import type { StockOrderLine } from '@/types/stock'
import { deepClone, listOf, writeJson } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import {
  faultOf,
  isBought,
  isTaken,
  readLine,
  sentLine,
  uncountedIn,
  untouchedIn,
  type EditedLine,
  type LinesKind,
} from './lines'
import { supplierNames } from './supplierNames'

interface LinesInput {
  name: string
  flag: StockCategoryKey
  page_type: 'supplierForm' | 'location'
  /** Id of the shelf's slot. */
  id: string
  /** For an agreement: position of the supplier's form in the browser history, to go back to it in the end. */
  from: string
}

/**
 * Form for the lines that the page before has put into the stock store. They are sent to the service, or for
 * an agreement handed back to the supplier's form.
 */
export function useLines() {
  const router = useRouter()
  const store = useStockStore()
  const { name, flag, page_type, id, from } = usePageInput<LinesInput>().value
  const kind: LinesKind = page_type || flag || 'buy'

  const { params, goods } = store.orderSubmitData
  /** After a reload of the page there are no lines, and saving would store an empty list. */
  const isGiven = !!goods
  const isOpenCount = store.isOn('check_mode')
  const read = (line: StockOrderLine) => readLine(line, kind, isOpenCount)
  const lines = ref(deepClone(goods || []).map(read))
  /** Changes a line. When the user leaves, only `entered` is kept: the stock may change until they return. */
  const enter = (line: EditedLine, fields: StockOrderLine['entered']) =>
    void Object.assign(line, fields, { entered: { ...line.entered, ...fields } })
  const remove = (line: EditedLine) => void (lines.value = lines.value.filter((each) => each !== line))

  let own = goods
  /** Whether the stock store still holds the lines of this page, and not those of another one. */
  const isOwn = () => store.orderSubmitData.goods === own
  // Store what was entered, so that the user finds it after stepping back or searching for another item.
  onBeforeRouteLeave(() => {
    if (!own || !isOwn()) return
    const left = new Map(lines.value.map((line) => [line.id, line.totalNumber]))
    const stored = own.filter((line) => left.has(line.id))
    own = withEntered(
      stored.map((line) => ({ ...line, number: left.get(line.id) })),
      lines.value,
    )
    store.setOrderSubmit({ goods: own })
  })
  const forget = () => isOwn() && store.setOrderSubmit({ cover: true })

  const suppliers = useLoad(async () => (isBought(kind) ? supplierNames() : {}))
  async function chooseSupplier(line: EditedLine) {
    if (!suppliers.data) await whileHere(underMask(suppliers.load))
    const itemData = suppliers.data ?? {}
    const question = { title: '选择供应商', itemData, value: line.supplier_id, zIndex: level.sheet }
    enter(line, { supplier_id: (await pickOne(question)).key })
  }

  // A search opens this page once more, with all lines. A step back to the first one would seem to do
  // nothing, so go one step further.
  onBeforeRouteUpdate(() => router.back())

  const steps = { location: 2, supplierForm: Number(history.state?.position) - Number(from) || 2 }
  const back = useBack(page_type ? steps[page_type] : 3)
  const { isSending, submit, underMask: cover } = useSubmit()
  holdBackWhile(isSending)

  async function saveAgreement() {
    store.setOrderSubmit({ params, goods: lines.value })
    back()
  }

  async function askUncounted(what: string) {
    const missed = uncountedIn(lines.value)
    if (missed) await $confirmNew({ title: `还有${missed}种物品${what}，提交后其库存将变为0，确认提交吗？` })
  }

  /** Asks what the warehouse has by now. The returned function tells it of a line; NaN if it isn't known. */
  async function readStock() {
    const whole = { ...(params as object), type: CHECK_ALL }
    const { showGoods } = await store.checkSubmit({ params: JSON.stringify(whole) })
    const stock = new Map(listOf(showGoods).map((row) => [String(row.id), Number(row.number ?? NaN)]))
    return ({ id: item }: EditedLine) => stock.get(String(item)) ?? NaN
  }

  /** A document is refused if a colleague has taken some of the stock meanwhile. What was entered stays. */
  async function renewStock() {
    const stockOf = await readStock()
    for (const line of lines.value) {
      const number = stockOf(line)
      if (!Number.isNaN(number)) line.totalNumber = number
    }
  }
  if (!page_type && isTaken(kind)) useFresh(renewStock)

  /**
   * Lines that the user hasn't touched get the current stock, which may have changed since they were loaded.
   * So saving them doesn't change it.
   */
  async function renewUntouched() {
    const untouched = untouchedIn(lines.value)
    if (!untouched.length) return
    const stockOf = await cover(readStock)
    for (const line of untouched) {
      const number = stockOf(line)
      if (Number.isNaN(number)) throw { message: `未读取到${line.name}的当前库存，请填写实盘库存` }
      Object.assign(line, { number, totalNumber: number })
    }
  }

  async function saveSlot() {
    await askUncounted('未填写数量')
    const stored = lines.value.map((line) => ({ id: line.id, number: line.number }))
    const slot = { position: id, goods: JSON.stringify(stored) }
    await cover(() => store.locationRelate(slot))
    forget()
    back()
  }

  // Opens the list of documents. This page stays behind it with its lines.
  const look = useLook(
    () => router.push(pageInput('stockOrder', { currentOrderKey: kind })),
    () => {
      forget()
      back()
    },
  )

  async function saveDocument() {
    const fault = faultOf(lines.value, kind)
    if (fault) return $toast(fault)
    if (kind === 'check') await (isOpenCount ? renewUntouched() : askUncounted('未盘点'))
    const sent = {
      params: JSON.stringify({ ...(params as object), ...(flag && { category: flag }) }),
      goods: writeJson(lines.value.map(sentLine)),
    }
    const send = () => (flag ? store.orderSubmit({ ...sent, type: flag }) : store.buySubmit(sent))
    await sendOrWarn(() => cover(send), '单据列表', look)
    forget()
    $toast('保存成功')
    back()
  }

  const save = { location: saveSlot, supplierForm: saveAgreement }
  const confirm = () => submit(page_type ? save[page_type] : saveDocument)

  return { name, kind, isGiven, lines, enter, remove, suppliers, chooseSupplier, isSending, confirm }
}
