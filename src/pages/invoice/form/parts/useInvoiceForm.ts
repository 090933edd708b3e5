import { computed, h, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { formFields } from '@/api/formFields'
import { invoicePickers } from '@/components/invoice/invoicePickers'
import SummaryRows from '@/components/invoice/SummaryRows.vue'
import { useInvoiceService } from '@/components/invoice/useInvoiceService'
import { usePageInput } from '@/composables/pageInput'
import { useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { InvoiceConfig, InvoiceRecord } from '@/types/invoice'
import type { Failure } from '@/types/reply'
import { $confirmNew, type ConfirmOptions } from '@/utils/dialog'
import { highlight } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import {
  fillForm,
  filterTitleTypes,
  formTpl,
  isAsked,
  kindOf,
  limitAmount,
  openTotal,
  summaryOf,
  titleTypeFor,
} from './invoiceForm'

const operations = new Map([
  ['open', '申请发票'],
  ['reOpen', '重开发票'],
  ['repeal', '作废发票'],
])

const centred = { titleAlign: 'center', messageAlign: 'center' } as const
const tell = (texts: ConfirmOptions) => $confirmNew({ type: 'alert', ...centred, ...texts })

/** Both buttons lead on: answers whether it was the right one. */
const choose = (question: ConfirmOptions) =>
  $confirmNew({ ...centred, ...question }).then(
    () => true,
    (by) => (by === 'cancel' ? false : Promise.reject(by)),
  )

/** Applies for an invoice, or asks for one to be voided: then all but the reason stands as it was issued. */
export function useInvoiceForm() {
  const { type: operation = 'open', invoice_id = 0 } = usePageInput<{
    type: string
    invoice_id: string | number
  }>().value
  const isReadonly = operation === 'repeal'

  const router = useRouter()
  const back = useBack()
  const { customerService } = useInvoiceService('invoiceForm')

  const errMessage = ref<string>()
  async function load() {
    try {
      const { data: config } = await $api.call<InvoiceConfig>('/fapiao/getConfig/', { type: operation })
      const question = { invoice_id, module: 'juhe' }
      const { data: record } = await $api.call<InvoiceRecord>('/fapiao/getSubmitTplData/', question)
      // Nothing may be sent that the service hasn't begun.
      if (!Object.keys(record ?? {}).length) throw {}
      return { config: config ?? {}, record: record! }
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

  /** Takes an amount as far as the limits let it, and answers with what is left of it. */
  function setAmount(amount: string) {
    const limited = limitAmount(amount, maxValue.value, maxAmount.value)
    if (limited.fault) $toast(limited.fault)
    return (form.value.amount = limited.amount)
  }

  /** Each kind has limits of its own. */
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
    // The header type that the merchant has chosen stays with its kind.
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

  /** What was issued can't be mended here, so then the reason alone is looked at. */
  const hasFault = () =>
    Object.entries(form.value).some(
      ([key, value]) =>
        (key === 'reason') === isReadonly &&
        isAsked(key, form.value) &&
        validateForm({ key, value, title: formTpl[key]!.name }),
    )

  async function sendRepeal() {
    const { repeal_total_num, repeal_leave_num, reason = '', reason_code = '' } = form.value
    const chances =
      `每个月共计${highlight(repeal_total_num ?? 0)}次作废机会<br>` +
      `当月发票还有${highlight(repeal_leave_num ?? 0)}次作废机会`
    const ways = { cancelBtnText: '返回', confirmBtnText: '联系客服' }
    const leaveOrAsk = async (question: ConfirmOptions) =>
      (await choose({ ...ways, ...question })) ? customerService() : back()

    if (!(Number(repeal_leave_num) > 0)) return leaveOrAsk({ message: `${chances}<br>作废次数已耗尽` })
    await $confirmNew({
      ...centred,
      title: '温馨提示',
      message: chances,
      cancelBtnText: '取消作废',
      confirmBtnText: '确定作废',
    })
    try {
      await underMask(() => $api.call('/fapiao/repeal/', { invoice_id, reason, reason_code }))
    } catch (error) {
      const { message } = error as Failure
      if (!message) throw error
      return leaveOrAsk({ title: message })
    }
    await tell({
      title: '作废申请提交成功',
      message: '作废成功后开票额度会返还给您',
      confirmBtnText: '返回',
    })
    back()
  }

  async function sendApplication() {
    const fields = formFields(form.value)
    await $confirmNew({
      ...centred,
      title: '确认开票',
      body: () => h(SummaryRows, { rows: summaryOf(fields) }),
      cancelBtnText: '返回',
      confirmBtnText: '确认',
    })
    try {
      await underMask(() => $api.call('/fapiao/submit/', fields))
    } catch (error) {
      const { message } = error as Failure
      if (!message) throw error
      return tell({ message, confirmBtnText: '返回修改' })
    }
    const isDone = await choose({
      title: '申请成功',
      message: '发票将于1～3个工作日以邮件的方式发送给您，您可以通过开票历史查看进度',
      cancelBtnText: '开票历史',
      confirmBtnText: '返回',
    })
    if (isDone) back()
    else if (router.currentRoute.value.name === 'invoiceForm') router.replace({ name: 'invoiceList' })
  }

  const { isSending, submit } = useSubmit()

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
    submit: () => hasFault() || submit(isReadonly ? sendRepeal : sendApplication),
  }
}
