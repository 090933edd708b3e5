/*
 * Prepares one invoice for display and offers the steps that can follow. The loaded record feeds
 * `form`, from which the status and two sets of rows are computed, so they follow each new load.
 * Retracting sends a request from here, while resending and voiding only open another page with
 * the invoice's id.
 */
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { getNameByVal } from '@/components/invoice/getNameByVal'
import { useInvoice } from '@/components/invoice/useInvoice'
import { useInvoiceService } from '@/components/invoice/useInvoiceService'
import { useFresh } from '@/composables/useFresh'
import { pageInput } from '@/composables/pageInput'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { $confirmNew } from '@/utils/dialog'
import { underMask } from '@/utils/toast'

type Row = [title: string, text?: string]
const filled = (rows: Row[]) => rows.filter(([, text]) => text)

/** The details of one invoice, and what can be done with it. */
export function useInvoiceDetail() {
  const router = useRouter()
  const back = useBack()
  const { customerService } = useInvoiceService('detail')
  const { invoice_id, config, invoice, isAnswered } = useInvoice('detail')
  useFresh(invoice.load)

  // Until a record is loaded this is an empty object, so the status below parses the text
  // "undefined" and is NaN, which equals no status.
  const form = computed(() => invoice.data ?? {})
  /** Without a status nothing can be done with the invoice. */
  const status = computed(() => Number.parseInt(String(form.value.status)))

  const headerRows = computed<Row[]>(() => {
    const { type, title_type, title, company_tax_no, bank, bank_no, company_tel, company_address } =
      form.value
    // The first three rows stay even without a text. The company rows are dropped one by one when
    // empty, so an invoice to a person need not show blank bank details.
    return [
      ['发票类型', getNameByVal('title', 'value', type, config.data?.types)],
      ['抬头类型', getNameByVal('title', 'value', title_type, config.data?.title_types)],
      ['抬头名称', title],
      ...filled([
        ['公司税号', company_tax_no],
        ['公司开户行', bank],
        ['开户行卡号', bank_no],
        ['公司电话', company_tel],
        ['公司地址', company_address],
      ]),
    ]
  })
  const receiverRows = computed(() =>
    filled([
      ['电子邮箱', form.value.email],
      ['收货人', form.value.receiver_name],
      ['联系电话', form.value.phone],
      ['收货地址', form.value.receiver_address],
    ]),
  )

  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const retract = () =>
    submit(async () => {
      // Each step waits for the one before. If the confirmation or the request rejects, back()
      // isn't reached and the page stays open.
      await $confirmNew({ message: '确定撤销这条发票申请吗?' })
      await underMask(() => $api.call('/fapiao/retract/', { invoice_id }))
      back()
    })
  const resend = () => router.push(pageInput('invoiceResend', { invoice_id, type: 'resend' }))
  /** The form replaces this page, which is out of date once the invoice is voided. The way back then skips it. */
  const repeal = () => router.replace(pageInput('invoiceForm', { invoice_id, type: 'repeal' }))

  return {
    form,
    isAnswered,
    status,
    headerRows,
    receiverRows,
    isSending,
    retract,
    resend,
    repeal,
    customerService,
  }
}
