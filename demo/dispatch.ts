import { MODE_AT_ONCE, MODE_IN_TURN } from '@/lib/const/setting_delivery'
import type { DispatchContext, DispatchEntry, DispatchGroup, DispatchNotice } from '@/types/delivery'
import { callSeveral, sendMode } from './autoDispatch'
import { openBindingPage } from './channelBinding'
import { callProvider, quote, seedTerms, usual } from './deliveryPrices'
import { bookedOffers, sortProviders } from './logisticSetting'
import { orderOf, showOrder } from './orderList'
import * as life from './orders'
import { orNone, refuse } from './reply'
import { isJuhe, ownDelivery, providers } from './seed/logistics'
import { ridersOf, sendRider } from './riders'
import type { Call, Fields } from './service'
import { clock } from './time'
import { accountOf, accountsOf } from './wallets'
import type { Merchant, World } from './world'

/** Orders of this sales platform go to couriers through an intermediary. */
const AGENT_PLATFORM = 'daojia'

const badges: Record<string, string> = { delivery: '待接单', pickup: '已接单' }

/** Suggests the dispatch popup to staff who use the dispatch page. */
const switchNotice: DispatchNotice = {
  id: 1,
  title: '试试<b>上下滑动</b>发单，所有价格一目了然',
  buttons: [
    {
      text: '去切换',
      type: 'primary',
      event: {
        type: 'API',
        url: '/setting/submit/',
        params: { type: 'setting', field: 'delivery_display_mode', val: 1 },
      },
    },
    { icon: 'ui-close', event: { type: 'CLOSE' } },
  ],
}

/** Suggests aggregated delivery (聚合送) to shops that have bound only a few courier companies. */
const juheNotice: DispatchNotice = {
  id: 2,
  title: '一键开通<b>聚合送</b>，呼叫全网运力',
  flag: 'open_juhe_rec_dialog',
}
const FEW = 3

const isOpen = ({ status }: life.DemoDelivery) => status < life.ARRIVED

/** The state of this company's open delivery for the order, if it has one: waiting for a courier, or accepted. */
function calledBefore({ deliveries }: life.DemoOrder, tag: string) {
  const sent = deliveries.findLast((each) => each.logistic_tag === tag && isOpen(each))
  const status = !sent ? '' : sent.status === life.WAITING ? 'delivery' : 'pickup'
  return { status, status_text: badges[status] ?? '' }
}

/** The courier companies that a shop can call, can open, or must bind first. */
function providerEntries(world: World, call: Call, order: life.DemoOrder) {
  const { merchant } = call
  const accounts = accountsOf(merchant, order.shop_id)
  const terms = merchant.part(seedTerms)
  const accountWith = (tag: string) => accounts.find((each) => each.tag === tag)
  const callable = providers.filter(({ tag, isLocal }) => accountWith(tag)?.status ?? !isLocal)
  return sortProviders(merchant, order.shop_id, callable).map(({ tag, name, isOwnOnly }): DispatchEntry => {
    const account = accountWith(tag)
    const isUnbound = !account && isOwnOnly
    return {
      id: account?.id ?? 0,
      tag,
      name,
      type: account ? 1 : isUnbound ? 999 : 4,
      url: isUnbound ? openBindingPage(world, call, { tag, shop_id: order.shop_id }) : '',
      is_juhe: account ? 0 : 1,
      mode: account && isJuhe(account) ? 2 : 1,
      is_recharge: 1,
      ...usual,
      ...terms[tag]!.offers,
      ...bookedOffers(merchant, account),
      ...calledBefore(order, tag),
    }
  })
}

/** Ways to deliver an order without a courier company. */
function ownEntries({ merchant }: Call, order: life.DemoOrder): DispatchEntry[] {
  const { shop_id, is_picker } = order
  const { rider, oneself, other } = ownDelivery
  const hasRiders = ridersOf(merchant, [shop_id]).length > 0
  const tips = { title: '如何完成配送', content: '送达后请点击<b>配送完成</b>，顾客可以看到进度' }
  const entries = [
    ...(hasRiders ? [{ id: shop_id * 10, tag: 'rider', name: rider!, type: 1, is_remark: 1 }] : []),
    { id: 0, tag: 'oneself', name: oneself!, type: 0, is_remark: 1, tips },
    { id: 0, tag: 'other', name: other!, type: 0, is_appoint: 1, is_remark: 1 },
    ...(is_picker ? [{ id: 0, tag: 'picker', name: '顾客自提', type: 0 }] : []),
  ]
  return entries.map((entry) => ({ ...entry, ...calledBefore(order, entry.tag) }))
}

function grouped(entries: DispatchEntry[], own: DispatchEntry[]): DispatchGroup[] {
  const only = (...tags: string[]) => entries.filter(({ tag }) => tags.includes(tag))
  const special = ['bingex', 'huolala']
  /** These entries stand in the group for direct delivery, so they don't offer it as an extra once more. */
  const asDirect = ({ is_direct: _offered, ...entry }: DispatchEntry) => entry
  return [
    { name: '经济配送', value: 'normal', items: entries.filter(({ tag }) => !special.includes(tag)) },
    { name: '专人直送', value: 'direct', items: only('bingex', 'shunfeng', 'uupt').map(asDirect) },
    { name: '汽车配送', value: 'car', items: only('huolala') },
    { name: '手动处理', value: 'hand', items: own },
  ]
}

const running = (deliveries: life.DemoDelivery[], test: (delivery: life.DemoDelivery) => boolean) =>
  deliveries
    .filter((each) => !life.isOwnDelivery(each) && test(each))
    .map((each) => ({
      id: each.id,
      name: each.logistic_name,
      amount: each.send_fee / 100,
      ctime_format: `${clock(each.ctime)} 发单`,
      is_tips: 1,
      has_tip: each.tip ? 1 : 0,
      tip: each.tip / 100,
    }))

export function contextOf(world: World, call: Call): DispatchContext {
  const { merchant, fields } = call
  const order = orderOf(call, fields.order_id)
  const isColumn = fields.delivery_display_mode === '1'
  const { hand_mode, hand_checked } = merchant.setting
  const isAgent = order.channel_tag === AGENT_PLATFORM
  const { delivery: _delivery, ...shown } = showOrder(merchant, order)
  const entries = providerEntries(world, call, order)
  const own = ownEntries(call, order)
  const columnNotice = accountsOf(merchant, order.shop_id).length < FEW ? juheNotice : {}
  return {
    ...shown,
    channel_tag_text: order.channel_name,
    remain_time: shown.tips,
    total_price: order.goods.reduce((sum, line) => sum + Number(line.goods_price) * Number(line.number), 0),
    weight: 1,
    is_weight: 1,
    fix_weight_range: { min: 1, max: 50 },
    delivery_setting: {
      delivery_mode: hand_mode,
      def_checked: hand_checked,
      multi_delivery: Number(hand_mode) > 1 ? 1 : 0,
    },
    notify_info: orNone(isColumn ? columnNotice : switchNotice),
    agent_delivery: isAgent ? 1 : 0,
    logistic: orNone(isAgent ? [] : isColumn ? grouped(entries, own) : [...entries, ...own]),
    wait_take_logistic: orNone(running(order.deliveries, ({ status }) => status === life.WAITING)),
    wait_pickup_logistic: orNone(running(order.deliveries, life.isOnTheWay)),
  }
}

/** The dispatch page sends an extra service as "direct", the popup as "is_direct". */
const plainName = (name: string) =>
  name.replace(/^is_/, '').replace(/_(\w)/g, (_all, letter: string) => letter.toUpperCase())

/** Calls several courier companies, as the send mode says: all at once, or in turn, the cheapest first. */
export function sendSeveral(call: Call, order: life.DemoOrder) {
  const { logistics = '[]', ...common } = call.fields
  const chosen = JSON.parse(logistics) as Record<string, unknown>[]
  if (!chosen.length) throw refuse('请选择配送')
  const { mode, minutes } = sendMode(call.merchant, 'hand')
  if (mode === MODE_IN_TURN) chosen.sort((a, b) => Number(a.amount) - Number(b.amount))
  const calls = chosen.map(({ id, tag, ...extras }) => {
    const own = Object.entries(extras).map(([name, value]) => [plainName(name), String(value)])
    const fields: Fields = {
      ...common,
      ...Object.fromEntries(own),
      logisticId: String(id),
      logisticTag: String(tag),
    }
    // Later calls go without `preId`, because a promised price is only valid for a while.
    return (isLater?: boolean) => send(call, order, isLater ? { ...fields, preId: '' } : fields)
  })
  return callSeveral(call.merchant, order, calls, { mode: Math.max(mode, MODE_AT_ONCE), minutes })
}

/** Refuses to call a courier by hand who costs more than the merchant's limit. */
function needModestFee(merchant: Merchant, order: life.DemoOrder, fields: Fields) {
  const limit = Number(merchant.setting.delivery_fee_limit || 0)
  if (limit && Number(quote(merchant, order, fields).fee) > limit * 100) {
    throw refuse(`配送费用超过最大限制${limit}元，不能发单`)
  }
}

/** Gives an order to the courier company, rider or person that the call names. */
export function send({ merchant }: Call, order: life.DemoOrder, fields: Fields) {
  const { logisticTag: tag = '', appointName: name = '', appointPhone: phone = '' } = fields
  if (tag === 'picker') return life.collectOrder(merchant, order, fields.pickupCode)
  if (tag === 'rider') return sendRider(merchant, [order], fields.dispatcherId, fields)
  if (tag === 'oneself' || tag === 'other') {
    const wishes = { remark: fields.remark }
    return void life.dispatchOrder(merchant, order, { tag, courier: { name, phone }, wishes })
  }
  const account = accountOf(merchant, order.shop_id, tag)
  if (!account) throw refuse('门店未开通该配送，请先开通')
  if (!account.status) throw refuse(`${account.name}已关闭，请先在配送管理中开启`)
  needModestFee(merchant, order, fields)
  return callProvider(merchant, order, fields)
}

export const agentTags = ['dada', 'shunfeng', 'fengniao', 'uupt']
