/*
 * Runs the actions that the invoice history offers and explains failed invoices. The flag of an
 * option is looked up in a map: some flags open another page, the others send a request through
 * the shared `submit`. After an accepted request the invoice object passed in is itself changed,
 * so the caller's row shows the new status and options without another load.
 */
import { h } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useInvoiceService } from '@/components/invoice/useInvoiceService'
import DetailRows from '@/components/kit/DetailRows.vue'
import { pageInput } from '@/composables/pageInput'
import { useSubmit } from '@/composables/useSubmit'
import {
  INVOICE_STATUS_ARR,
  INVOICE_STATUS_INVOICED,
  INVOICE_STATUS_REVOKE,
  INVOICE_STATUS_VOID_FAIL,
  INVOICE_TYPE_ARR,
} from '@/lib/const/invoice'
import type { InvoiceOption, InvoiceRecord } from '@/types/invoice'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { escapeText } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'

/** What the service lets the merchant do with an invoice in the history (开票历史). */
export function useInvoiceActions() {
  const router = useRouter()
  const { customerService } = useInvoiceService('invoiceList')
  const { submit } = useSubmit()

  /** Any failure shows the same text, whatever the service says; an empty error (after a logout) is silent. */
  const withdraw = (path: string, { id = '' }: InvoiceRecord) =>
    underMask(() => $api.call(path, { invoice_id: id })).catch((error: Failure) => {
      // Object.keys tells the two cases apart: an error without own enumerable fields is thrown on
      // as it is, any other is replaced by the fixed text.
      throw Object.keys(error).length ? { message: '撤销失败' } : error
    })

  /** Shows the new status until the list loads again. */
  const change = (invoice: InvoiceRecord, status: keyof typeof INVOICE_STATUS_ARR, option: InvoiceOption[]) =>
    Object.assign(invoice, { status, status_tag: INVOICE_STATUS_ARR[status], option })

  async function retract(invoice: InvoiceRecord) {
    await $confirmNew({ message: '确定撤销这条发票申请吗?' })
    // The row is changed only after this succeeds; a rejected request leaves its status and
    // options as they were.
    await withdraw('/fapiao/retract/', invoice)
    change(invoice, INVOICE_STATUS_REVOKE, [])
  }

  async function cancelRepeal(invoice: InvoiceRecord) {
    await withdraw('/fapiao/cancelRepeal/', invoice)
    // The invoice counts as issued again, so voiding is offered once more. The flag must be a key
    // of `actions`, or choosing it would do nothing.
    change(invoice, INVOICE_STATUS_INVOICED, [{ flag: 'repeal', flag_text: '申请作废' }])
    $toast('撤销成功')
  }

  const open = (page: string, { id: invoice_id }: InvoiceRecord, type?: string) =>
    router.push(pageInput(page, { invoice_id, type }))

  // 'open' ignores the invoice it is given and passes an empty record, so the form gets no
  // invoice_id and starts a new application.
  const actions = new Map<string, (invoice: InvoiceRecord) => unknown>([
    ['checkDetail', (invoice) => open('invoiceDetail', invoice)],
    ['resend', (invoice) => open('invoiceResend', invoice, 'resend')],
    ['repeal', (invoice) => open('invoiceForm', invoice, 'repeal')],
    ['open', () => open('invoiceForm', {}, 'open')],
    ['retract', (invoice) => submit(() => retract(invoice))],
    ['cancelRepeal', (invoice) => submit(() => cancelRepeal(invoice))],
  ])

  /** Tells why an invoice was not issued, or not voided. */
  async function showInfo({ status, status_tag, ctime, type, fail_msg, reason }: InvoiceRecord) {
    // Only a failed voiding leads on to customer service. For any other status the dialog is a
    // plain alert, and the function ends with it.
    const canAsk = Number(status) === INVOICE_STATUS_VOID_FAIL
    const rows = [
      { label: '开票时间:', text: ctime },
      { label: '开票类型:', text: INVOICE_TYPE_ARR[String(type)] },
      { label: '失败原因:', text: fail_msg || reason },
    ]
    await $confirmNew({
      type: canAsk ? '' : 'alert',
      title: escapeText(status_tag),
      titleAlign: 'center',
      // `fail_msg` takes precedence in these rows; the invoice's `reason` is shown only when there
      // is none.
      body: () => h(DetailRows, { rows }),
      ...(canAsk && { confirmBtnText: '联系客服' }),
    })
    if (canAsk) await customerService()
  }

  return {
    /** A flag that names no action does nothing. */
    handle: (flag: string, invoice: InvoiceRecord) => actions.get(flag)?.(invoice),
    showInfo,
  }
}
