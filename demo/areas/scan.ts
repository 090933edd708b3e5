import { callChosen, chosenFor } from '../autoDispatch'
import { orderOf } from '../orderList'
import { serialOf, type DemoOrder } from '../orders'
import { envelope, Refusal, refuse } from '../reply'
import { needAccess } from '../rights'
import { area, type Call } from '../service'

const NO_ORDER = 9001
const NO_PROVIDER = 9006
const NOT_SENT = 8182

/** Why no courier is called for a scanned order, by the order's status. */
const objections: Partial<Record<DemoOrder['status'], [errno: number, text: string]>> = {
  created: [9005, '订单还未确认'],
  delivery: [9011, '订单已发配送，等待骑手接单'],
  pickup: [9012, '骑手已接单，无需重复发单'],
  delivering: [9013, '订单正在配送中'],
  done: [9014, '订单已完成'],
  cancel: [9015, '顾客已取消订单'],
  expect: [9016, '订单配送异常，请在订单列表中处理'],
  delete: [9001, '订单已删除'],
}

function orderWith(call: Call) {
  // On tickets of the second back end, two or three digits stand before the order id.
  const code = call.root === 'eleme' ? call.fields.code?.replace(/^00?[24]/, '') : call.fields.code
  try {
    return orderOf(call, code)
  } catch {
    throw refuse('未找到该订单，请核对小票', NO_ORDER)
  }
}

/** Calls the merchant's default courier companies for the order of a scanned ticket. */
function send(call: Call) {
  const { merchant, account, fields } = call
  needAccess(account, 4)
  if (!['1', '2'].includes(fields.type ?? '')) throw refuse('无法识别的条码类型')
  const order = orderWith(call)
  const objection = objections[order.status]
  if (objection) throw refuse(objection[1], objection[0])
  if (!chosenFor(merchant, 'is_default').length) throw refuse('您还没有设置默认配送', NO_PROVIDER)
  try {
    const refusal = callChosen(merchant, order, 'is_default', 'auto') as { message?: string } | undefined
    if (refusal) throw refuse(refusal.message ?? '')
  } catch (error) {
    throw error instanceof Refusal ? refuse(error.message, NOT_SENT) : error
  }
  return envelope({ message: `${serialOf(merchant, order)}号订单发单成功` })
}

/** Staff scan the codes on order tickets to call couriers. */
export default area(({ main, eleme }) => {
  main.get('/order/auto/', send)
  eleme.get('/order/autoForApp/', send)

  main.post('/order/scanCheck/', ({ merchant: { setting } }) =>
    Number(setting.print_barcode_own)
      ? { status: 1, desc: '小票已打印发单条形码，可以直接扫描' }
      : { status: -2, desc: '小票还没有打印发单条形码，点击“开始使用”后自动开启' },
  )
})
