import { h } from 'vue'
import { useRouter } from 'vue-router'
import { $api, isUnanswered } from '@/api'
import { formFields } from '@/api/formFields'
import type { Fields } from '@/api/HttpRequest'
import DetailRows from '@/components/kit/DetailRows.vue'
import { useBack, usePageEnd } from '@/composables/useBack'
import type { InvoiceRecord } from '@/types/invoice'
import type { Failure } from '@/types/reply'
import { $confirmNew, askYesNo, warnOfUnanswered, type ConfirmOptions } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { highlight } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'
import { summaryOf } from './invoiceForm'

const VOIDED = '作废申请提交成功'

const centred = { titleAlign: 'center', messageAlign: 'center' } as const
export const tell = (texts: ConfirmOptions) => $confirmNew({ type: 'alert', ...centred, ...texts })

/**
 * Sends a request, and returns the service's reason if it is refused. Without an answer it may have been
 * accepted: the user is warned, and the form stays open.
 */
async function refusalOf(path: string, fields: Fields, onFailure?: () => unknown) {
  try {
    await underMask(() => $api.call(path, fields))
  } catch (error) {
    const { message } = error as Failure
    if (!message) throw error
    void onFailure?.()
    if (!isUnanswered(error)) return message
    await warnOfUnanswered('开票历史')
    throw 'close'
  }
}

/** The form's two requests. Each asks the user first, and closes the form once the service accepted it. */
export function useInvoiceRequests(customerService: () => unknown) {
  const router = useRouter()
  const back = useBack()
  const showHistory = usePageEnd(() => router.replace({ name: 'invoiceList' }))
  const tellApplied = usePageEnd(async () => {
    const isDone = await askYesNo({
      ...centred,
      title: '申请成功',
      message: '发票将于1～3个工作日以邮件的方式发送给您，您可以通过开票历史查看进度',
      cancelBtnText: '开票历史',
      confirmBtnText: '返回',
    })
    if (isDone) back()
    else showHistory()
  })

  const tellVoided = usePageEnd(async () => {
    await tell({
      title: VOIDED,
      message: '作废成功后开票额度会返还给您',
      confirmBtnText: '返回',
    })
    back()
  })

  async function repeal(invoice_id: string | number, form: InvoiceRecord) {
    const { repeal_total_num, repeal_leave_num, reason = '', reason_code = '' } = form
    const chances =
      `每个月共计${highlight(repeal_total_num ?? 0)}次作废机会<br>` +
      `当月发票还有${highlight(repeal_leave_num ?? 0)}次作废机会`
    const ways = { ...centred, cancelBtnText: '返回', confirmBtnText: '联系客服' }
    const leaveOrAsk = async (question: ConfirmOptions) => {
      if (await askYesNo({ ...ways, ...question })) return customerService()
      back()
      // Nothing was voided: the page mustn't end as if something had been submitted.
      throw 'close'
    }

    if (!(Number(repeal_leave_num) > 0)) return leaveOrAsk({ message: `${chances}<br>作废次数已耗尽` })
    await $confirmNew({
      ...centred,
      title: '温馨提示',
      message: chances,
      cancelBtnText: '取消作废',
      confirmBtnText: '确定作废',
    })
    const isHere = onThisPage()
    const refusal = await refusalOf('/fapiao/repeal/', { invoice_id, reason, reason_code })
    if (refusal) return isHere() ? leaveOrAsk({ title: refusal }) : tell({ title: refusal })
    if (!tellVoided()) $toast(VOIDED)
  }

  async function apply(form: InvoiceRecord, updateTotal: () => unknown) {
    // Removes the dot of an amount like "12.", where no cents were typed.
    const fields = formFields({ ...form, amount: String(form.amount).replace(/\.$/, '') })
    await $confirmNew({
      ...centred,
      title: '确认开票',
      body: () => h(DetailRows, { rows: summaryOf(fields) }),
      cancelBtnText: '返回',
      confirmBtnText: '确认',
    })
    const refusal = await refusalOf('/fapiao/submit/', fields, updateTotal)
    if (refusal) return tell({ message: refusal, confirmBtnText: '返回修改' })
    if (!tellApplied()) $toast('申请成功')
  }

  return { repeal, apply }
}
