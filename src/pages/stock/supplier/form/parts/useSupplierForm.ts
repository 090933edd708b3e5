import { computed, onActivated, reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { openSelector } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import type { Failure } from '@/types/reply'
import type { StockOrderLine } from '@/types/stock'
import { hasFields, listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { toFen, toYuan } from '@/utils/money'
import { localStorage } from '@/utils/storage'
import { $toast } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import { typeList } from './balanceTypes'

/** The fields of a new supplier. Amounts are in yuan, as typed. */
const emptyForm = {
  id: 0 as string | number,
  name: '',
  balance_type: 1 as string | number,
  limit_amount: '' as string | number,
  send_amount: '' as string | number,
  contact_name: '',
  contact_phone: '',
  address_detail: '',
}

/** What is agreed on each item. */
type Agreement = Record<string, StockOrderLine | number | undefined>

/**
 * Item, quantity and price are fields of their own: a new price must not undo what a colleague has changed. All items
 * have the same fields, as those that only came through other pages must not count as changed.
 */
const agreementOf = (lines: StockOrderLine[]): Agreement =>
  Object.fromEntries(
    lines.flatMap(({ id, name, code, thumb, buy_unit, unit, number, fee }) => [
      [`item ${id}`, { id, name, code, thumb, unit: buy_unit || unit }],
      [`number ${id}`, Number(number) || 0],
      [`fee ${id}`, Number(fee) || 0],
    ]),
  )

const linesOf = (agreement: Agreement) =>
  Object.values(agreement).flatMap((item): StockOrderLine[] => {
    if (typeof item !== 'object') return []
    const [number, fee] = [agreement[`number ${item.id}`], agreement[`fee ${item.id}`]] as number[]
    return [{ ...item, number, fee }]
  })

/** Form for a supplier, with the items that it has agreed to deliver. */
export function useSupplierForm() {
  const router = useRouter()
  const store = useStockStore()
  const { id } = usePageInput<{ id: string }>().value
  const isNew = !Number(id)
  const form = reactive({ ...emptyForm, id: id || 0 })
  const agreement = ref<Agreement>({})
  const goods = computed(() => linesOf(agreement.value))

  /** The items as last read, together with the supplier. */
  let agreed: StockOrderLine[] = []
  const stored = storedRecord(
    () => form,
    async () => {
      if (!Number(form.id)) return {}
      const [supplier, { goods: lines }] = await Promise.all([
        store.supplierDetail({ id: form.id }),
        store.supplierAgreementDetail({ id: form.id }),
      ])
      if (!hasFields(supplier)) throw { message: '供应商不存在' } satisfies Failure
      agreed = listOf(lines)
      return {
        ...supplier,
        id: form.id,
        limit_amount: toYuan(supplier.limit_amount || 0) || '',
        send_amount: toYuan(supplier.send_amount || 0) || '',
        balance_type: supplier.balance_type || 1,
      }
    },
  )
  const storedAgreement = storedRecord(
    () => agreement.value,
    async () => agreementOf(agreed),
  )

  /**
   * The pages where items are chosen hand them back through the stock store: take them over, once. Data
   * without `balance_type` is meant for other pages.
   */
  function takeBack() {
    const { params, goods: chosen } = store.orderSubmitData
    if (!params || !('balance_type' in params)) return
    Object.assign(form, params)
    agreement.value = agreementOf(chosen || [])
    store.setOrderSubmit({ cover: true })
  }
  /** Loads a stored supplier and its items. Until they are there, the supplier can't be changed. */
  const detail = useLoad(async () => {
    await stored.load()
    await storedAgreement.load()
    takeBack()
    return true
  })
  onActivated(() => detail.data && takeBack())

  async function chooseType() {
    const question = { title: '结算方式', value: form.balance_type, options: typeList }
    form.balance_type = (await openSelector(question)).value
  }

  function chooseGoods() {
    const handed = { params: { ...form }, goods: goods.value }
    store.setOrderSubmit(handed)
    localStorage('orderSubmit', handed)
    const name = form.name || '供应商关联物品'
    const from = history.state?.position
    return router.push(pageInput('stockObjectRelation', { name, page_type: 'supplierForm', from }))
  }

  const back = useBack()
  const { isSending, submit, underMask } = useSubmit()
  holdBackWhile(isSending)

  const ready = () => ({
    ...form,
    limit_amount: toFen(form.limit_amount),
    send_amount: toFen(form.send_amount),
  })
  async function submitSupplier(supplier: ReturnType<typeof ready>) {
    const { data } = await store.supplierSubmit(supplier)
    // If `agreementSubmit` fails afterwards, the next try must not create the supplier again.
    form.id = data?.id ?? form.id
  }

  /** Empty fields aren't sent, because 0 would count as agreed. */
  const readyGoods = () =>
    goods.value.map(({ id: item, number, fee }) => ({
      id: item,
      number: number || undefined,
      fee: fee || undefined,
    }))
  const submitGoods = (lines: object[]) => store.agreementSubmit({ id: form.id, goods: lines })

  const save = () =>
    submit(async () => {
      if (validateForm({ value: form.name, title: '名称' })) return
      const missing = goods.value.length ? '（如已有该供应商，其关联物品尚未保存，请打开它补上）' : ''
      await stored.save(ready, submitSupplier, !Number(form.id) && `供应商列表${missing}`)
      await storedAgreement.save(readyGoods, submitGoods)
      $toast(isNew ? '添加成功' : '修改成功')
      back()
    })

  const remove = () =>
    submit(async () => {
      await $confirmNew({ title: '确定删除供应商吗?，删除后将不可恢复?' })
      await underMask(() => store.supplierDelete({ id: form.id }))
      $toast('供应商删除成功')
      back()
    })

  return { form, goods, detail, chooseType, chooseGoods, isSending, save, remove }
}
