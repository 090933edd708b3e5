import { onActivated, reactive, shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { openSelector } from '@/composables/pickers'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import type { StockOrderLine } from '@/types/stock'
import { listOf } from '@/utils/data'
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

/** Form for a supplier, with the items that it has agreed to deliver. */
export function useSupplierForm() {
  const router = useRouter()
  const store = useStockStore()
  const { id } = usePageInput<{ id: string }>().value
  const isNew = !Number(id)
  const form = reactive({ ...emptyForm, id: id || 0 })
  const goods = shallowRef<StockOrderLine[]>([])

  /**
   * The pages where items are chosen hand them back through the stock store: take them over, once. Data
   * without `balance_type` is meant for other pages.
   */
  function takeBack() {
    const { params, goods: chosen } = store.orderSubmitData
    if (!params || !('balance_type' in params)) return false
    Object.assign(form, params)
    goods.value = chosen || []
    store.setOrderSubmit({ cover: true })
    return true
  }
  onActivated(takeBack)

  async function read() {
    const [supplier, agreement] = await Promise.all([
      store.supplierDetail({ id }),
      store.supplierAgreementDetail({ id }),
    ])
    const { name, contact_name, contact_phone, address_detail } = supplier
    Object.assign(form, {
      name,
      contact_name,
      contact_phone,
      address_detail,
      limit_amount: toYuan(supplier.limit_amount || 0) || '',
      send_amount: toYuan(supplier.send_amount || 0) || '',
      balance_type: supplier.balance_type || 1,
    })
    goods.value = listOf(agreement.goods)
  }
  /** Loads a stored supplier and its items. Until they are there, the supplier can't be changed. */
  const detail = useLoad(async () => {
    if (!takeBack() && !isNew) await read()
    return true
  })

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

  async function saveSupplier() {
    const amounts = { limit_amount: toFen(form.limit_amount), send_amount: toFen(form.send_amount) }
    const { data } = await underMask(() => store.supplierSubmit({ ...form, ...amounts }))
    // If `agreementSubmit` fails afterwards, the next try must not create the supplier again.
    form.id = data?.id ?? form.id
  }

  const save = () =>
    submit(async () => {
      if (validateForm({ value: form.name, title: '名称' })) return
      // Empty fields aren't sent, because 0 would count as agreed.
      const agreed = goods.value.map(({ id: item, number, fee }) => ({
        id: item,
        number: number || undefined,
        fee: fee || undefined,
      }))
      await (Number(form.id) ? saveSupplier() : sendOrWarn(saveSupplier, '供应商列表'))
      await underMask(() => store.agreementSubmit({ id: form.id, goods: agreed }))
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
