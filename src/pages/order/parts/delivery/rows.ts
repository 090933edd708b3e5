/*
 * Turns a courier company's option flags and the current form values into an ordered list of rows,
 * each with a title, a display text and the name of the action that a tap asks for. It changes
 * nothing it is given and runs no action itself. Options that the flags leave out get no row, so
 * the list may be empty.
 */
import { pickedTime, type DispatchForm } from '@/components/delivery/dispatch/quotes'
import { rowStyle } from '@/components/delivery/dispatch/style'
import { logisticService, type LogisticService } from '@/lib/const/logistic'
import type { DispatchContext, DispatchEntry } from '@/types/delivery'

interface Row {
  title: string
  value: string
  action: 'openTip' | 'openTime' | 'openRemark' | 'openWeight' | 'openAppoint'
  help?: Partial<LogisticService>
}

/** By `is_subscribe` of a courier company: the title of the time row, and its text if no time is chosen. */
const times: Record<string, [title: string, none: string]> = {
  1: ['下单时间', '立即下单'],
  2: ['期望送达', '尽快送达'],
  3: ['期望取货', '立即取货'],
}

const isOwn = (tag: string) => ['picker', 'oneself', 'other', 'dispatch'].includes(tag)

/** The rows for options that this courier company accepts. */
export function deliveryRows(
  entry: Partial<DispatchEntry>,
  { is_weight }: DispatchContext,
  { tip, deliveryTime, remark, weight }: DispatchForm,
) {
  const { tag = '', is_tips, is_subscribe, is_remark, is_appoint, appointName } = entry
  const rows: Row[] = []
  if (Number(is_tips)) rows.push({ title: '加小费', value: tip > 0 ? `${tip}元` : '不加', action: 'openTip' })
  // A missing flag becomes NaN and finds no wording, so the time row is left out. "2" and 2 both
  // give 期望送达, with 尽快送达 until a time is chosen.
  const wording = times[Number(is_subscribe)]
  if (wording) {
    const { date, time } = pickedTime(deliveryTime, rowStyle.now)
    rows.push({ title: wording[0], value: deliveryTime ? `${date} ${time}` : wording[1], action: 'openTime' })
  }
  if (Number(is_remark)) {
    const value = remark ? '已备注' : isOwn(tag) ? '填写订单备注' : '对骑手的备注'
    rows.push({ title: '备注', value, action: 'openRemark' })
  }
  // This flag belongs to the context, not to the company's entry. At weight 0 the row stays, with
  // an empty value.
  if (Number(is_weight) > 0) {
    rows.push({ title: '重量', value: weight > 0 ? `${weight}KG` : '', action: 'openWeight' })
  }
  if (Number(is_appoint) > 0 && tag !== 'other') {
    const service = logisticService('appoint', tag)
    const help = tag === 'bingex' ? service : undefined
    rows.push({ title: service.title ?? '', value: appointName || '无', action: 'openAppoint', help })
  }
  return rows
}
