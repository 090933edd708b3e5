import type { OrderItemActions } from './useOrderItemActions'
import type { SearchCardActions } from './useSearchCardActions'
import type { Order, OrderDelivery } from '@/types/order'
import type { CardButton } from './cardButtons'
import { hasFields } from '@/utils/data'

/** The actions that a `CardNote` of an order can run. */
export type NoteActions = Pick<
  OrderItemActions,
  'openDelivery' | 'openDelivering' | 'openCancel' | 'openAudit' | 'remind'
>

/** A block of the card that tells how far something is, such as the delivery or a refund. */
export interface CardNote<Actions = NoteActions> {
  title?: string
  lines: string[]
  /** What a tap on the block opens. */
  open?: (to: Actions) => unknown
  button?: CardButton<Actions>
}

const auditStates = ['未审核', '已同意', '已拒绝', '超时未处理']

const filled = (lines: (string | undefined | false)[]) => lines.filter((line) => !!line) as string[]

const courierLine = ({ delivery_name: name, delivery_phone: phone }: Partial<OrderDelivery>) =>
  name && phone ? `配送员：${name} 手机号：${phone}` : ''

/** The reason for a refund request, and the merchant's decision if there is one. */
function cancelLines({ cancel }: Order) {
  const status = Number(cancel?.status)
  return filled([cancel?.reason, status > 0 && (status === 1 ? '同意退款' : '拒绝退款')])
}

/** The customer's request for a refund. */
export const refundNote = (order: Order) => ({
  title: '退款详情',
  lines: cancelLines(order),
  open: (to: Pick<OrderItemActions, 'openCancel'>) => to.openCancel(),
})

/** How far a delivery is, and who delivers the order. */
export function progressNote({ delivery = {} }: Order): CardNote {
  const { track, status, logistic_name: logistic, delivery_name: name = '', delivery_phone: phone } = delivery
  const courier = `${logistic ? `[${logistic}] ` : ''}${name} ${phone}`
  return {
    title: track,
    lines: filled([Number(status ?? 0) < 50 && phone && courier]),
    open: (to) => to.openDelivering(),
  }
}

/** Every reminder of the customer, with the merchant's answer. */
export function remindNote({ remind = [], is_remind }: Order): CardNote {
  const lines = remind.flatMap(({ status, content }, at) => [
    `第${at + 1}次催单`,
    Number(status) === 1 && `已回复：${content}`,
  ])
  const button: CardButton<NoteActions> = { text: '回复催单', run: (to) => to.remind() }
  return { title: '用户催单', lines: filled(lines), button: Number(is_remind) === 1 ? button : undefined }
}

/** The notes that an order list's card shows under this tab. */
export function cardNotes(order: Order, tab: string): CardNote[] {
  const { delivery = {} } = order
  const isTracked = hasFields(delivery) && !!order.show_track
  const notes: CardNote[] = []

  if (isTracked && ['delivery', 'expect'].includes(tab)) {
    const lines = filled([delivery.track, courierLine(delivery)])
    notes.push({ title: '发起配送', lines, open: (to) => to.openDelivery() })
  }
  if (isTracked && ['pickup', 'delivering', 'remind'].includes(tab)) notes.push(progressNote(order))
  if (tab === 'remind') notes.push(remindNote(order))
  if (tab === 'cancel' && order.cancel) notes.push(refundNote(order))
  if (tab === 'audit' && order.other_type === 'audit') {
    const lines = filled([auditStates[Number(order.is_audit ?? 0)]])
    notes.push({ title: '改单详情', lines, open: (to) => to.openAudit() })
  }
  return notes
}

const tracked = ['delivery', 'expect', 'pickup', 'delivering', 'remind', 'done']

/** How far an order in the search results or the monitoring lists is. */
export function deliveryNote({
  delivery = {},
  status,
  show_track,
}: Order): CardNote<SearchCardActions> | undefined {
  if (!hasFields(delivery) || !show_track || !tracked.includes(status)) return
  return {
    title: delivery.track,
    lines: filled([courierLine(delivery)]),
    open: (to) => to.openDelivery(),
  }
}
