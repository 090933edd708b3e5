import { computed, ref, watch } from 'vue'
import { $api } from '@/api'
import { invoicePickers } from '@/components/invoice/invoicePickers'
import { useInvoiceService } from '@/components/invoice/useInvoiceService'
import { useLoad } from '@/composables/useLoad'
import { holdBackWhile } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import type { InvoiceConfig, InvoiceRecord } from '@/types/invoice'
import type { Failure } from '@/types/reply'
import { withLists } from '@/utils/data'
import { $toast } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import {
  fillForm,
  filterTitleTypes,
  formTpl,
  isAsked,
  kindOf,
  limitAmount,
  openTotal,
  titleTypeFor,
} from './invoiceForm'
import { tell, useInvoiceRequests } from './useInvoiceRequests'

const operations = new Map([
  ['open', '申请发票'],
  ['reOpen', '重开发票'],
  ['repeal', '作废发票'],
])

export interface InvoiceFormInput {
  /** One of the keys of `operations`. */
  type: string
  invoice_id: string | number
}

/** Applies for an invoice, or asks for one to be voided: then only the reason can be entered. */
export function useInvoiceForm({ type: operation = 'open', invoice_id = 0 }: Partial<InvoiceFormInput>) {
  const isReadonly = operation === 'repeal'

  const { customerService } = useInvoiceService('invoiceForm')

  const askRecord = async () =>
    (await $api.call<InvoiceRecord>('/fapiao/getSubmitTplData/', { invoice_id, module: 'juhe' })).data

  const errMessage = ref<string>()
  async function load() {
    try {
      const { data: config } = await $api.call<InvoiceConfig>('/fapiao/getConfig/', { type: operation })
      const record = await askRecord()
      // Without a record from the service there is no application that could be sent.
      if (!Object.keys(record ?? {}).length) throw {}
      return { config: withLists(config ?? {}, 'types', 'title_types'), record: record! }
    } catch (error) {
      errMessage.value = (error as Failure).message || undefined
      throw error
    }
  }
  const loaded = useLoad(load)

  const config = computed(() => loaded.data?.config ?? {})
  const form = ref<InvoiceRecord>({})
  const titleTypes = computed(() => filterTitleTypes(config.value, form.value.type))
  const maxValue = computed(() => kindOf(config.value, form.value.type)?.max_value || '10000')
  const maxAmount = computed(() => openTotal(form.value))

  const titleTypeOf = (type: unknown) => titleTypeFor(config.value, type, loaded.data!.record.title_type)

  watch(
    () => loaded.data,
    () => {
      const { record } = loaded.data!
      form.value = { ...fillForm(record), title_type: titleTypeOf(record.type) }
      if (isReadonly) form.value.reason = ''
      checkKind()
    },
  )

  /** Cuts an amount to the limits, puts it into the form, and returns it. */
  function setAmount(amount: string) {
    const limited = limitAmount(amount, maxValue.value, maxAmount.value)
    if (limited.fault) $toast(limited.fault)
    return (form.value.amount = limited.amount)
  }

  /**
   * Loads again how much can still be invoiced. It may be less by now: a colleague has applied too, or an
   * application whose answer was lost was accepted.
   */
  async function updateTotal() {
    const record = await askRecord().catch(() => {})
    if (!record) return
    const { able_total_amount, start_date, end_date } = record
    Object.assign(form.value, { able_total_amount, start_date, end_date })
    setAmount(String(form.value.amount))
  }

  /** Checks the amount again, and whether the service has invoices of this kind left: each kind has its own limits. */
  function checkKind() {
    if (isReadonly) return
    setAmount(String(form.value.amount))
    const { stock = '' } = kindOf(config.value, form.value.type) ?? {}
    if (stock === '' || Number(stock) > 0) return
    void tell({
      title: '温馨提示',
      message: '当前电子发票数量不足无法开票<br>可开专票或等发票充足再次申请',
      confirmBtnText: '知道了',
    })
  }

  async function chooseKind() {
    const { type: popVal } = form.value
    const type = await invoicePickers({ title: '发票类型', listData: config.value.types!, popVal })
    // The 抬头类型 is only reset when the kind changes; otherwise the merchant's choice stays.
    if (Number(type) !== Number(popVal)) Object.assign(form.value, { type, title_type: titleTypeOf(type) })
    checkKind()
  }

  async function chooseTitleType() {
    const question = { title: '抬头类型', listData: titleTypes.value, popVal: form.value.title_type }
    form.value.title_type = await invoicePickers(question)
  }

  function onSelectReason({ key, val }: { key: string | number; val: string }) {
    Object.assign(form.value, { reason: val, reason_code: key })
  }

  const showInfo = () =>
    void tell({
      title: '开票金额说明',
      message: '可开金额为当前时间48小时之前的使用额度，限制原因避免结算错误',
    })

  /** An issued invoice can't be corrected here: when it is to be voided, only the reason is checked. */
  const hasFault = () =>
    Object.entries(form.value).some(
      ([key, value]) =>
        (key === 'reason') === isReadonly &&
        isAsked(key, form.value) &&
        validateForm({ key, value, title: formTpl[key]!.name }),
    )

  const { repeal, apply } = useInvoiceRequests(customerService)
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const send = () => (isReadonly ? repeal(invoice_id, form.value) : apply(form.value, updateTotal))

  return {
    title: operations.get(operation) ?? '',
    isReadonly,
    loaded,
    errMessage,
    config,
    form,
    titleTypes,
    maxValue,
    maxAmount,
    setAmount,
    chooseKind,
    chooseTitleType,
    onSelectReason,
    showInfo,
    customerService,
    isSending,
    submit: () => hasFault() || submit(send),
  }
}
