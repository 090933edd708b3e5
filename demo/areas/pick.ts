/*
 * Exposes the picking work over HTTP: listing and counting orders by pick status, claiming and
 * starting them, recording picked or missing goods, and showing figures. Reads go straight to the
 * work functions. Writes are registered through a wrapper that also informs the merchant's other
 * sessions. Status 2 stands for orders being picked, and a pick_sn narrows those to one batch,
 * from which a single order can be selected.
 */
import type { PickGoods, PickStatus } from '@/types/pick'
import { isSuperAdmin } from '@/utils/access'
import { serialOf } from '../orders'
import * as work from '../pick'
import { pageOf, refuse } from '../reply'
import { area, type Call } from '../service'

interface BatchFields {
  pick_sn?: string
  /** One order of the batch; without this field all of them. */
  order_str?: string
}

const batchOf = ({ merchant, account, fields }: Call<BatchFields>) =>
  work.pickOrders(merchant, account, 2, fields.pick_sn)
const scopeOf = (call: Call<BatchFields>) => {
  const { order_str } = call.fields
  // An absent, empty or '0' order_str keeps the whole batch, matching the '0' entry that
  // /index/top/ offers for all orders. Otherwise it must equal the order's pick id as text.
  return batchOf(call).filter((order) => !Number(order_str || 0) || work.pickId(order) === order_str)
}

function linesOf({ fields }: Call<{ goods_arr?: string }>) {
  try {
    // Object.values accepts an array as well as an object keyed by anything. Malformed JSON and a
    // literal null both throw inside the try and end in the same refusal.
    return Object.values(JSON.parse(fields.goods_arr || '[]')) as PickGoods[]
  } catch {
    throw refuse('商品数据有误')
  }
}

/** The picking service: staff collect the goods of the merchant's orders, of several in one round. */
export default area(({ pick }) => {
  pick.get<{ pick_status: string; page: string; pick_sn?: string }>('/index/list/', (call) => {
    const { fields, merchant, account } = call
    const orders = work.pickOrders(
      merchant,
      account,
      Number(fields.pick_status) as PickStatus,
      fields.pick_sn,
    )
    // Paging comes first, so only the orders of the requested page are prepared for display.
    return { data: pageOf(orders, fields).data.map((order) => work.showPick(merchant, order)) }
  })

  pick.get<BatchFields>('/index/getsummary/', ({ fields, merchant, account }) => {
    const count = (status: PickStatus) => ({
      num: work.pickOrders(merchant, account, status, fields.pick_sn).length,
    })
    return {
      summary: { will_get_num: count(0), will_pick_num: count(1), picking_num: count(2), done_num: count(3) },
      outTime: work.ORDER_TIME,
    }
  })

  /** Calls that change the picking work: the merchant's other phones are told. */
  const change = <F>(path: string, answer: (call: Call<F>) => unknown) =>
    pick.post<F>(path, (call) => {
      // The answer is computed before the push: if it throws, no other phone is told, and phones
      // that reload on the push find the finished change.
      const data = answer(call)
      call.merchant.push({ type: 'update_picker_order' }, (session) => session !== call.session)
      return data
    })

  change<{ order_str?: string; pick_status: string }>(
    '/index/getSubmit/',
    ({ fields, merchant, account }) => {
      const { order_str, pick_status } = fields
      if (pick_status === '1') return work.claim(merchant, account, order_str)
      if (pick_status === '2') return { pickSn: work.start(merchant, account, order_str) }
      throw refuse('拣货状态有误')
    },
  )

  pick.get<BatchFields>('/index/top/', (call) => {
    const orders = batchOf(call)
    const entries = orders.map((order) => [work.pickId(order), serialOf(call.merchant, order)])
    // The entry for all orders appears only when there is more than one. Its key '0' is
    // integer-like, so it stays at the front of the object.
    return { data: Object.fromEntries([...(orders.length > 1 ? [['0', '全部订单']] : []), ...entries]) }
  })

  pick.get<BatchFields>('/pick/index/', (call) => {
    const orders = scopeOf(call)
    return { data: orders.length ? work.showGroups(call.merchant, orders) : undefined }
  })
  change<BatchFields & { goods_arr?: string }>('/pick/getsubmit/', (call) =>
    work.pick(call.merchant, scopeOf(call), linesOf(call)),
  )

  // Missing goods concern the whole batch, here and in the submit below: an order_str in the
  // request has no effect.
  pick.get<BatchFields>('/outgoods/index/', (call) => ({
    data: work.showMissing(call.merchant, batchOf(call)),
  }))
  change<BatchFields & { goods_arr?: string }>('/outgoods/outsubmit/', (call) =>
    work.reportMissing(call.merchant, batchOf(call), linesOf(call)),
  )

  pick.get<{ start_date: string; end_date: string }>('/check/index/', ({ fields, merchant, account }) => {
    // The figures cover the merchant as a whole and are not narrowed to the account, so only a
    // super admin gets them.
    if (!isSuperAdmin(account)) throw refuse('您没有该操作的权限')
    return { data: work.pickFigures(merchant, fields.start_date, fields.end_date) }
  })
})
