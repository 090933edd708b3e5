/*
 * Follows the demo merchant's money through the service's calls and payment pages and compares the
 * replies with the balances that `balanceOf` works out. `merchant` and `wallets` are the service's
 * live state, renewed before each test, so a test may change them directly and see the effect in
 * the next reply. Balances inside the demo are in fen, while many calls and replies use yuan,
 * hence the many factors of 100. As a balance is derived from recharges, charges and deliveries,
 * most tests take it beforehand and check the difference.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { AppMessage } from '@/types/app'
import type { DeliveryFeeDetail } from '@/types/delivery'
import type { Balance, DeliveryAccounts } from '@/types/my'
import type {
  DeliveryWallet,
  ProductWallet,
  RechargeAccount,
  RechargeInfo,
  Settlement,
  SettlementDetail,
} from '@/types/wallet'
import { listOf } from '@/utils/data'
import * as life from './orders'
import { seedWallets } from './seed/logistics'
import { signIn, startDemo } from './testing'
import { accountOf, balanceOf, setBalance } from './wallets'
import type { Merchant } from './world'

let merchant: Merchant
let wallets: ReturnType<typeof seedWallets>

// The world must exist before its wallets are fetched. `startDemo` also signs in again, so a test
// that changes the user doesn't affect the next.
beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
  wallets = merchant.part(seedWallets)
})

type Fields = Record<string, string | number>
async function post<T = unknown>(path: string, fields: Fields = {}) {
  return (await $api.call<T>(path, fields)).data!
}
async function get<T = unknown>(path: string, fields: Fields = {}) {
  return (await $api.call<T>(path, fields, 'get')).data!
}
/**
 * The product wallet's balance as the app is told it, in yuan; `balanceOf` gives the same wallet
 * in fen.
 */
const balance = async () => Number((await post<ProductWallet>('/service/vip/')).wallet!.balance)

/** Every page of a list. */
async function all<T>(path: string, fields: Fields, rowsOf: (data: never) => T[] = (data) => data) {
  // A page with fewer than ten rows ends the list, so 20 rows take three requests, the last one
  // empty. The limit on `page` stops a service that would repeat full pages forever.
  const rows: T[] = []
  for (let page = 1; page < 99; page++) {
    const found = listOf(rowsOf((await get(path, { ...fields, page })) as never))
    rows.push(...found)
    if (found.length < 10) break
  }
  return rows
}
/**
 * A wide period, because without dates a list covers just the current month and would not add up
 * to the whole balance.
 */
const ever = { count: 10, start_time: '2000-1-1', end_time: '2100-1-1' }
/**
 * Turns yuan into fen. Rounding at the end removes binary fractions: 1.1 * 100 is slightly more
 * than 110. Amounts that are in fen already come out a hundred times too large, which `unit` makes
 * up for below.
 */
const sum = (rows: { amount?: number | string }[]) =>
  Math.round(rows.reduce((total, { amount }) => total + Number(amount) * 100, 0))

/** An order of a shop that waits for a courier. */
function waiting(shopId = 301) {
  const order = merchant.orders.find(
    (each) => each.shop_id === shopId && each.status === 'confirm' && !each.parts && !each.id.startsWith('e'),
  )!
  order.delivery_distance = 2000
  return order
}
const dispatch = ({ id }: life.DemoOrder, logisticTag = 'dada', fields: Fields = {}) =>
  post('/delivery/submit/', { id, logisticTag, ...fields })
/**
 * Worked out anew at each call, so it can be read before and after a step.
 */
const dada = () => balanceOf(merchant, accountOf(merchant, 301, 'dada')!.wallet)

/**
 * Payment pages are opened with plain `fetch`, which `startDemo` has replaced, and not through
 * `$api`. The answer is appended with "&", so the address must already carry a query. `chosen` is
 * an amount in yuan.
 */
const follow = (url: string) => {
  const visit = async (answer = '') => (await fetch(url + answer)).text()
  return {
    show: () => visit(),
    pay: (chosen = '') => visit(`&answer=pay&chosen=${chosen}`),
    cancel: () => visit('&answer=cancel'),
  }
}

describe('every journal adds up', () => {
  // The last column is the unit of the settlement amounts: 100 for fen, 1 for yuan. A settlement
  // of 1250 fen becomes 125000 in `sum` and 1250 after the division; "12.50" yuan becomes 1250 at
  // once.
  test.each([
    ['product', '/service/list/', { type: 'recharge' }, '/service/list/', '/service/detail/', 100],
    ['juhe', '/service/settleRecharge/', {}, '/service/settle/', '/service/settleDetail/', 1],
    [
      'pps',
      '/service/ppsSettle/',
      { type: 'recharge' },
      '/service/ppsSettle/',
      '/service/ppsSettleDetail/',
      1,
    ],
  ] as const)('%s', async (key, recharges, fields, settlements, detail, unit) => {
    // Some wallets reply with the bare rows, others wrap them in `data`.
    const rows = (data: { amount: string }[] | { data: { amount: string }[] }) =>
      Array.isArray(data) ? data : data.data
    const paid = await all(recharges, { ...ever, ...fields }, rows)
    const taken = await all<Settlement & { balance_date?: string }>(settlements, { ...ever, type: 'balance' })
    // Money in less money out must equal the balance, so a charge that the lists left out or
    // showed twice would be noticed here.
    expect(sum(paid) - sum(taken) / unit).toBe(balanceOf(merchant, wallets[key]))
    // One settlement stands for the rest. Its day and type identify it, since charges are added up
    // by those two; the wallets differ in which field holds the day.
    const { type, cdate, balance_date, amount } = taken[1]!
    const day = { type: type!, date: (cdate ?? balance_date)! }
    const lines = await all(detail, day, ({ list }: SettlementDetail) => list!)
    // The sixth column of a detail line is its amount, in yuan for each of the three wallets,
    // while the settlement's own amount still needs `unit`.
    expect(sum(lines.map((line) => ({ amount: line[5] })))).toBe(Math.round((Number(amount) * 100) / unit))
  })

  test('without dates they tell of this month', async () => {
    const now = new Date()
    const month = now.getMonth() + 1
    // Guarantees a row in this month, even on its first day. The amount must be above 0, as
    // `chargesOf` drops the others.
    wallets.juhe.charges.push({ time: now.getTime() / 1000, amount: 100, type: 'other', text: '' })
    const rows = await all<Settlement>('/service/settle/', { type: 'balance', start_time: '', end_time: '' })
    expect(new Set(rows.map((row) => row.month))).toEqual(new Set([month]))
  })
})

describe('accounts that are nearly empty', () => {
  const told = async () => {
    const messages = listOf((await post<AppMessage[]>('/message/index/')) ?? [])
    return messages.find(({ event }) => event === 'recharge')
  }

  test('are named for as long as they are, and only to who wants to know', async () => {
    // The `jdps` accounts are the ones that `fillProviderAccounts` leaves at 320 fen, far below
    // the limit of 2000.
    expect(await told()).toMatchObject({ description: '京东配送余额低于 20 元，请及时充值' })
    await post('/setting/submit/', { type: 'notify_setting', field: 'balance_lack_delivery', val: 0 })
    expect(await told()).toBeUndefined()
    await post('/setting/submit/', { type: 'notify_setting', field: 'balance_lack_delivery', val: 1 })
    expect(await told()).toBeDefined()
    // Exactly 2000 fen is enough: the warning is for less than 20 yuan. Each account with this tag
    // has to be raised, or another shop's would keep the message alive.
    for (const { tag, wallet } of wallets.providers) {
      if (tag === 'jdps') setBalance(merchant, wallet, 2000)
    }
    expect(await told()).toBeUndefined()
  })

  test('are told of again once dismissed only if another one runs low', async () => {
    await post('/message/ignore/', { id: (await told())!.id! })
    expect(await told()).toBeUndefined()
    const { wallet } = accountOf(merchant, 301, 'dada')!
    // 1999 is the highest balance that counts as low. The second round shows that an account which
    // was filled and runs low again is announced again, although its first message was cleared.
    for (const low of [1999, 1500]) {
      setBalance(merchant, wallet, low)
      expect(await told()).toMatchObject({ description: expect.stringContaining('达达秒送') })
      await get('/message/clear/')
      setBalance(merchant, wallet, 2500)
      expect(await told()).toBeUndefined()
    }
  })

  test('aren’t told of again each time that a courier’s fee comes back', async () => {
    const { wallet } = accountOf(merchant, 301, 'dada')!
    // 500 fen above the limit, so a single fee of more than 500 makes the account low.
    setBalance(merchant, wallet, 2500)
    const shown = []
    for (let times = 0; times < 2; times++) {
      const order = waiting()
      await dispatch(order)
      shown.push(!!(await told()))
      await get('/message/clear/')
      // The fee returns because a cancelled delivery counts with its penalty, here 0, and not
      // because of a new recharge. After the second dispatch the dismissed message must stay away.
      life.cancelDeliveries(merchant, order)
    }
    expect(shown).toEqual([true, false])
  })

  test('every phone hears once, without a sound, that one runs low, and once that it is filled', async () => {
    for (const { wallet } of wallets.providers) setBalance(merchant, wallet, 3000)
    await get('/message/clear/')
    const push = vi.spyOn(merchant, 'push')
    // Other kinds of push are left out, as dispatching may send them too.
    const heard = () => push.mock.calls.filter(([{ type }]) => type === 'message')
    // Three fees of over 500 fen each take 3000 below 2000 by the second dispatch at the latest.
    // The account is then low for at least one more step, yet a single push is expected.
    for (let times = 0; times < 3; times++) await dispatch(waiting())
    // The exact comparison matters: any further field in the push, such as one for a sound, would
    // fail here.
    expect(heard()).toEqual([[{ type: 'message' }]])
    expect(await told()).toMatchObject({ description: '达达秒送余额低于 20 元，请及时充值' })

    const fields = { tag: 'dada', shop_id: 301, amount: 100 }
    const { url } = await post<{ url: string }>('/logisticService/getRechargeInfo/', fields)
    await follow(url).pay()
    expect(heard()).toHaveLength(2)
    expect(await told()).toBeUndefined()
    // Asking for the messages must not itself cause a push.
    expect(heard()).toHaveLength(2)
  })
})

test('the tile of a courier company keeps to the merchant’s own account, if a shop has one', async () => {
  // Shop 301 now has a joint account with `dada` beside its own, so the tile has two to choose
  // from.
  await post('/logistic/juhe/', { channel: 'dada', shop_id: 301, agree_juhe_protocol: 1 })
  const { balance: tiles } = await post<DeliveryAccounts>('/merchant/getLogisticAccount/')
  const { id, shop_id } = tiles!.find(({ tag }) => tag === 'dada')!
  const { balance: shown } = await post<Balance>('/logisticService/getBalance/', {
    logistic_id: id!,
    shop_id: shop_id!,
  })
  // A fixed amount that hangs on the seed: `fillProviderAccounts` gives an own account 25 times
  // its `fee`, so a changed fee changes this text.
  expect(shown).toBe('195.00')
})

test('no account starts with less than nothing', () => {
  for (const { wallet } of wallets.providers) expect(balanceOf(merchant, wallet)).toBeGreaterThan(0)
})

describe('dispatch', () => {
  test('takes the fee, a tip and a notice; what is called off comes back but for the penalty', async () => {
    const order = waiting()
    const before = { dada: dada(), product: balanceOf(merchant, wallets.product) }
    await dispatch(order, 'dada', { amount: 1 })
    const { send_fee, id } = order.deliveries[0]!
    expect(send_fee).toBeGreaterThan(500)
    // The account loses the fee noted on the delivery, not the `amount` of 1 that the call named.
    expect(before.dada - dada()).toBe(send_fee)
    // The notice costs 10 fen and is paid from the product wallet, not from the courier account.
    expect(before.product - balanceOf(merchant, wallets.product)).toBe(10)

    // Tips are sent in yuan: 2.5 is 250 fen.
    await post('/delivery/tips/', { delivery_id: id, tips: 2.5 })
    expect(before.dada - dada()).toBe(send_fee + 250)
    await post('/delivery/cancel/', { order_id: order.id })
    // No courier had accepted, so fee and tip both come back in full.
    expect(dada()).toBe(before.dada)

    await dispatch(order)
    life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '' })
    // Nobody was told of a penalty.
    await post('/delivery/cancel/', { order_id: order.id })
    expect(dada()).toBe(before.dada)

    await dispatch(order)
    life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '' })
    // Each dispatch appends a delivery and the cancelled ones stay, so the third attempt has index
    // 2.
    const called = { id: order.deliveries[2]!.id }
    // Asking first is what makes the penalty due. The last entry of the reply names what will come
    // back, in yuan.
    const notice = await post<{ title: string; content: { value: string } }[]>('/delivery/preCancel/', called)
    const paid = dada()
    await post('/delivery/cancel/', called)
    // `paid` is the balance with the fee taken off, so the difference is the refund. Measured from
    // the very start, 200 fen are gone: the penalty.
    expect(dada() - paid).toBe(Math.round(Number(notice.at(-1)!.content.value) * 100))
    expect(before.dada - dada()).toBe(200)
    // Two units in one reply: the penalty is 2 yuan in `service_pkg` and 200 fen in `send_fee`.
    expect(await get('/delivery/getOrderDeliveryFeeDetail/', called)).toMatchObject({
      service_pkg: [{ title: '取消违约金', fee: 2 }],
      send_fee: 200,
    })
    // A delivery that was called off shows its penalty as the fee and no tip, even the first one,
    // which had a tip of 250 fen.
    expect(await get('/delivery/list/', { id: order.id })).toMatchObject([
      { send_fee: 0, tip: 0 },
      { send_fee: 0 },
      { send_fee: 200 },
    ])

    await dispatch(order)
    life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '' })
    life.failDelivery(merchant, order, '车辆故障')
    // The 200 are still the earlier penalty: a delivery that the courier had to give up costs
    // nothing.
    expect(before.dada - dada()).toBe(200)
  })

  // The wishes are in yuan, the expected discount in the last column is in fen.
  test.each<[string, Fields, string[], number]>([
    ['dada', { tip: 3 }, ['小费'], 150],
    ['shunfeng', { insure: 1, direct: 1 }, ['专人直送', '保价'], 0],
    ['shunfeng', {}, [], 0],
  ])('the fee of %s with %j is made up of what was ordered', async (tag, wishes, titles, discount) => {
    const order = waiting()
    const { wallet } = accountOf(merchant, 301, tag)!
    const before = balanceOf(merchant, wallet)
    await dispatch(order, tag, wishes)
    const { id } = order.deliveries[0]!
    const detail = await get<DeliveryFeeDetail>('/delivery/getOrderDeliveryFeeDetail/', { id })
    const { origin_fee = 0, discount_fee = 0, service_pkg = [], send_fee } = detail
    expect(service_pkg.map(({ title }) => title)).toEqual(titles)
    expect(discount_fee).toBe(discount)
    // In this detail `send_fee` is the whole charge with the tip included, whereas `feeOf` keeps
    // the two apart.
    expect(send_fee).toBe(before - balanceOf(merchant, wallet))
    const extras = service_pkg.reduce((total, { fee }) => total + Number(fee) * 100, 0)
    // The parts must add up: `service_pkg` is in yuan and is converted, the other figures are in
    // fen.
    expect(origin_fee - discount_fee + extras).toBe(send_fee)
  })

  test('a provider with which the shop has no account is called once one is open', async () => {
    const order = waiting(304)
    await expect(dispatch(order)).rejects.toMatchObject({ message: '门店未开通该配送，请先开通' })
    const before = balanceOf(merchant, wallets.juhe)
    await post('/logistic/juhe/', { channel: 'dada', shop_id: 304, agree_juhe_protocol: 1 })
    await dispatch(order)
    // An account opened through this call has no money of its own; the fee is taken from the joint
    // `juhe` wallet.
    expect(before - balanceOf(merchant, wallets.juhe)).toBe(order.deliveries[0]!.send_fee)
  })

  test('a courier who is called for an order inside a merged one brings and costs the whole', async () => {
    const whole = merchant.orders.find(({ parts }) => parts)!
    // Moves the merged order to shop 301, whose `dada` account is the one being measured.
    Object.assign(whole, { shop_id: 301, delivery_distance: 2000 })
    const before = dada()
    // A part is dispatched, but the delivery, the status and the charge must all land on the
    // merged order.
    await dispatch(whole.parts!.find(({ id }) => !id.startsWith('e'))!)
    expect(whole).toMatchObject({ status: 'delivery', deliveries: { length: 1 } })
    expect(before - dada()).toBe(whole.deliveries[0]!.send_fee)
  })

  test('nothing goes beyond what the account holds', async () => {
    const order = waiting()
    await dispatch(order)
    // Set after the dispatch, so these 300 fen are what remains with the fee already paid. The tip
    // of 4 yuan is too much, the tip of 1 leaves 200. The weight fee of 4 is again too much, and
    // the fee of 2 brings the account to exactly 0, which is allowed.
    setBalance(merchant, accountOf(merchant, 301, 'dada')!.wallet, 300)
    const { id: delivery_id } = order.deliveries[0]!
    const short = { errno: 8100, message: '账号余额不足' }
    await expect(post('/delivery/tips/', { delivery_id, tips: 4 })).rejects.toMatchObject(short)
    await post('/delivery/tips/', { delivery_id, tips: 1 })
    life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '' })
    const more = (weight: number, amount: number) =>
      post('/delivery/payAddWeightFee/', { delivery_id, weight, amount })
    await expect(more(2, 4)).rejects.toMatchObject(short)
    // A negative weight with a negative amount would otherwise pay money back into the account.
    await expect(more(-2, -4)).rejects.toMatchObject({ message: '请选择重量' })
    await more(1, 2)
    expect(dada()).toBe(0)
    const detail = await get<DeliveryFeeDetail>('/delivery/getOrderDeliveryFeeDetail/', { id: delivery_id })
    expect(detail.service_pkg).toEqual([
      { title: '续重加价', fee: 2 },
      { title: '小费', fee: 1 },
    ])
    // Shows that the one accepted call added its weight; the two refused calls must have left the
    // weight untouched.
    expect(await get('/delivery/list/', { id: order.id })).toMatchObject([{ weight: 2 }])
  })

  test('without money for the notice nothing goes out, after the recharge it does', async () => {
    const order = waiting()
    const before = dada()
    // One fen short of the 10 that a notice costs.
    setBalance(merchant, wallets.product, 9)
    await expect(dispatch(order)).rejects.toMatchObject({ errno: 8101 })
    // The refusal must come before anything is booked: no delivery, no fee and the 9 fen still
    // there.
    expect([order.deliveries, dada(), balanceOf(merchant, wallets.product)]).toEqual([[], before, 9])

    const { url } = await post<{ url: string }>('/service/recharge/', {
      type: 'quelvor',
      amount: 10,
      platform: 'wechat',
    })
    await follow(url).pay()
    await dispatch(order)
    // 9 fen plus 1000 less 10 for the notice are 999 fen.
    expect(await balance()).toBe(9.99)
  })

  test('one of several is paid for: the others were not refused', async () => {
    const order = waiting()
    // Enough for exactly one notice. The first company gets the order and the second is dropped
    // without an error; the repeated call fails because nothing is left at all.
    setBalance(merchant, wallets.product, 10)
    const logistics = JSON.stringify([
      { id: 1, tag: 'dada' },
      { id: 2, tag: 'shunfeng' },
    ])
    await post('/delivery/multiSubmit/', { id: order.id, logistics })
    expect(order.deliveries).toMatchObject([{ logistic_tag: 'dada' }])
    await expect(post('/delivery/multiSubmit/', { id: order.id, logistics })).rejects.toMatchObject({
      errno: 8101,
    })
  })

  test('who has switched the notices off pays none, and no phone switches them on', async () => {
    await post('/plugin/switch/', { tag: 'sms', status: 0 })
    const before = await balance()
    await dispatch(waiting())
    expect(await balance()).toBe(before)
    await expect(post('/plugin/switch/', { tag: 'sms', status: 1 })).rejects.toMatchObject({
      message: '请联系客服，并通过电脑端开通',
    })
  })
})

describe('a payment page', () => {
  const recharge = async (fields: Fields) =>
    follow((await post<{ url: string }>('/service/recharge/', fields)).url)

  test('takes the money once, however often it is confirmed', async () => {
    const before = await balance()
    const page = await recharge({ type: 'quelvor', amount: 50, platform: 'alipay' })
    expect(await page.show()).toContain('¥50.00')
    // All four requests start together. The 5000 must be ignored because the amount was fixed at
    // 50 when the page was made, and leaving after the payment must not undo it.
    const answers = await Promise.all([page.pay('5000'), page.pay(), page.cancel(), page.show()])
    expect(answers.at(-1)).toContain('50.00')
    expect(await balance()).toBe(before + 50)
  })

  test('takes nothing once it was left, also when somebody goes back to it', async () => {
    const before = balanceOf(merchant, wallets.juhe)
    const page = await recharge({ type: 'juhe' })
    // An invalid amount takes nothing and does not close the page, so it can still be left in the
    // next step.
    await page.pay('-5')
    expect(await page.cancel()).toContain('没有扣款')
    expect(await page.pay('100')).toContain('没有扣款')
    expect(balanceOf(merchant, wallets.juhe)).toBe(before)
    // A new page works as usual: leaving one ends just that payment. The 100 yuan chosen arrive as
    // 10,000 fen.
    await (await recharge({ type: 'juhe' })).pay('100')
    expect(balanceOf(merchant, wallets.juhe)).toBe(before + 10_000)
  })

  test.each([
    [{ type: 'quelvor', amount: 0, platform: 'wechat' }, '请输入正确金额'],
    [{ type: 'quelvor', amount: 'abc', platform: 'wechat' }, '请输入正确金额'],
    [{ type: 'quelvor', amount: 1_000_001, platform: 'wechat' }, '充值最大限额100万'],
    [{ type: 'quelvor', amount: 10, platform: '' }, '请选择支付方式'],
    [{ type: 'other' }, '钱包不存在'],
  ])('is refused: %o', async (fields, message) => {
    await expect(recharge(fields)).rejects.toMatchObject({ message })
  })
})

test('a refund gives back no more than there is', async () => {
  const refund = (amount: string | number) => post('/service/refundWallet/', { amount })
  const before = await balance()
  await refund(9.5)
  expect(await balance()).toBeCloseTo(before - 9.5)
  // The last one has a fraction of a fen: 1.234 yuan are 123.4 fen, which `fenOf` turns into 0,
  // just like an empty text.
  for (const wrong of ['', 0, -5, '1.234']) {
    await expect(refund(wrong)).rejects.toMatchObject({ message: '请输入退款金额' })
  }
  // `before` is now 9.5 yuan more than the wallet holds.
  await expect(refund(before)).rejects.toMatchObject({ message: '退款金额不能大于当前余额' })
  await refund(await balance())
  expect(await balance()).toBe(0)
  const settlements = await get<Settlement[]>('/service/list/', { type: 'balance' })
  // Both refunds fall on the same day and have the same type, so they form one settlement over the
  // whole initial balance, in fen.
  const returned = Math.round(before * 100)
  expect(settlements).toContainEqual(expect.objectContaining({ type: 'refund', amount: returned }))
})

describe('the recharge centre', () => {
  const list = (fields: Fields) =>
    post<{ data: RechargeAccount[]; isLast: number }>('/logisticService/getRechargeList/', {
      page: 1,
      ...fields,
    })
  const info = (fields: Fields) => post<RechargeInfo>('/logisticService/getRechargeInfo/', fields)

  test('shows each account once, with the shops that share it', async () => {
    const cards: RechargeAccount[] = []
    for (let page = 1, last = 0; !last; page++) {
      const { data, isLast } = await list({ page })
      cards.push(...data)
      last = isLast
    }
    expect(new Set(cards.map(({ logistic_id }) => logistic_id)).size).toBe(cards.length)
    // Together with the unique ids this means that every shop's account is on one card and none is
    // lost between pages.
    expect(cards.flatMap(({ shops }) => shops)).toHaveLength(wallets.providers.length)
    const { data } = await list({ logistic_tag: 'dada', shop_id: 303 })
    // The card carries the shop that was asked for, though 301 comes first among the four that
    // share the account.
    expect(data).toMatchObject([{ shop_id: 303, shops: [{ shop_id: 301 }, {}, {}, {}] }])
  })

  // The amount is either chosen on the page or fixed in the call, where it may be a text with its
  // unit. The last column is the expected gain in fen, so 12.5 yuan give 1250.
  test.each([
    ['jdps', {}, '200', 20_000],
    ['dada', { amount: 100 }, '', 10_000],
    ['shunfeng', { amount: '300元', key: 'price_300' }, '', 30_000],
    ['shunfeng', { amount: '12.5', key: 'price_other' }, '', 1250],
  ])('fills the very account: %s %o', async (tag, fields, chosen, added) => {
    const { wallet } = accountOf(merchant, 302, tag)!
    const before = balanceOf(merchant, wallet)
    const { url } = await info({ tag, shop_id: 302, ...fields })
    await follow(url!).pay(chosen)
    const { id } = accountOf(merchant, 302, tag)!
    const { balance: told } = await post<{ balance: string }>('/logisticService/getBalance/', {
      shop_id: 302,
      logistic_id: id,
    })
    expect(Math.round(Number(told) * 100)).toBe(before + added)
  })

  test.each([
    ['shunfeng', { amount: 0, key: '' }, '请选择充值金额'],
    ['dada', { amount: '' }, '请输入正确金额'],
    ['vmzb', {}, '请在聚合送钱包充值'],
    ['ddks', {}, '滴滴快送不支持在线充值'],
    ['vmbs', {}, '配送账号不存在'],
  ])('refuses: %s %o', async (tag, fields, message) => {
    await expect(info({ tag, shop_id: 301, ...fields })).rejects.toMatchObject({ message })
  })
})

test('who may neither see the bills nor pay does not', async () => {
  await signIn('dianyuan')
  expect(await get<DeliveryWallet>('/service/juhe/')).toMatchObject({ open_recharge: 0, invoice_show: 0 })
  expect((await post<ProductWallet>('/service/vip/')).button).toEqual({
    show_refund: 0,
    show_balance: 0,
    show_recharge: 0,
  })
  // The rights differ by wallet: this user gets an empty object here, but still a full page of the
  // `pps` settlements.
  expect(await get('/service/settle/', ever)).toEqual({})
  expect(await get('/service/ppsSettle/', ever)).toHaveLength(10)
  for (const [path, fields] of [
    ['/service/recharge/', { type: 'juhe' }],
    ['/service/refundWallet/', { amount: 1 }],
    ['/logisticService/getRechargeInfo/', { tag: 'jdps', shop_id: 302 }],
  ] as const) {
    await expect(post(path, fields)).rejects.toMatchObject({ message: '您没有该操作的权限' })
  }
})

test('cards of reminders follow their settings', async () => {
  const states = async () => {
    const { service_list } = await post<ProductWallet>('/service/vip/')
    // Looks the cards up by `flag`, so the result keeps this order wherever they stand in the
    // list.
    return ['remind', 'vms'].map((wanted) => service_list!.find(({ flag }) => flag === wanted)!.open_status)
  }
  expect(await states()).toEqual([0, 0])
  await post('/setting/submit/', { type: 'setting', field: 'auto_send_remind_sms', val: 1 })
  expect(await states()).toEqual([1, 0])
  await post('/setting/submit/', { type: 'notify_setting', field: 'balance_lack', val: 2 })
  // Each setting moves its own card, and the first stays on when the second changes.
  expect(await states()).toEqual([1, 1])
})
