/** How the service tells the merchant about something that must not be missed. */
export const NOTIFY_DISABLE = 0
export const NOTIFY_MODE_PRINTER = 1
export const NOTIFY_MODE_PHONE = 2
/** The client doesn't offer this way, but a merchant's setting may have this value. */
export const NOTIFY_MODE_SYSTEM = 3

export interface NotifyMode {
  value: number
  name: string
  /** A small tag beside the option. */
  label: string
  /** May contain HTML. */
  tips: string
}

export const NOTIFY_MODE_MAP: Record<number, NotifyMode> = {
  [NOTIFY_DISABLE]: {
    value: NOTIFY_DISABLE,
    name: '不通知',
    label: '',
    tips: '不会提醒通知，没有打印机建议商户使用沃岚绑定打印机，或使用电话机器人外呼',
  },
  [NOTIFY_MODE_PRINTER]: {
    value: NOTIFY_MODE_PRINTER,
    name: '打印小票',
    label: '推荐',
    tips: '选择后打印小票通知，仅支持使用沃岚绑定的打印机',
  },
  [NOTIFY_MODE_PHONE]: {
    value: NOTIFY_MODE_PHONE,
    name: '电话外呼',
    label: '',
    tips: '选择后电话外呼通知 ，<span class="em-value"> 2 </span>毛一次，仅支持钱包用户',
  },
}

/** How often a notice about an order is spoken. */
export const ORDER_VOICE_TIMES_NOT = 0
export const ORDER_VOICE_TIMES_ONE = 1
export const ORDER_VOICE_TIMES_THREE = 3
export const ORDER_VOICE_TIMES_MAP: Record<number, string> = {
  [ORDER_VOICE_TIMES_NOT]: '不播放',
  [ORDER_VOICE_TIMES_ONE]: '播放一次',
  [ORDER_VOICE_TIMES_THREE]: '播放三次',
}

export interface OrderVoice {
  title: string
  /** Name of the event in the push. The setting "order_EVENT_play_times" says how often it is spoken. */
  field: string
  recommend: string
}

/** The order events that can be spoken. */
export const ORDER_VOICE_TPL: OrderVoice[] = [
  { title: '新订单', field: 'created', recommend: '1' },
  { title: '确认订单', field: 'confirm', recommend: '3' },
  { title: '用户催单', field: 'remind', recommend: '3' },
  { title: '订单取消', field: 'cancel', recommend: '3' },
  { title: '订单完成', field: 'done', recommend: '0' },
  { title: '配送异常', field: 'expect', recommend: '3' },
  { title: '订单删除', field: 'delete', recommend: '1' },
  { title: '订单撤回', field: 'rollback', recommend: '1' },
  { title: '配送下单', field: 'delivery', recommend: '1' },
  { title: '配送接单', field: 'pickup', recommend: '1' },
  { title: '开始配送', field: 'delivering', recommend: '0' },
]

/** A reminder or a printed ticket for a reservation comes some time before one of these two times. */
export const LEAD_TIME_TYPES = [
  { val: 1, title: '期望发货时间' },
  { val: 2, title: '期望送达时间' },
]
