import type { PrinterStatus } from '@/types/printer'
import type { PushPayload } from '@/types/push'
import { html } from 'hono/html'
import { renderSVG } from 'uqr'
import { isByCustomer, isSystem } from '../chatRecords'
import { chatsOf, customerReads, customerWrites, sendNotice } from '../chats'
import { seedTerms } from '../deliveryPrices'
import type { Fault } from '../faults'
import * as life from '../orders'
import { page } from '../page'
import { boxLabels, boxStates, labelText, readTicket, setBoxes } from '../scanBoxes'
import { createRandom } from '../random'
import { printingOf } from '../printers'
import { found, Refusal, refuse } from '../reply'
import { reviewOrder } from '../reviews'
import { fillChats, seedChats } from '../seed/chats'
import { seedWallets } from '../seed/logistics'
import { clients, seedRegistrations } from '../seed/logisticRegister'
import { pendingMessages } from '../seed/messages'
import { newOrder } from '../seed/orders'
import { area, type Fields, readForm } from '../service'
import { smsCode } from '../session'
import { seedPace } from '../time'
import { setBalance } from '../wallets'
import type { Merchant } from '../world'

/** What a customer or courier can do with an order, by the name that the switch `step` below takes. */
const steps: Record<string, (merchant: Merchant, order: life.DemoOrder) => void> = {
  accept: (merchant, order) => life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '13700001234' }),
  photos: life.approvePhotos,
  pickup: life.pickUpOrder,
  finish: life.finishOrder,
  // All couriers who were called give up: while others may still come, staff have nothing to do.
  fail(merchant, order) {
    do life.failDelivery(merchant, order, '骑手取消：车辆故障')
    while (order.status !== 'expect')
  },
  remind: life.remindOrder,
  cancel: (merchant, order) => life.requestCancel(merchant, order, { reason: '临时有事，不需要了' }),
  refund: (merchant, order) => life.requestCancel(merchant, order, { reason: '商品与描述不符', type: 1 }),
  review: (merchant, order) =>
    reviewOrder(merchant, order, { score: 2, content: '漏发了一件商品，打电话一直占线' }),
}

/** Numbers for trying to bind shops, courier companies and printers: the page with the switches lists them. */
const shopNumbers = [
  ['维墨捷选、维墨品牌、饿了么零售的门店ID', '9101、9102、9103'],
  ['抖音、抖店账户ID', '70001（两家同名门店，700104 已被青禾花坊绑定）、70002（12 家门店）'],
  ['京东秒送商家编号 364747 的门店编号', '12852991 直接绑定，12852992 已停业，12852990 已被青禾花坊绑定'],
  ['京东秒送商家编号 364748 的门店编号', '9101，需在平台页面授权'],
]
const providerNumbers = [
  ['蜂鸟配送、UU跑腿和邻趣的验证码', `${smsCode}，先点击“获取验证码”`],
  ['已有配送账号、不能再注册的手机号', clients.join('、')],
]
const printerNumbers = [['打印机编号', '93110011 已被其他商户绑定，其他任意编号都可以添加']]

/** QR codes of the scan boxes that can still be added: merchant "demo" has the first two already. */
const labelCodes = () =>
  Object.keys(boxLabels)
    .slice(2)
    .map(
      (code) =>
        `<img width="180" style="margin-right: 60px" alt="${code}" src="data:image/svg+xml,${encodeURIComponent(renderSVG(labelText(code)))}" />`,
    )
    .join(' ')

/** Switches for tests and demonstrations, and a page with buttons for them. */
export default area(({ app }, world) => {
  const random = createRandom('control')
  let arrivals: ReturnType<typeof setInterval> | undefined

  const merchantOf = ({ merchant_id }: Fields) =>
    found(
      world.merchants.find(({ info }) => !merchant_id || info.id === merchant_id),
      '商户不存在',
    )

  function arrive(fields: Fields) {
    const merchant = merchantOf(fields)
    const order = newOrder(merchant, random, fields.channel_tag ? { channel_tag: fields.channel_tag } : {})
    life.receiveOrder(merchant, order)
    return order.id
  }

  /** A new order arrives if the merchant has an online shop: on the platform `channel_tag`, if one is named. */
  function arriveIfBound(fields: Fields) {
    const { channels } = merchantOf(fields)
    if (channels.some(({ tag }) => !fields.channel_tag || tag === fields.channel_tag)) arrive(fields)
  }

  /** The chat with the latest message of a customer. */
  const lastChat = (merchant: Merchant) => {
    const chats = chatsOf(merchant).filter((chat) => !isSystem(chat) && chat.messages.length)
    const lastId = ({ messages }: (typeof chats)[number]) => messages.findLast(isByCustomer)?.id ?? 0
    return found(chats.toSorted((a, b) => lastId(b) - lastId(a))[0], '还没有顾客消息')
  }

  /** The switches, grouped as on their page. Most act on the merchant `merchant_id`, by default the first. */
  const controls: Record<string, (fields: Fields) => unknown> = {
    // Orders

    /** `count` new orders arrive, by default one, from the sales platform `channel_tag`. */
    order: (fields) => Array.from({ length: Number(fields.count) || 1 }, () => arrive(fields)),

    /** A new order arrives every `every` seconds; 0 stops that. */
    arrivals(fields) {
      clearInterval(arrivals)
      if (Number(fields.every) > 0) arrivals = setInterval(arriveIfBound, Number(fields.every) * 1000, fields)
    },

    /** Lets a customer or courier take a `step` with the order `id`, by default the latest that allows it. */
    step({ id, step, ...fields }) {
      const merchant = merchantOf(fields)
      const take = found(steps[step ?? ''], `可选步骤：${Object.keys(steps).join('、')}`)
      if (id) {
        const order = life.everyOrder(merchant).find((each) => each.id === id)
        return take(merchant, life.wholeOf(merchant, found(order, '订单不存在')))
      }
      let refusal: Refusal | undefined
      for (const order of merchant.orders) {
        try {
          return take(merchant, order)
        } catch (error) {
          if (!(error instanceof Refusal)) throw error
          refusal ??= error
        }
      }
      throw refusal ?? refuse('还没有订单')
    },

    // Couriers

    /** `minute`: how many milliseconds stand for a minute, so that couriers come sooner or later. */
    couriers({ minute, ...fields }) {
      merchantOf(fields).part(seedPace).minute = Number(minute)
    },

    /** Couriers accept an order only if its tip is at least `tip` yuan. */
    tips({ tip, ...fields }) {
      for (const terms of Object.values(merchantOf(fields).part(seedTerms)))
        terms.comesFor = Number(tip) * 100
    },

    /** Empties the wallets and the merchant's accounts with courier companies. */
    broke(fields) {
      const merchant = merchantOf(fields)
      const { product, juhe, pps, providers } = merchant.part(seedWallets)
      const wallets = [product, juhe, pps, ...providers.map(({ wallet }) => wallet)]
      for (const wallet of wallets) setBalance(merchant, wallet, 0)
      pendingMessages(merchant)
    },

    /** The check of a new account with a courier company takes `seconds`. With a `refusal`, a reason, it fails. */
    audits({ seconds = '4', refusal = '', ...fields }) {
      Object.assign(merchantOf(fields).part(seedRegistrations), { seconds: Number(seconds), refusal })
    },

    // Online shops

    /** The push about a newly bound shop comes `delay` milliseconds later and `times` times, or never (0). */
    bindPush({ delay = '0', times = '1' }) {
      world.bindPush = { delay: Number(delay), times: Number(times) }
    },

    // Printers

    /** Sets a printer's `status`: "online", "offline", "paper" (out of paper). Without an `id` sets all. */
    printer({ id, status, ...fields }) {
      const { tickets, labels, boxes } = printingOf(merchantOf(fields))
      const devices = [...tickets, ...labels, ...boxes].filter((device) => !id || String(device.id) === id)
      for (const device of devices) device.printer_status = status as PrinterStatus
    },

    /** All print jobs so far: what was printed, where and how often. */
    prints: (fields) => printingOf(merchantOf(fields)).jobs,

    // Scan boxes

    /** The `state` of all scan boxes: "online", "offline" (no network) or "silent" (as if without power). */
    scanBoxes({ state, ...fields }) {
      const known = found(
        boxStates.find((each) => each === state),
        `可选状态：${boxStates.join('、')}`,
      )
      setBoxes(merchantOf(fields), known)
    },

    /** A scan box reads the ticket of the newest order for which no courier has been called. */
    scanTicket(fields) {
      const merchant = merchantOf(fields)
      const order = merchant.orders.find(({ status }) => status === 'confirm')
      readTicket(merchant, found(order, '没有待配送的订单'))
    },

    // Chats

    /** A customer sends a message (`type`, `content`): `user_id`, by default the one who wrote last. */
    write({ user_id, type, content, ...fields }) {
      const merchant = merchantOf(fields)
      return customerWrites(merchant, {
        userId: Number(user_id) || lastChat(merchant).about.user_id,
        type: Number(type) || undefined,
        content,
      }).id
    },

    /** A new customer writes: `channel_tag`, `content`. */
    ask: ({ channel_tag, content, ...fields }) =>
      customerWrites(merchantOf(fields), { channel_tag, content }).user_id,

    /** All customers read what the staff have written. */
    read(fields) {
      const merchant = merchantOf(fields)
      for (const { about } of chatsOf(merchant)) customerReads(merchant, about.user_id)
    },

    /** The service writes to all staff: `title`, `desc`. */
    notice: ({ title, desc, ...fields }) =>
      sendNotice(merchantOf(fields), { ...(title && { title }), ...(desc && { desc }) }).id,

    /** With `silent` 1 customers neither read nor answer what the staff write. */
    customers({ silent, ...fields }) {
      merchantOf(fields).part(seedChats).areSilent = Number(silent) > 0
    },

    /** Adds chats up to `count`, one with `length` messages, as in a busy chain. Replies with that customer's id. */
    fillChats: ({ count, length, ...fields }) =>
      fillChats(merchantOf(fields), Number(count) || undefined, Number(length) || undefined),

    // The service, for all merchants

    /** Sends a push unchanged: `payload` as JSON text, or its fields. */
    push({ payload, ...fields }) {
      world.push((payload ? JSON.parse(payload) : fields) as PushPayload)
    },

    /** Puts parts into the reply of "/app/index/", as JSON texts: `pop`, `notify_dialog`, `version` ... */
    index(fields) {
      for (const [part, text] of Object.entries(fields)) world.appIndex[part] = JSON.parse(text)
    },

    /** Lets calls fail or wait: see `Fault`. */
    fault({ path = '/demo/', message, ...fields }) {
      const numbers = Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, Number(value)]))
      world.faults.unshift({ ...numbers, path, message } as Fault)
    },

    /** Ends all logins at the production service (制作助手): staff must sign in there again. */
    makeExpired: () => world.makeSessions.clear(),

    /** Ends all faults and the orders of `arrivals`, and undoes `index` and `bindPush`. */
    heal() {
      world.faults.length = 0
      world.appIndex = {}
      world.bindPush = { delay: 0, times: 1 }
      clearInterval(arrivals)
    },
  }

  app.post('/demo/control/:name', async (context) => {
    try {
      const { fields } = await readForm(context)
      const control = found(
        controls[context.req.param('name')],
        `可选开关：${Object.keys(controls).join('、')}`,
      )
      return context.json({ errno: 1, data: control(fields) })
    } catch (error) {
      if (error instanceof Refusal) return context.json({ errno: error.errno, message: error.message }, 400)
      throw error
    }
  })

  app.get('/demo/control/', ({ req }) => {
    const shown = req.query('merchant_id')
    const merchant = world.merchants.find(({ info }) => info.id === shown) ?? world.merchants[0]!
    const others = world.merchants
      .filter((each) => each !== merchant)
      .map(({ name, info }) => html`<a class="plain" href="?merchant_id=${info.id}">${name}</a>`)
    const button = (text: string, name: string, fields: Fields = {}) =>
      html`<button data-name="${name}" data-fields="${new URLSearchParams(fields).toString()}">
        ${text}
      </button>`
    /** A button whose switch acts on the merchant that the page shows. */
    const own = (text: string, control: string, fields: Fields = {}) =>
      button(text, control, { ...fields, merchant_id: String(merchant.info.id) })
    const notes = (rows: string[][]) =>
      html`<ul>
        ${rows.map(([name, text]) => html`<li>${name}：${text}</li>`)}
      </ul>`
    return page(
      '演示开关',
      `<p>${html`当前商户：${merchant.name}`}</p>
      ${others.join('')}
      <p>登录和注册的短信验证码：${smsCode}</p>
      <h2>订单</h2>
      ${own('来一个新订单', 'order')}
      ${own('来一个饿了么订单', 'order', { channel_tag: 'eleme' })}
      ${own('每 20 秒来一单', 'arrivals', { every: '20' })}
      ${own('不再来单', 'arrivals', { every: '0' })}
      <p>以下按钮用于最新一个适用的订单：</p>
      ${own('顾客催单', 'step', { step: 'remind' })}
      ${own('顾客申请退款', 'step', { step: 'refund' })}
      ${own('配送异常', 'step', { step: 'fail' })}
      ${own('顾客评价', 'step', { step: 'review' })}
      <h2>配送</h2>
      ${own('骑手快 60 倍', 'couriers', { minute: '1000' })}
      ${own('没有 2 元小费就无人接单', 'tips', { tip: '2' })}
      ${own('没有小费也接单', 'tips', { tip: '0' })}
      ${own('钱包和配送账号都没钱', 'broke')}
      <h2>绑定配送</h2>
      ${notes(providerNumbers)}
      ${own('新账号审核要很久', 'audits', { seconds: '60' })}
      ${own('新账号审核不通过', 'audits', { refusal: '营业执照照片不清晰，请重新上传' })}
      ${own('新账号审核很快通过', 'audits')}
      <h2>绑定线上店铺</h2>
      <p>每个商户都可以用这些编号：</p>
      ${notes(shopNumbers)}
      ${button('绑定结果晚到 10 秒', 'bindPush', { delay: '10000' })}
      ${button('绑定结果来两次', 'bindPush', { times: '2' })}
      ${button('绑定结果不来', 'bindPush', { times: '0' })}
      <h2>打印机</h2>
      ${notes(printerNumbers)}
      ${own('全部离线', 'printer', { status: 'offline' })}
      ${own('全部缺纸', 'printer', { status: 'paper' })}
      ${own('全部正常', 'printer', { status: 'online' })}
      <h2>扫码盒子</h2>
      <p>可添加的盒子标签，用客户端的摄像头扫描；第一个已被其他商户绑定：</p>
      ${labelCodes()}
      <br />
      ${own('扫最新待配送订单的小票', 'scanTicket')}
      ${own('全部在线', 'scanBoxes', { state: 'online' })}
      ${own('全部断网', 'scanBoxes', { state: 'offline' })}
      ${own('全部没有响应', 'scanBoxes', { state: 'silent' })}
      <h2>顾客消息</h2>
      ${own('顾客发来文字', 'write')}
      ${own('顾客发来图片', 'write', { type: '2' })}
      ${own('顾客发来语音', 'write', { type: '6' })}
      ${own('新顾客咨询', 'ask')}
      ${own('顾客已读', 'read')}
      ${own('系统通知', 'notice')}
      ${own('顾客不再回复', 'customers', { silent: '1' })}
      ${own('顾客照常回复', 'customers', { silent: '0' })}
      ${own('1000 个会话，其中一个有 10000 条消息', 'fillChats')}
      <h2>推送</h2>
      ${button('公告', 'push', { type: 'dialog' })}
      ${button('功能推荐', 'push', { type: 'base_notify', event: 'SUGGESTION', msg_id: '1', expire_time: '9999999999' })}
      <h2>服务</h2>
      ${button('全部变慢 2 秒', 'fault', { delay: '2000' })}
      ${button('饿了么后台故障', 'fault', { path: '/demo/eleme/', status: '500' })}
      ${button('断网', 'fault', { lost: '1' })}
      ${button('登录失效一次', 'fault', { errno: '9999', times: '1' })}
      ${button('制作助手登录失效', 'makeExpired')}
      ${button('恢复正常', 'heal')}
      <script>
        onclick = async ({ target }) => {
          const { name, fields } = target.dataset
          if (!name) return
          const reply = await fetch(name, { method: 'POST', body: new URLSearchParams(fields) })
          if (!reply.ok) return alert((await reply.json()).message)
          target.animate({ opacity: [0.2, 1] }, 800)
        }
      </script>`,
    )
  })
})
