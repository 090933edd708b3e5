import { useOrderFormStore } from '@/store/modules/orderForm'
import { askYesNo } from '@/utils/dialog'
import { escapeText } from '@/utils/markup'
import { isSomebodyElse, type Receiver } from './recognition/receiver'

const reasons = {
  lost: '该订单提交后没有收到服务器的回复，可能已在订单列表中',
  unsaved: '该订单未保存，不在订单列表中',
}

/**
 * The form keeps an order whose save got no answer, or failed after the user had left. Before the next order is entered,
 * this asks whether to go on with it or to begin anew: the next customer must not get its goods unawares. Answers
 * whether the user goes on with it.
 */
export async function agreeToGoOn() {
  const form = useOrderFormStore()
  const { kept } = form
  if (!kept) return false
  const { real_name, phone } = form.getForm
  const goesOn = await askYesNo({
    title: `是否继续填写“${escapeText(real_name || phone)}”的订单？`,
    message: reasons[kept],
    confirmBtnText: '继续填写',
    cancelBtnText: '重新填写',
  })
  if (!goesOn) form.resetForm()
  return goesOn
}

/**
 * The same for an order that may exist, before another customer is put into the form. Rejects if the former one's order
 * stays there.
 */
export async function agreeToOther(customer: Receiver) {
  const { kept, getForm } = useOrderFormStore()
  if (kept === 'lost' && isSomebodyElse(getForm, customer) && (await agreeToGoOn())) throw 'close'
}
