/*
 * Builds the customer chats and service notices with which a merchant begins. `seedChats` first
 * collects messages as drafts, chat by chat and out of order, from scripted talks, single
 * questions and notices; it then sorts them by time and hands them to `addMessage`. Random choices
 * come from the generator passed in, so adding or moving a draw changes what is picked after it.
 * `fillChats` adds bulk chats to the same kind of record and writes its messages directly, oldest
 * first.
 */
import {
  IM_MSG_TYPE_GOODS,
  IM_MSG_TYPE_IMAGE,
  IM_MSG_TYPE_SYSTEM,
  IM_MSG_TYPE_TEXT,
  IM_MSG_TYPE_VIDEO,
  IM_MSG_TYPE_VOICE,
  IM_SOURCE_OWN,
} from '@/lib/const/im'
import dayjs from 'dayjs'
import type { ImSetting, NoticeContent } from '@/types/im'
import { addChat, addMessage, addNotices, orderCard, type Chat, type Chats } from '../chatRecords'
import { everyOrder, type DemoOrder } from '../orders'
import { createRandom, type Random } from '../random'
import { accessShops } from '../rights'
import { onlineName } from '../shops'
import { seconds } from '../time'
import { chargeOf, sumOf, yuan } from '../wallets'
import type { Merchant } from '../world'
import { goodsOf, goodsPicture } from './goods'
import { customerName } from './people'

/**
 * Times here are Unix seconds, so these spans are in seconds too.
 */
const MINUTE = 60
const HOUR = 3600
const DAY = 24 * HOUR

/** Talks in chats: lines of the customer, and after ">" of the staff. A word in braces isn't sent as text. */
const talks = [
  ['你好，请问蛋糕几点能送到呀[疑问]', '>您好，骑手已经取货，大约 15 分钟送到[骑手]', '好的，谢谢[爱心]'],
  ['在吗', '可以改一下地址吗，我刚搬了办公室', '>可以的，请把新地址发给我', '星光国际 B 座 1206，电话不变'],
  ['这个是什么口味的', '{picture}', '>这款是草莓的，不太甜[好吃]', '那就要这个'],
  ['能开发票吗', '>可以，请在订单里填写抬头，当天开好发到您的邮箱', '收到[OK]'],
  ['{order}', '这单帮我备注一下，不要放坚果', '>已经备注好了，请放心', '谢谢老板[抱拳]'],
  [
    '少送了一份餐具[难过]',
    '>非常抱歉，马上让骑手给您补送',
    '不用了，下次多给一份就行',
    '>好的，给您记下了[比心]',
  ],
  ['请问今天几点关门', '>营业到晚上 21:30', '来得及，下班过去拿'],
  ['{voice}', '>收到，正在为您安排'],
  ['送到的时候有点化了', '{picture}', '您看一下', '>真不好意思，给您重新做一份好吗？', '好，不着急'],
  ['有没有适合老人吃的，不要太甜', '{goods}', '>这两款都是低糖的，您可以看看', '第一个不错[强]'],
  ['骑手一直没动，什么情况[发怒]', '>我马上联系骑手', '>骑手说 5 分钟就到，给您添麻烦了'],
  ['生日蛋糕可以写字吗', '写“爸爸生日快乐”', '>可以的，蜡烛需要几岁的？', '60[蛋糕]', '>好的[庆祝]'],
  ['{video}', '打开就是这样的', '>看到了，给您退款，实在抱歉'],
  ['明天早上 9 点能送吗', '>可以预约，下单时选择送达时间就行'],
  ['味道很好，下次还来[好吃][好吃]', '>谢谢您的喜欢[玫瑰]'],
  [
    '订单里的咖啡请做热的',
    '两杯都要热的，其中一杯多放一份奶，另外一杯不要糖，麻烦分开装，上面写一下哪杯是哪杯，谢谢',
  ],
]
/** A florist's customers don't ask for cake or coffee. */
const talksWith = ({ info }: Merchant) =>
  info.category === 'xianhua'
    ? talks.filter((lines) => !/蛋糕|草莓|化了|坚果|餐具|太甜|好吃|咖啡/.test(lines.join()))
    : talks
/**
 * Single customer lines. They name no product, so they suit every kind of business and don't pass
 * through `talksWith`.
 */
const questions = [
  '你好，在吗',
  '还有多久能到？',
  '请问可以自提吗',
  '能不能快一点，赶时间[抱拳]',
  '下单的时候地址填错了，怎么改',
  '还有现货吗？',
]

/**
 * A message that waits with its chat and time until all messages can be sorted.
 */
type Draft = { chat: Chat; at: number } & Parameters<typeof addMessage>[3]

/** The recording that customers of the demo send. */
const voiceAddress = '/demo/im/voice/hello.amr'

/** The message that a word in braces stands for in `talks`. */
export function contentOf(merchant: Merchant, random: Random, word: string, order?: DemoOrder) {
  // Drawn before the word is looked at, so each word takes the same draw from the generator. A
  // picture needs at least one goods here.
  const goods = random.some(goodsOf(merchant), 2)
  if (word === 'picture') return { msg_type: IM_MSG_TYPE_IMAGE, msg_content: goodsPicture(goods[0]!) }
  if (word === 'voice') return { msg_type: IM_MSG_TYPE_VOICE, msg_content: voiceAddress }
  // Without an order this word falls through to the goods card at the end. That happens in the
  // regular customer's talks, which are played without one.
  if (word === 'order' && order) return orderCard(order)
  if (word === 'video')
    return { msg_type: IM_MSG_TYPE_VIDEO, msg_content: '顾客发来一段视频，请在平台商家端查看' }
  // Prices are in fen: 16800 is shown as ￥168, and 650 as ￥6.5.
  const payload = goods.map((each) => ({
    thumb: goodsPicture(each),
    goods_name: each.name,
    price: `￥${each.price / 100}`,
  }))
  return { msg_type: IM_MSG_TYPE_GOODS, msg_content: JSON.stringify({ payload }) }
}

export const text = (msg_content: string) => ({ msg_type: IM_MSG_TYPE_TEXT, msg_content })

/**
 * `seedChats` also sends `auto_reply_tpl` as the text of its automatic replies, so it has to stay
 * set.
 */
const seedSetting = (account_nickname: string): ImSetting => ({
  new_user_msg_remind: 1,
  no_reply_remind_1: 1,
  no_reply_remind_3: 1,
  first_auto_reply: 1,
  auto_reply: 1,
  auto_reply_tpl: '您好，店铺正在忙碌中，看到消息会第一时间回复您',
  scene_auto_reply: 0,
  scene_auto_reply_tpl: '您好，已收到您的紧急消息，正在加急处理',
  account_nickname,
})

export const defaultReplies = {
  1: '您好，请问有什么可以帮您？',
  2: '您的订单正在制作中，请耐心等待',
  3: '骑手正在配送中，请保持电话畅通',
  4: '非常抱歉给您带来不便，我们马上为您处理',
}

/**
 * Their ids are their positions from 1, and `lastReply` starts at their number so that later ids
 * can follow. `fillChats` also uses them as the lines of the staff.
 */
const ownReplies = [
  '您好，我们的营业时间是 9:00-21:30',
  '定制商品需要提前 3 小时预订，急单请电话联系门店，我们会尽量为您安排当天最早的时间',
  '已经为您备注好了[OK]',
  '感谢您的支持，欢迎下次光临[玫瑰]',
]

/** What couriers cost on the day before a notice. */
function billOf({ orders }: Merchant, at: number) {
  // The calendar day before the notice, not the 24 hours before it.
  const day = dayjs.unix(at).subtract(1, 'day')
  const placed = orders.filter(
    ({ ctime, status }) => status !== 'delete' && dayjs.unix(ctime).isSame(day, 'day'),
  )
  // Counts deliveries of orders placed on that day, so an order with two deliveries adds two
  // charges.
  const charges = everyOrder({ orders: placed }).flatMap(({ deliveries }) => deliveries.map(chargeOf))
  return { 配送单数: `${charges.length} 单`, 配送费用: `￥${yuan(sumOf(charges))}` }
}

/** The service's notices of each kind, the newest first. `at`: when it was sent. */
const notices: Record<string, ((merchant: Merchant, at: number) => NoticeContent)[]> = {
  配送通知: [
    () => ({
      title: '雨天配送提醒',
      desc: '今日有<b>中到大雨</b>，骑手接单会变慢，建议提前 <span style="color:#ff7326">15 分钟</span>呼叫配送。',
    }),
    () => ({
      title: '夜间配送费调整',
      cover: '/demo/static/saas/image/juhe/bg-m.jpg',
      desc: '<p>22:00 至次日 6:00 的订单每单加收 2 元。</p>',
      payload: { 适用范围: '全部门店', 生效时间: '即日起' },
      extra: [{ text: '查看配送设置', event: { type: 'JUMP', app_url: '/setting/delivery' } }],
    }),
  ],
  账单通知: [
    (merchant, at) => ({
      title: '昨日配送账单',
      payload: billOf(merchant, at),
      extra: [{ text: '查看统计', event: { type: 'JUMP', app_url: '/report' } }],
    }),
  ],
  系统通知: [
    () => ({
      title: '新功能：多平台消息合并回复',
      desc: '各平台的顾客消息现在可以在<b>消息中心</b>统一回复，不再错过任何一位顾客。',
      extra: [
        {
          text: '了解更多',
          event: { type: 'JUMP', app_url: '/demo/site/help/page/?id=35' },
        },
      ],
    }),
    (merchant) => ({
      title: '店铺授权即将到期',
      payload: { 店铺: onlineName(merchant, merchant.channels[0]!), 剩余: '30 天' },
    }),
  ],
}

/** Chats of the last weeks. The newest wait for a reply, older ones were answered, some automatically. */
export function seedChats(merchant: Merchant, random: Random): Chats {
  // Gives each merchant its own range of ids. Merchant 1001 starts at 10,010,000 for chats and
  // 1,001,000,000 for messages, which leaves 10,000 and 1,000,000 numbers before those of merchant
  // 1002.
  const number = Number(merchant.info.id)
  const isNewcomer = !merchant.shops.length
  const chats: Chats = {
    list: [],
    lastChat: number * 10_000,
    lastMessage: number * 1_000_000,
    lastReply: ownReplies.length,
    setting: seedSetting(isNewcomer ? '客服' : '客服小青'),
    replies: isNewcomer ? [] : ownReplies.map((content, index) => ({ id: index + 1, content })),
    areSilent: false,
  }
  // Online shops with `shop_id` 0 belong to no shop, so no staff could answer there. Returning
  // early also guarantees the notices below a first online shop to name.
  const serving = merchant.channels.filter(({ shop_id }) => shop_id)
  if (!serving.length) return chats

  const now = seconds()
  const usual = talksWith(merchant)
  const drafts: Draft[] = []
  // Must stay above 3, because the regular customer is taken from index 3.
  const count = merchant.shops.length > 3 ? 42 : 8
  const orders = merchant.orders.filter(({ is_hand, status }) => !is_hand && status !== 'delete')
  const staffOf = ({ about }: Chat) =>
    merchant.accounts.filter((account) =>
      accessShops(merchant, account).some(({ id }) => id === about.shop_id),
    )

  /** Adds the messages of a talk whose last line was written at `end`. */
  function play(chat: Chat, lines: string[], end: number, own: Partial<Draft> = {}, order?: DemoOrder) {
    // Runs from the last line back to the first. With gaps of 60 and 100 seconds, three lines are
    // written at `end`, `end` - 60 and `end` - 160.
    let at = end
    for (const line of lines.toReversed()) {
      const isStaff = line.startsWith('>')
      const word = line.match(/^\{(\w+)\}$/)?.[1]
      const content = word ? contentOf(merchant, random, word, order) : text(line.replace('>', ''))
      // This is `false` for a customer's line, and spreading that adds nothing. `own` is spread
      // last, so it can override `read_status`.
      const account = isStaff && {
        msg_source: IM_SOURCE_OWN,
        account_id: Number(random.pick(staffOf(chat)).id),
      }
      drafts.push({ chat, at, ...content, read_status: 1, ...account, ...own })
      at -= random.int(15, 150)
    }
  }

  for (let index = 0; index < count; index++) {
    const isSecond = ({ id }: DemoOrder) => id.startsWith('e')
    // Chat 1 gets an order whose id starts with "e". Of the others, every third has none, while
    // chat 2 takes order 6 and chat 4 order 12. Past the end of the list there is no order, and
    // the customer gets a random name.
    const order = index === 1 ? orders.find(isSecond) : index % 3 ? orders[index * 3] : undefined
    const shop = serving.find(({ id }) => id === order?.channel_id) ?? random.pick(serving)
    const name =
      index === 7 ? '武林广场地铁站负一层咖啡店的常客小满妈妈' : (order?.real_name ?? customerName(random))
    const avatar = index % 4 === 1 ? `/demo/static/logo/${name.slice(0, 1)}` : undefined
    // Ages grow by a quarter from chat to chat: 2 minutes for chat 0, about 19 minutes for chat 10
    // and about 13 days for chat 41.
    const end = now - Math.round(1.25 ** index * 2 * MINUTE)
    const chat = addChat(
      chats,
      { name, shop, order, avatar, isUrgent: index % 9 === 2, interest: random.pick([0, 1, 2, 2, 2]) },
      end - DAY,
    )
    const talk = usual[index % usual.length]!
    // Chats 8, 17, 26 and 35 get the automatic reply 40 seconds after the question. Of the rest, 0
    // to 5 end with an unread question, 6, 7 and 9 with a read one, and from 10 on a whole talk is
    // played. This test must come first, or chat 8 would count among the read ones.
    if (index % 9 === 8) {
      play(chat, [random.pick(questions)], end - 40)
      const machine = { msg_source: IM_SOURCE_OWN, is_auto_reply: 1 }
      drafts.push({ chat, at: end, ...text(chats.setting.auto_reply_tpl!), ...machine })
    } else if (index < 6) play(chat, [random.pick(questions)], end, { read_status: 0 }, order)
    else if (index < 10) play(chat, [random.pick(questions)], end, {}, order)
    else play(chat, talk, end, {}, order)
    // Every second chat also has an older conversation.
    if (index % 2) play(chat, usual[(index + 5) % usual.length]!, end - random.int(1, 25) * DAY, {}, order)
  }

  // A regular customer, who writes every day.
  const regular = chats.list[3]!
  // The talks end 0.4 days apart, starting half a day ago, so 100 of them reach back about 40 days
  // and 5 of them about 2 days.
  for (let talk = 0; talk < (count > 8 ? 100 : 5); talk++) {
    play(regular, random.pick(usual.slice(3)), now - DAY / 2 - talk * 0.4 * DAY)
  }

  // The age keeps growing across the kinds of notice. The first two are 3 and 22.2 hours old and
  // so unread; the third, at 41.4 hours, and those after it are read.
  let age = 3 * HOUR
  for (const [name, list] of Object.entries(notices)) {
    const chat = addNotices(chats, name, now - 90 * DAY)
    for (const notice of list) {
      drafts.push({
        chat,
        at: now - age,
        ...noticeOf(notice(merchant, now - age), now - age),
        read_status: age < DAY ? 0 : 1,
      })
      age += 0.8 * DAY
    }
  }

  // Needed because `play` pushes its lines backwards and the chats overlap in time.
  for (const { chat, at, ...own } of drafts.sort((a, b) => a.at - b.at)) {
    addMessage(merchant, chats, chat, own, at)
  }
  // The index is capped for short lists: 12 with 42 chats, 7 with 8.
  chats.list[Math.min(12, count - 1)]!.is_top = 1
  return chats
}

/** A notice as the service sends it in a chat. */
export const noticeOf = (notice: NoticeContent, at = seconds()) => ({
  msg_type: IM_MSG_TYPE_SYSTEM,
  msg_content: JSON.stringify({ ...notice, time: new Date(at * 1000).toLocaleDateString('zh-CN') }),
})

/** Adds chats until there are `count`, the last with `length` messages. Returns the id of its customer. */
export function fillChats(merchant: Merchant, count = 1000, length = 10_000) {
  const chats = merchant.part(seedChats)
  const random = createRandom('fill')
  const now = seconds()
  const begin = (since: number) =>
    addChat(chats, { name: customerName(random), shop: random.pick(merchant.channels) }, since)

  // Odd values of `left` are the customer's, so each talk ends with the customer. Three lines are
  // written 6, 4 and 2 minutes before `end`.
  function talk(chat: Chat, lines: number, end: number) {
    for (let left = lines; left > 0; left--) {
      const isStaff = left % 2 === 0
      const own = isStaff ? { msg_source: IM_SOURCE_OWN } : {}
      const line = isStaff ? random.pick(ownReplies) : random.pick(questions)
      addMessage(merchant, chats, chat, { ...text(line), read_status: 1, ...own }, end - left * 2 * MINUTE)
    }
  }
  // Stops one short to leave room for the long chat, which is added even if there are enough chats
  // already.
  while (chats.list.length < count - 1) {
    const end = now - random.int(HOUR, 30 * DAY)
    talk(begin(end - HOUR), 3, end)
  }
  // Begins exactly at its first message: 10,000 messages, 2 minutes apart, take almost 14 days.
  const long = begin(now - length * 2 * MINUTE)
  talk(long, length, now)
  return long.about.user_id
}
