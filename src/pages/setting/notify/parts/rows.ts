import { ORDER_VOICE_TPL, type OrderVoice } from '@/lib/const/notify'
import type { SettingConfig } from '@/types/setting'

/** A notice from the service for which the merchant chooses a mode, such as a phone call. */
export interface ReminderRow {
  field: string
  title: string
  /** May contain HTML. */
  tips?: string
  /** Title of the sheet in which the mode is chosen. */
  heading: string
  /** The setting for how many minutes before or after the event the notice comes, and the texts around that number. */
  minutes?: { field: string; lead: string; rest: string }
}

export const SUBSCRIBE_TIME = 'subscribe_send_notify_time'

/** The time of a reserved order from which its reminder counts back. */
const reservedFor = (setting: SettingConfig) =>
  Number(setting[`${SUBSCRIBE_TIME}_type`]) === 1 ? '发单' : '期望送达'

export const reminderRows = (setting: SettingConfig): ReminderRow[] => [
  {
    field: 'subscribe_send_notify_type',
    title: `预约单${reservedFor(setting)}前通知`,
    heading: '设置配预约单发单前',
    minutes: {
      field: SUBSCRIBE_TIME,
      lead: `预约单${reservedFor(setting)}`,
      rest: '分钟前通知提醒（时长设置为0，则默认为15分钟通知提醒）',
    },
  },
  {
    field: 'order_edit_notify_type',
    title: '订单修改通知',
    tips: '订单被修改后通知提醒',
    heading: '设置订单被修改后通知提醒',
  },
  {
    field: 'delivery_timeout_confirm',
    title: '配送超时未接单通知',
    heading: '设置配送超时未接单',
    minutes: {
      field: 'delivery_timeout_confirm_time',
      lead: '发单后',
      rest: '分钟后未接单时通知提醒',
    },
  },
  {
    field: 'delivery_except',
    title: '配送异常通知',
    tips: '骑手或配送平台异常时通知提醒',
    heading: '设置配送异常',
  },
  {
    field: 'delivery_cancel_fail',
    title: '配送取消失败通知',
    tips: '自动取消配送失败时通知提醒',
    heading: '设置配送取消失败',
  },
  {
    field: 'balance_lack',
    title: '自动发单余额不足时通知提醒',
    tips: '<p>自动发单配送余额不足提醒，</p><p>每平台12小时内提醒一次</p>',
    heading: '设置自动发单余额不足',
  },
  {
    field: 'channel_offline',
    title: '外卖店铺下线通知',
    tips: '外卖店铺下线或被置休进行通知',
    heading: '设置外卖店铺下线提醒',
  },
]

/**
 * If orders are confirmed automatically, the voice for a confirmed order is the first about a new one. It
 * then has the title of the voice for new orders.
 */
export function voiceRows({ auto_confirm }: SettingConfig): OrderVoice[] {
  const isByHand = Number(auto_confirm ?? NaN) <= 0
  if (isByHand) return ORDER_VOICE_TPL
  const [created, ...others] = ORDER_VOICE_TPL
  return others.map((row) => (row.field === 'confirm' ? { ...row, title: created!.title } : row))
}
