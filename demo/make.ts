import dayjs from 'dayjs'
import type { AccountInfo } from '@/types/account'
import type { MakerOrder, MakeStatus } from '@/types/make'
import { isSuperAdmin } from '@/utils/access'
import { sourceId } from './orderDetail'
import { EDITED, sendPhotos, serialOf, type DemoOrder } from './orders'
import { found, refuse } from './reply'
import { accessShops } from './rights'
import { seedMake } from './seed/make'
import { clock, dayName, seconds } from './time'
import type { Merchant } from './world'

/** An order that a maker (制作员) has taken. Times are in Unix seconds, money in fen. */
export interface MakeJob {
  maker: AccountInfo
  begun: number
  done?: number
  photos: string[]
  pay: number
  deducted?: number
}

export interface DemoLevel {
  id: number
  name: string
  /** How many orders a maker may have at the same time; 0: any number. */
  most: number
  /** What an order may cost at most, in fen; 0: any price. */
  dearest: number
  isFixed?: boolean
  /** Account ids. */
  staff: string[]
}

/** A maker's pay for an order, in fen or percent: for everybody, and by level id. */
export interface PayRule {
  all: number
  levels: Record<number, number>
}

const state = (merchant: Merchant) => merchant.part(seedMake)

export const makersOf = ({ accounts }: Merchant) => accounts.filter((account) => !isSuperAdmin(account))
export const makerOf = (merchant: Merchant, id: unknown) =>
  found(
    makersOf(merchant).find((account) => String(account.id) === String(id)),
    '员工不存在',
  )
export const levelOf = (merchant: Merchant, { id }: AccountInfo) =>
  state(merchant).levels.find(({ staff }) => staff.includes(String(id)))
export const dutyOf = (merchant: Merchant, { id }: AccountInfo) => state(merchant).duty[String(id)] ?? 1

/** Who makes an order. What a deleted account has not finished is free for another maker. */
function jobOf(merchant: Merchant, { id }: DemoOrder) {
  const job = state(merchant).jobs.get(id)
  if (job && (job.done || makersOf(merchant).includes(job.maker))) return job
}

const open = ['confirm', 'delivery', 'pickup', 'expect']
const asksToCancel = ({ status, cancel_status }: DemoOrder) => status === 'cancel' && cancel_status === 0

/** An order's state for makers. It has none before it is confirmed, or if it left the shop without a maker. */
function statusOf(merchant: Merchant, order: DemoOrder): MakeStatus | undefined {
  const job = jobOf(merchant, order)
  if (job?.done) return 'complete'
  const status = asksToCancel(order) ? order.former! : order.status
  // The courier may leave before the maker reports the order as done: the maker is paid all the same.
  if (job) return [...open, 'delivering', 'done'].includes(status) ? 'making' : undefined
  const isLater = dayjs.unix(order.delivery_time).isAfter(dayjs(), 'day')
  if (open.includes(status) && !(isLater && state(merchant).setting.show_today_order === 1)) return 'wait'
}

/** Whether a maker may take orders of this shop. */
const worksFor = (merchant: Merchant, account: AccountInfo, { shop_id }: DemoOrder) =>
  isSuperAdmin(account) ||
  state(merchant).setting.account_bind_type === 2 ||
  accessShops(merchant, account).some(({ id }) => id === shop_id)

const inHand = (merchant: Merchant, account: AccountInfo) =>
  merchant.orders.filter(
    (order) => statusOf(merchant, order) === 'making' && jobOf(merchant, order)!.maker === account,
  ).length

/** Why a maker can't take an order. */
function obstacle(merchant: Merchant, account: AccountInfo, order: DemoOrder) {
  if (!worksFor(merchant, account, order)) return '该订单不属于员工所负责的门店'
  const { most = 0, dearest = 0, name = '' } = levelOf(merchant, account) ?? {}
  if (dearest && order.balance_price > dearest) return `订单金额超出“${name}”可接金额`
  if (most && inHand(merchant, account) >= most) return `“${name}”最多可同时制作${most}单`
}

/** Who can take an order, or take it over. */
export const candidates = (merchant: Merchant, order: DemoOrder) =>
  makersOf(merchant).filter(
    (account) => jobOf(merchant, order)?.maker !== account && !obstacle(merchant, account, order),
  )

function take(merchant: Merchant, account: AccountInfo, order: DemoOrder) {
  const problem = obstacle(merchant, account, order)
  if (problem) throw refuse(problem)
  state(merchant).jobs.set(order.id, { maker: account, begun: seconds(), photos: [], pay: 0 })
}

/** If the service assigns the orders, each maker on duty gets the next one as soon as he has none. */
function handOut(merchant: Merchant) {
  if (state(merchant).setting.dispatch_type !== 2) return
  for (const account of makersOf(merchant)) {
    if (dutyOf(merchant, account) !== 1 || inHand(merchant, account)) continue
    const next = merchant.orders.findLast(
      (order) =>
        statusOf(merchant, order) === 'wait' && !asksToCancel(order) && !obstacle(merchant, account, order),
    )
    if (next) take(merchant, account, next)
  }
}

interface Question {
  shop_id?: number
  source?: string
  status?: string
}

/** The super admin sees all orders; makers see those that they may take, and their own. */
export function makeOrders(merchant: Merchant, account: AccountInfo, question: Question = {}) {
  handOut(merchant)
  const { shop_id = 0, source = '', status } = question
  return merchant.orders.filter((order) => {
    const stands = statusOf(merchant, order)
    if (!stands || (status && stands !== status)) return false
    if ((shop_id && order.shop_id !== shop_id) || (source && order.channel_tag !== source)) return false
    if (isSuperAdmin(account)) return true
    const maker = jobOf(merchant, order)?.maker
    return maker ? maker === account : worksFor(merchant, account, order)
  })
}

/** The order that a call is about. Refuses if the order isn't in this state any more. */
export function makeOrder(merchant: Merchant, account: AccountInfo, id: unknown, status?: MakeStatus) {
  const order = found(
    makeOrders(merchant, account).find((each) => each.id === String(id)),
    '订单不存在或已被他人接单',
  )
  if (status && statusOf(merchant, order) !== status) throw refuse('订单状态已变更，请刷新后查看')
  return order
}

export const begin = (merchant: Merchant, account: AccountInfo, id: unknown) =>
  take(merchant, account, makeOrder(merchant, account, id, 'wait'))

export const putAside = (merchant: Merchant, account: AccountInfo, id: unknown) =>
  state(merchant).jobs.delete(makeOrder(merchant, account, id, 'making').id)

export function assign(merchant: Merchant, order: DemoOrder, account: AccountInfo) {
  if (statusOf(merchant, order) === 'complete') throw refuse('订单已完成制作')
  if (dutyOf(merchant, account) === 2) throw refuse('该员工已下班')
  if (jobOf(merchant, order)?.maker === account) throw refuse('该员工正在制作此订单')
  take(merchant, account, order)
}

function payOf(merchant: Merchant, order: DemoOrder, account: AccountInfo) {
  const { setting, rules } = state(merchant)
  const { performance_type: mode, performance_rule_type: type } = setting
  if (!mode) return 0
  const { all, levels } = rules[mode]!
  const amount = type === 2 ? (levels[levelOf(merchant, account)?.id ?? 0] ?? 0) : all
  return mode === 1 ? amount : Math.round((order.balance_price * amount) / 100)
}

export function complete(merchant: Merchant, account: AccountInfo, id: unknown, report: unknown[] = []) {
  const order = makeOrder(merchant, account, id, 'making')
  const { setting } = state(merchant)
  const photos = report.filter((photo): photo is string => !!photo && typeof photo === 'string')
  if (photos.length < report.length) throw refuse('成品图地址有误，请重新上传')
  if (setting.upload_done_photo === 1 && !photos.length) throw refuse('请上传成品图')
  Object.assign(jobOf(merchant, order)!, { done: seconds(), photos, pay: payOf(merchant, order, account) })
  const isReturned =
    setting.is_upload_media === 1 && order.channel_tag === 'swiftbuy' && order.media_update_times < 3
  if (isReturned && photos.length && open.includes(order.status)) sendPhotos(merchant, order, photos)
}

export const payFor = (merchant: Merchant, order: DemoOrder) => ({
  order_amount: order.balance_price,
  perf_amount: jobOf(merchant, order)!.pay,
})

export function deduct(merchant: Merchant, order: DemoOrder, amount: number) {
  const job = jobOf(merchant, order)!
  if (job.deducted) throw refuse('该订单已扣款')
  if (!Number.isInteger(amount) || amount <= 0) throw refuse('扣款金额有误')
  if (amount > job.pay) throw refuse('扣款金额不能大于绩效金额')
  job.deducted = amount
}

export function changeDuty(merchant: Merchant, account: AccountInfo, status: number) {
  if (![1, 2, 3].includes(status)) throw refuse('上班状态不存在')
  if (status === 2 && inHand(merchant, account)) throw refuse('当前存在制作中订单，无法下班')
  state(merchant).duty[String(account.id)] = status
}

const materials: [part: string, material: string][] = [
  ['蛋糕', '戚风坯 1 个、淡奶油 500g'],
  ['卷', '卷坯 1 条、红豆 80g'],
  ['包', '面团 300g'],
  ['桂花', '桂花糖浆 20ml、浓缩咖啡 1 份'],
  ['花', '主花 11 枝、配叶 1 把、包装纸 3 张'],
]

function exceptionOf(order: DemoOrder, job?: MakeJob) {
  if (asksToCancel(order)) return '顾客申请取消，请与店长确认后再制作'
  const isChanged = order.log.some(({ time, text }) => text === EDITED && time >= (job?.begun ?? 0))
  return isChanged ? '订单信息已修改，请核对后再制作' : ''
}

const duration = (time: number) => {
  const minutes = Math.max(Math.round(time / 60), 1)
  return minutes < 60 ? `${minutes}分钟` : `${Math.floor(minutes / 60)}小时${minutes % 60}分钟`
}

/** An order as the production service (制作助手) sends it to the client. */
export function showMake(merchant: Merchant, order: DemoOrder): MakerOrder {
  const job = jobOf(merchant, order)
  const isLate = !job?.done && (order.delivery_end || order.delivery_time) < seconds()
  const when = `${dayName(order.delivery_time)} ${clock(order.delivery_time)}`
  return {
    order_id: order.id.startsWith('e') ? order.id : Number(order.id),
    order_sn: serialOf(merchant, order),
    order_source_id: sourceId(order),
    channel_tag: order.channel_tag,
    shop_name: merchant.shops.find(({ id }) => id === order.shop_id)?.title_simple ?? '',
    goods_item: order.goods.map((line) => {
      const material = materials.find(([part]) => line.goods_name.includes(part))?.[1]
      return {
        id: line.id!,
        goods_name: line.goods_name,
        number: line.number,
        thumb: line.thumb,
        goods_extra: material ? JSON.stringify({ material }) : '',
      }
    }),
    delivery_time_desc: isLate
      ? `<b style="color: #e64340">${when} 已超时</b>`
      : `<b>${when}</b> ${order.is_picker > 0 ? '自提' : '送达'}`,
    exception_desc: exceptionOf(order, job),
    card: order.extra[1] || '',
    user_remark: order.user_remark,
    system_remark: order.system_remark,
    status: job ? (job.done ? 20 : 10) : 0,
    status_desc: statusOf(merchant, order),
    order_status: order.status,
    disable_delivery: ['confirm', 'expect'].includes(order.status) ? 0 : 1,
    is_subscribe: order.is_subscribe,
    upload_done_photo: state(merchant).setting.upload_done_photo,
    production_time: job?.begun ?? 0,
    account_real_name: job?.maker.real_name ?? '',
    use_time: job?.done ? duration(job.done - job.begun) : '',
    deduct_status: job?.deducted ? 1 : 0,
    images: job?.photos ?? [],
    media_images: order.media_images,
  }
}

/** What was made in a period. `from` and `to` are the times at which its first and its last day begin. */
export function workOf(merchant: Merchant, from: number, to: number, shop = 0) {
  const isWithin = (time = 0) => time >= from && time < dayjs.unix(to).add(1, 'day').unix()
  const orders = merchant.orders.filter((order) => !shop || order.shop_id === shop)
  const jobs = orders.flatMap((order) => jobOf(merchant, order) ?? [])
  return {
    valid: orders.filter((order) => isWithin(order.ctime) && statusOf(merchant, order)),
    taken: jobs.filter(({ begun }) => isWithin(begun)),
    made: jobs.filter(({ done }) => isWithin(done)),
  }
}

export function sumWork(made: MakeJob[]) {
  const sum = (read: (job: MakeJob) => number) => made.reduce((total, job) => total + read(job), 0)
  const perf_amount = sum(({ pay }) => pay)
  const deduct_amount = sum(({ deducted = 0 }) => deducted)
  return {
    complete_num: made.length,
    avg_make_time: made.length ? Math.round(sum(({ begun, done }) => done! - begun) / made.length) : 0,
    perf_amount,
    deduct_amount,
    real_perf_amount: perf_amount - deduct_amount,
  }
}
