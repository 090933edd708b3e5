/*
 * Lets the user enter an address and a reason, and asks the service to send the invoice again. The
 * loaded record is copied into `form`, which the reason picker and the page edit, and `send` takes
 * its fields from there. Checking comes before sending: a fault ends the attempt without a
 * request.
 */
import { computed, h, ref, watch } from 'vue'
import { $api } from '@/api'
import { useInvoice } from '@/components/invoice/useInvoice'
import { holdBackWhile, useBack, usePageEnd } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import type { InvoiceRecord } from '@/types/invoice'
import { $confirmNew } from '@/utils/dialog'
import { $toast, underMask } from '@/utils/toast'
import { validateForm } from '@/utils/validate'
import SentNotice from './SentNotice.vue'

const formTpl: Record<string, string> = { email: '电子邮箱', reason: '重发原因' }

/** Lets the service send an issued invoice once more. */
export function useResend() {
  const back = useBack()
  const { config, invoice, isAnswered } = useInvoice('resend')
  const reasons = computed(() => config.data?.reason)

  const form = ref<InvoiceRecord>({})
  // Each newly loaded record replaces the whole form, and with it anything entered so far. The
  // copy keeps edits out of the loaded record, and the reason starts empty so that one must be
  // given for this sending.
  watch(
    () => invoice.data,
    (record) => (form.value = { ...record, reason: '' }),
  )

  const onSelectReason = ({ key, val }: { key: string | number; val: string }) =>
    Object.assign(form.value, { reason: val, reason_code: key })

  /** Toasts the first fault. Fields that the record lacks are checked too, after the record's own. */
  const hasFault = () =>
    [...new Set([...Object.keys(form.value), ...Object.keys(formTpl)])].some(
      (key) => formTpl[key] && validateForm({ key, value: form.value[key], title: formTpl[key] }),
    )

  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const tellSent = usePageEnd(async () => {
    const { email = '', phone } = form.value
    await $confirmNew({
      type: 'alert',
      body: () => h(SentNotice, { email, phone }),
      confirmBtnText: '确认',
    })
    back()
  })
  async function send() {
    const { id: invoice_id = '', email = '', reason = '', reason_code = '' } = form.value
    await underMask(() => $api.call('/fapiao/resend/', { invoice_id, email, reason, reason_code }))
    // A falsy result from tellSent means that the toast has to report the success instead.
    if (!tellSent()) $toast('提交成功')
  }

  return { form, reasons, isAnswered, onSelectReason, isSending, submit: () => hasFault() || submit(send) }
}
