/** One value of an order setting, as the list of choices shows it. */
export interface OrderOption {
  id: number
  name: string
  value: number
  tips: string
  badge: string
}

type Row = [value: number, name: string, tips: string, badge?: '推荐']

/** Keys are the values, so the list shows the rows sorted by value. */
const table = (...rows: Row[]): Record<number, OrderOption> =>
  Object.fromEntries(
    rows.map(([value, name, tips, badge = '']) => [value, { id: value, name, value, tips, badge }]),
  )

/** Setting `order_sn`: whether orders get their serial numbers by order date or by delivery date. */
export const ORDER_SN_CREATED_RULES = table(
  [0, '下单日期', '选择后按下单日期生成订单流水号'],
  [2, '送达日期', '选择后按送达日期生成订单流水号，预约到同一天单号不重复', '推荐'],
)

/** Setting `list_delivery_time_type`: which times the cards of new and waiting orders show. */
export const AUTO_LIST_SEND_TIME_MAP = table(
  [0, '全部展示', '选择后在新订单/待配送列表将展示订单期望送达时间和预计送达时间', '推荐'],
  [1, '展示期望送达时间', '选择后新订单/待配送列表讲展示订单期望送达时间'],
  [2, '展示预计发货时间/下单时长', '选择后在新订单/待配送列表将展示订单预计发货时间或者下单时长'],
)

/** Setting `auto_shop_time`: by which date a reservation is assigned to a shop. */
export const AUTO_SHOP_TIME_MAP = table(
  [1, '下单日期', '选择后预约单按下单日期自动分单'],
  [2, '送达日期', '选择后预约单按送达日期自动分单', '推荐'],
)

/** Setting `order_print_confirm`: what happens when a cancelled, finished or deleted order is printed. */
export const SETTING_PRINT_REMIND = table(
  [0, '关闭提醒且不打印', '选择后，在您对删除/取消/完成订单操作打印时将不可选择，无法进行打印'],
  [
    1,
    '关闭提醒且打印',
    '选择后，在您对删除/取消/完成订单操作打印时将不会提醒，直接进行打印，请谨慎选择避免残损',
  ],
  [2, '弹窗提醒是否打印', '选择后，在您对删除/取消/完成订单操作打印时会进行弹窗确认', '推荐'],
)

/** Setting `scan_box_type`: what the scan box does with orders. `meal`: `mealTypeText` of the settings. */
export const ORDER_SCAN_BOX_DINING_MAP = (meal: string) =>
  table(
    [1, `扫码${meal}`, `选择使用扫码盒子扫码上报${meal}状态`],
    [2, '扫码发单', '选择使用扫码盒子扫码发单呼叫配送'],
    [3, `扫码${meal}并呼叫配送`, `选择使用扫码盒子扫码，在上报${meal}的同时呼叫配送`, '推荐'],
  )
