/*
 * These flows check that money is neither lost, doubled nor shown wrongly in the wallets. Each one
 * prepares balances, charges or orders in the demo world, acts on the page as a user does, and
 * then compares the page with the world. The world counts in cents while the page shows yuan, so
 * amounts are converted before they are compared. Several flows change the world in the middle of
 * a request or behind the page's back, to see whether lists and balances keep up.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { seedWallets } from '../demo/seed/logistics'
import { newOrder } from '../demo/seed/orders'
import { seconds, stamp } from '../demo/time'
import { balanceOf, setBalance, yuan } from '../demo/wallets'
import { pause, tapButton, tapText } from './finger'
import { flow, listens, loseAnswer, type Service, superAdmin } from './harness'

/** Leaves the merchant one order, which waits for a courier. */
function onlyOrder({ world }: Service) {
  const merchant = world.merchants[0]!
  // The list is emptied in place, so whoever holds the same array sees it empty too.
  merchant.orders.length = 0
  const own = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('wallet'), own)
  // The shop and the distance are fixed before the order is received and confirmed, so both steps
  // work with these values.
  Object.assign(order, { shop_id: 302, delivery_distance: 2400 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  return order
}

/** Pays on the page that a recharge opens, and closes the page. */
async function pay(page: Page) {
  const cashier = page.frameLocator('iframe')
  await cashier.getByRole('button', { name: '确认支付' }).tap()
  await cashier.getByText('支付成功').first().waitFor()
  // The dialog must be gone before "关闭" is tapped, as it would otherwise still lie over the page.
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await tapButton(page, '关闭')
}

/**
 * This reads what is there at once and does not wait for elements, so a caller first waits for the
 * list. The texts must be plain numbers: "+12.00" gives 12, but a text with "¥" gives NaN.
 */
const numbers = async (page: Page, css: string) => (await page.locator(css).allTextContents()).map(Number)
/**
 * Takes yuan and returns whole cents. The rounding removes the errors of binary fractions: 4.35 *
 * 100 is 434.99999999999994, which becomes 435.
 */
const sum = (list: number[]) => Math.round(list.reduce((total, each) => total + each * 100, 0))

flow('a dispatch refused for want of money goes out after the recharge', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const order = onlyOrder(service)
  const { product } = merchant.part(seedWallets)
  const page = await open({ as: superAdmin, path: '/wallet' })
  // The balance is read before the refund, since the whole of it is what gets typed in.
  const all = yuan(balanceOf(merchant, product))

  // The whole balance is paid out once, however often the button is tapped.
  await tapButton(page, '申请退款')
  await page.getByRole('textbox').fill(all)
  const confirm = page.getByRole('button', { name: '确认', exact: true })
  await confirm.tap()
  // `force` skips the checks that would hold back a tap on a covered or disabled button. The
  // button may also be gone by now, so a failure of this second tap is ignored.
  await confirm.tap({ force: true }).catch(() => {})
  await page.getByText('退款成功').waitFor()
  // The pattern covers the whole text, because "0.00" alone would also be found in "100.00".
  await page.locator('b', { hasText: /^0\.00$/ }).waitFor()
  expect(product.charges.filter(({ type }) => type === 'refund')).toHaveLength(1)

  await page.goto(`${service.url}/#/?status=confirm`)
  await tapButton(page, '配送下单')
  await tapButton(page, '立即配送')
  await page.getByText('余额不足', { exact: true }).waitFor()
  // The refused attempt has left no delivery, so the one counted at the end comes from the second
  // attempt.
  expect(order.deliveries).toEqual([])
  await tapButton(page, '去充值')
  // A button of the same name follows on the page below, so the alert has to be gone before the
  // next tap.
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  await tapButton(page, '去充值')
  await tapButton(page, '确认')
  await pay(page)
  // The balance was zero after the refund, so it now equals the recharge.
  await page.getByText('100.00').waitFor()

  await pause(page)
  await tapButton(page, '返回')
  await tapButton(page, '立即配送')
  await page.getByText('配送下单成功').waitFor()
  expect(order.deliveries).toHaveLength(1)
})

flow('who types 12.5 as a recharge pays 12', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const { product } = merchant.part(seedWallets)
  // Starting from zero, the balance at the end is exactly what was paid.
  setBalance(merchant, product, 0)
  const page = await open({ as: superAdmin, path: '/wallet' })
  await tapButton(page, '去充值')
  await page.getByPlaceholder('其它金额').tap()
  // The keys are typed one by one, so the field handles the point as it does for a user.
  await page.keyboard.type('12.5')
  await tapButton(page, '确认')
  await pay(page)
  // The pattern covers the whole text, so neither 12.50 nor 112.00 would pass.
  await page.locator('.balance b', { hasText: /^12\.00$/ }).waitFor()
})

flow('a refund whose answer is lost is made once, and no old balance stays', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const { product } = merchant.part(seedWallets)
  // That is 300.00 yuan, of which 200.00 remain after the refund of 100.
  setBalance(merchant, product, 30_000)
  const page = await open({ as: superAdmin, path: '/wallet' })
  const holds = (amount: string) => page.locator('.balance b', { hasText: amount }).waitFor()
  await loseAnswer(page, '/refundWallet/')
  await tapButton(page, '申请退款')
  await page.getByRole('textbox').fill('100')
  await tapButton(page, '确认')
  await page.getByText('操作可能已生效').waitFor()
  await tapButton(page, '我知道了')
  await holds('200.00')
  // The form closes although no answer came, so the same refund is not sent again from it.
  await page.getByRole('textbox').waitFor({ state: 'detached' })
  expect(product.charges.filter(({ type }) => type === 'refund')).toHaveLength(1)

  // Somebody else has spent money while the phone was not in use.
  setBalance(merchant, product, 300)
  // The event stands for the return to the app, upon which the page must fetch the balance anew:
  // 300 cents, shown as 3.00.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await holds('3.00')
})

flow('the journal of a wallet adds up to its balance, and a day to its charges', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/wallet/juhe' })
  await tapButton(page, '去充值')
  await pay(page)
  await tapText(page, '充值记录')
  await tapText(page, '三个月')
  const total = Number(await page.locator('.total b').textContent())
  // `sum` gives cents, so the total in yuan is multiplied by 100.
  expect(sum(await numbers(page, '.amount'))).toBe(total * 100)

  await tapText(page, '财务结算')
  await page.locator('.date').first().waitFor()
  const rows = page.locator('.scroll-row')
  // Each round notes the number of rows, scrolls to the last one and waits 300 ms for more. The
  // loop ends when a round has added nothing: with counts of 20, 40 and 45, it stops when 45 is
  // found again.
  for (let shown = 0; shown < (await rows.count()); await page.waitForTimeout(300)) {
    shown = await rows.count()
    await rows.last().scrollIntoViewIfNeeded()
  }
  const days = await numbers(page, '.amount')
  const balance = await page.locator('.balance b').textContent()
  // The amounts of the days carry their sign, so they are added to the recharges and not
  // subtracted.
  expect(balance).toBe(`¥${yuan(total * 100 + sum(days))}`)

  await rows.last().tap()
  await page.locator('.head').waitFor()
  // Both pages use the class `.amount`. Once the dates are gone, the amounts read next belong to
  // the day that was tapped.
  await page.locator('.date').first().waitFor({ state: 'detached' })
  expect(sum(await numbers(page, '.amount'))).toBe(sum(days.slice(-1)))
})

flow(
  'the records of a wallet show no day twice, and follow a recharge made elsewhere',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const { juhe } = merchant.part(seedWallets)
    const page = await open({ as: superAdmin, path: '/wallet/juhe' })
    const rows = page.locator('.wallet-records .scroll-row')
    // While one scrolls, the first charge of a new kind pushes the last row on show to the next page.
    await page.route(
      /\/settle\/.*page=2/,
      (route) => {
        // The charge is in the world before the request goes on, so the answer for page 2 already
        // counts it.
        juhe.charges.push({ time: seconds(), amount: 100, type: 'other', text: '余额调整' })
        return route.continue()
      },
      { times: 1 },
    )
    await tapText(page, '三个月')
    // The tenth row in view makes the list ask for its second page, and more than ten rows
    // afterwards show that it came.
    await rows.nth(9).scrollIntoViewIfNeeded()
    await expect.poll(() => rows.first().textContent()).toContain('其他扣款')
    const days = await rows.allTextContents()
    expect(days.length).toBeGreaterThan(10)
    // A set drops repeated texts and keeps the order, so the lists are equal only if no row occurs
    // twice.
    expect(days).toEqual([...new Set(days)])
    // The balance is computed at every call, so the same check serves after the world has changed.
    const holds = () =>
      page.locator('.balance b', { hasText: `¥${yuan(balanceOf(merchant, juhe))}` }).waitFor()
    await holds()

    await tapText(page, '充值记录')
    await page.getByText('合计').waitFor()
    const total = Number(await page.locator('.total b').textContent())
    // A raise of 1200 cents counts as a recharge here, so the total of the records grows by 12
    // yuan.
    setBalance(merchant, juhe, balanceOf(merchant, juhe) + 1200)
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await expect.poll(() => page.locator('.total b').textContent()).toBe((total + 12).toFixed(2))
    expect(await rows.first().textContent()).toContain('+12.00')
    await holds()
  },
)

flow('a charge that comes while one scrolls shows no other twice', async ({ open, service }) => {
  const { product } = service.world.merchants[0]!.part(seedWallets)
  const charge = (amount: number) =>
    product.charges.push({ time: seconds(), amount, type: 'other', text: `余额调整 ${amount}` })
  // Every charge has its own amount, by which it can be recognised in the list later.
  for (let amount = 1; amount <= 30; amount++) charge(amount)
  const date = stamp(seconds()).slice(0, 10)
  const page = await open({
    as: superAdmin,
    path: `/wallet/journal/detail?type=other&date=${date}&refer=qvr`,
  })
  // `push` returns the new length, which is never zero here, so `route.continue()` always runs
  // after the charge was added.
  await page.route(/\/detail\/.*page=2/, (route) => charge(99) && route.continue(), { times: 1 })
  await page.getByText('共30笔').waitFor()
  await page.locator('.scroll-row').last().scrollIntoViewIfNeeded()
  await page.getByText('共31笔').waitFor()
  await expect.poll(() => page.locator('.amount').count()).toBe(31)
  const amounts = await numbers(page, '.amount')
  // With 31 rows and 31 different amounts, none is shown twice and none is missing.
  expect(new Set(amounts).size).toBe(31)
})

flow('a bill shows each of its orders, also those without a number', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const random = createRandom('bill')
  // `setHours` returns milliseconds, while orders are dated in seconds. Counted from local
  // midnight, the 45 orders lie one second apart, all on the same day.
  const today = new Date().setHours(0, 0, 0, 0) / 1000
  merchant.orders = Array.from({ length: 45 }, (_, at) =>
    Object.assign(newOrder(merchant, random, { ctime: today + at }), { shop_id: 302, status: 'done' }),
  )
  const page = await open({ as: superAdmin, path: '/balance?type=0' })
  await page.route('**/order/detail/**', async (route) => {
    // The real answer is fetched and changed on its way to the page, so the orders in the world
    // keep their numbers.
    const response = await route.fetch()
    const reply: { data: { source_order_id: string }[] } = await response.json()
    for (const at of [3, 4]) reply.data[at]!.source_order_id = ''
    await route.fulfill({ response, json: reply })
  })
  await page.locator('.bill').tap()
  await page.getByText('账单明细').waitFor()
  const rows = page.locator('.scroll-row')
  // Every poll scrolls to the last row, which loads more, until all 45 orders are there.
  const scroll = async () => {
    await rows.last().scrollIntoViewIfNeeded()
    return rows.count()
  }
  await expect.poll(scroll, { interval: 300 }).toBe(45)
  await page.getByRole('button', { name: '商品' }).nth(43).tap()
  // Only the order that was tapped unfolds its goods.
  expect(await page.locator('.order ul').count()).toBe(1)
})

flow('who may not see the bills of a wallet is told so once', async ({ open, service }) => {
  // Without `times` the fault stays, so a second request would be refused as well.
  service.world.faults.push({ path: '/service/settle/', errno: 0, message: '您没有该操作的权限' })
  const page = await open({ as: { username: 'dianyuan', password: 'demo123' }, path: '/wallet/juhe' })
  await Promise.all([listens(page), page.getByText('您没有该操作的权限').waitFor()])
  // Recording starts after the first refusal, so the list holds only what the return to the page
  // causes.
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Once this request is seen, the refresh has really run. Without it, the empty list below would
  // prove nothing.
  await expect.poll(() => asked.some((url) => url.includes('/service/juhe/'))).toBe(true)
  expect(asked.filter((url) => url.includes('/service/settle/'))).toEqual([])
})
