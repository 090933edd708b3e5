/*
 * Binds shops of sales platforms through the channel page with a merchant's taps, and checks the
 * outcome both on the page and in the demo merchant's channel list. A table holds a way of binding
 * per row, and one flow runs the rows: count, bind, compare, then receive an order of that
 * platform. The later flows disturb single steps, with faults queued in the service's world, a
 * push that is late, doubled or absent, or a form that is left too early.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { receiveOrder } from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { fill, pause, tapButton, tapText as tap } from './finger'
import { flow, listens, lookAtOrder, type Service, superAdmin } from './harness'

const random = createRandom('binding')
/**
 * Sheets can lie on top of each other, so the last dialog in the document is taken. The locator is
 * looked up anew at each use.
 */
const dialog = (page: Page) => page.getByRole('dialog').last()
const title = (page: Page, text: string) => page.locator('.qvr-navbar').getByText(text, { exact: true })
/**
 * Builds a new array on every call, in the order of the merchant's channels. A result kept from
 * before a binding therefore doesn't grow with it and can be compared later.
 */
const shopsOf = ({ world }: Service, platform: string) =>
  world.merchants[0]!.channels.filter(({ tag }) => tag === platform).map(({ source_id }) => source_id)

/** Taps these texts on the sales platform's page, as the merchant does. */
async function onPlatform(page: Page, ...taps: string[]) {
  for (const text of taps) await page.frameLocator('iframe').getByText(text).first().tap()
}

async function start(page: Page, way?: string) {
  await tapButton(page, '绑定新的店铺')
  await dialog(page).waitFor()
  await pause(page)
  if (way) await dialog(page).getByText(way, { exact: true }).tap()
}

async function typeShop(page: Page, number: string) {
  await fill(page, '输入门店ID', number)
  await tapButton(page, '开始绑定')
}

/**
 * The third entry is the source_id that the service must hold last once bind is done, so it has to
 * agree with what bind taps or types: 城东店 goes with 9101 and 大学城店 with 9102. The functions leave
 * the check of the service to the flow that runs them.
 */
const ways: [platform: string, tab: string, shop: string, bind: (page: Page) => Promise<unknown>][] = [
  [
    'weidian',
    '微店',
    '9102',
    async (page) => {
      await start(page)
      await tapButton(page, '开始授权店铺')
      await onPlatform(page, '大学城店', '确认授权')
    },
  ],
  [
    'velmoratg',
    '维墨团购',
    '9101',
    async (page) => {
      await tapButton(page, '绑定新的店铺')
      await onPlatform(page, '城东店', '确认授权')
    },
  ],
  [
    'ridavovov',
    '维墨品牌',
    '9103',
    async (page) => {
      await start(page, '维墨商家版')
      await tapButton(page, '开始授权店铺')
      await typeShop(page, '9103')
      await onPlatform(page, '确认授权')
    },
  ],
  [
    'ebai',
    '饿了么零售',
    '9101',
    async (page) => {
      await start(page, '服务市场订阅')
      await tapButton(page, '开始授权店铺')
      await tapButton(page, '开始绑定')
      await onPlatform(page, '城东店', '确认授权')
    },
  ],
  [
    'weimob',
    '微盟',
    '9102',
    async (page) => {
      await start(page, '智慧零售')
      await tapButton(page, '开始绑定')
      await onPlatform(page, '大学城店', '确认授权')
    },
  ],
  [
    'doudian',
    '抖店小时达',
    '700103',
    async (page) => {
      await start(page)
      // The account number only fetches the list; the shop comes from the option chosen. The last
      // of the two equal names has to be 700103 for this row to hold.
      await fill(page, '输入抖店小时达账户ID', '70001')
      await tapButton(page, '获取列表')
      await tap(page, '青禾烘焙（武林店）')
      // Two shops in the list have this name.
      await page.getByRole('option', { name: '青禾烘焙（万象城店）' }).last().tap()
      await tapButton(page, '开始绑定')
      await page.getByText('授权成功', { exact: true }).waitFor()
    },
  ],
  [
    'douyin',
    '抖音团购',
    '700102',
    async (page) => {
      await start(page)
      await fill(page, '输入抖音来客账户ID', '70001')
      await fill(page, '输入抖音来客门店ID', '700102')
      await tapButton(page, '开始绑定')
      await page.getByText('授权成功', { exact: true }).waitFor()
    },
  ],
  [
    'daojia',
    '京东秒送',
    '9101',
    async (page) => {
      await start(page)
      await tapButton(page, '立即绑定')
      await onPlatform(page, '城东店', '确认授权')
    },
  ],
  [
    'daojia',
    '京东秒送',
    '364747_12852991',
    async (page) => {
      await start(page, '多门店')
      // The two numbers end up in one source_id, joined by an underscore: 364747 and 12852991 give
      // 364747_12852991.
      await fill(page, '如：364747', '364747')
      await fill(page, '如：12852990', '12852991')
      await tapButton(page, '立即绑定')
      await page.getByText('绑定成功').waitFor()
    },
  ],
  [
    'other',
    '其他',
    '',
    async (page) => {
      await start(page)
      await fill(page, '请输入店铺名称', '门口小摊')
      await tapButton(page, '开始绑定')
      await page.getByText('保存成功！').waitFor()
    },
  ],
]

flow.for(ways)(
  'a shop of %s is bound, and its orders come in',
  async ([tag, name, shop, bind], { open, service }) => {
    const page = await open({ as: superAdmin, path: `/channel?tag=${tag}` })
    await listens(page)
    // Counted before binding, so a row doesn't depend on how many shops the platform starts with.
    // With 2 before, the tab has to read (3) and 3 cards have to show.
    const before = shopsOf(service, tag).length
    await bind(page)
    await page.getByRole('tab', { name: `${name} (${before + 1})` }).waitFor()
    await expect.poll(() => page.locator('.channel-card').count()).toBe(before + 1)
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
    // The selected tab is still in sight, although the platform's page was open in between.
    const { x } = (await page.getByRole('tab', { selected: true }).boundingBox())!
    // Holds while the tab's left edge lies between 0 and 390: at 20 the distance is 175 and
    // passes, at 400 it is 205 and fails.
    expect(Math.abs(x - 195)).toBeLessThan(195)
    expect(shopsOf(service, tag).at(-1)).toBe(shop)

    const merchant = service.world.merchants[0]!
    const order = newOrder(merchant, random, { channel_tag: tag, is_subscribe: 0 })
    // Only the part after # changes, so the document isn't loaded again, and the order received
    // next has to reach the page as it runs.
    await page.goto(page.url().replace(/#.*/, '#/'))
    receiveOrder(merchant, order)
    await page.locator('article .sn').getByText(order.sn, { exact: true }).waitFor()
  },
)

flow('a cloud printer is bound before its shop, also one that serves another', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel' })
  await listens(page)
  // Ends with the tap on save and doesn't wait for an outcome, as the callers expect different
  // ones: first a refusal, then a question.
  const openForm = async (number: string) => {
    await start(page, '无线云打印机')
    await tapButton(page, '绑定打印机')
    await pause(page)
    await tapButton(page, '得力')
    await page.getByRole('alertdialog').getByText('添加', { exact: true }).tap()
    await fill(page, '请输入打印机终端编号', number)
    await tapButton(page, '保 存')
  }

  // Meets only the first save, as times is 1. The form keeps its number, so the second tap on 保 存
  // gets through without typing.
  service.world.faults.push({ path: '/printer/submit/', errno: 0, message: '终端编号不正确', times: 1 })
  await openForm('88001234')
  await page.getByText('终端编号不正确').waitFor()
  await tapButton(page, '保 存')
  await dialog(page).getByText('88001234').waitFor()
  await pause(page)
  await tapButton(page, '继续绑定店铺')
  await onPlatform(page, '城东店', '确认授权')
  // Five shops were there before: 6 here and 7 at the end show that each round added one.
  await page.getByRole('tab', { name: '维墨 (6)' }).waitFor()
  await pause(page)

  await openForm('93110011')
  await page.getByText('该打印机已被绑定, 是否进行下一步?').waitFor()
  await tapButton(page, '确定')
  await onPlatform(page, '大学城店', '确认授权')
  await page.getByRole('tab', { name: '维墨 (7)' }).waitFor()
  expect(shopsOf(service, 'velmora').slice(-2)).toEqual(['9101', '9102'])
})

flow(
  'what was refused or left half-way binds nothing, and can be taken up again',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/channel?tag=swiftbuy' })
    await listens(page)
    const before = shopsOf(service, 'swiftbuy')
    await start(page, '维墨商家版')
    await tapButton(page, '开始授权店铺')

    // An unknown number is refused before the platform's page comes up. Closing the message leaves
    // the form in place, which the next typeShop relies on.
    await typeShop(page, '1')
    await page.getByText('门店ID不存在，请核对后重试').waitFor()
    await tapButton(page, '关闭')
    await typeShop(page, '9101')
    await onPlatform(page, '暂不同意')
    await title(page, '未授权').waitFor()
    await tapButton(page, '关闭')
    await page.getByRole('tab', { name: '维墨捷选 (2)' }).waitFor()
    expect(shopsOf(service, 'swiftbuy')).toEqual(before)

    // The push that tells of the binding comes late, and twice.
    service.world.bindPush = { delay: 500, times: 2 }
    await start(page, '维墨商家版')
    await tapButton(page, '开始授权店铺')
    await typeShop(page, '9101')
    await onPlatform(page, '确认授权')
    await page.getByRole('tab', { name: '维墨捷选 (3)' }).waitFor()
    await title(page, '线上店铺管理').waitFor()
    // Although the push came twice, 9101 may be added only once: a second entry would break the
    // equality.
    expect(shopsOf(service, 'swiftbuy')).toEqual([...before, '9101'])
  },
)

flow('a bound shop of which nobody tells shows after the platform’s page', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=velmoratg' })
  // With no push at all, 授权成功 stays until the flow closes it, and the tab and the card have to be
  // right after that.
  service.world.bindPush = { delay: 0, times: 0 }
  await tapButton(page, '绑定新的店铺')
  await onPlatform(page, '城东店', '确认授权')
  await title(page, '授权成功').waitFor()
  await tapButton(page, '关闭')
  await page.getByRole('tab', { name: '维墨团购 (1)' }).waitFor()
  await page.locator('.channel-card').getByText('城东店').waitFor()
})

flow('a shop that another merchant has bound moves only when that is meant', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=tiktok' })
  await start(page)
  await fill(page, '输入抖音来客账户ID', '70001')
  await fill(page, '输入抖音来客门店ID', '700104')
  const isOurs = () => shopsOf(service, 'tiktok').includes('700104')
  // Each call starts a new check from the same filled form. Waiting until the question is hidden
  // keeps the next call from tapping a dialog that is on its way out.
  const answer = async (text: string) => {
    await tapButton(page, '开始绑定')
    const question = page.getByRole('alertdialog').filter({ hasText: '该门店ID已授权 1002青禾花坊' })
    await question.getByText(text, { exact: true }).tap()
    await question.waitFor({ state: 'hidden' })
  }
  await answer('取消')
  expect(isOurs()).toBe(false)
  await answer('确定')
  await page.getByText('授权成功', { exact: true }).waitFor()
  await page.getByRole('tab', { name: '抖音外卖 (2)' }).waitFor()
  expect(isOurs()).toBe(true)
})

flow('a half-typed number waits while an order is looked at', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=swiftbuy' })
  await listens(page)
  await start(page, '维墨商家版')
  await tapButton(page, '开始授权店铺')
  await fill(page, '输入门店ID', '91')
  await lookAtOrder(page, service)
  await page.goBack()
  await expect.poll(() => page.getByPlaceholder('输入门店ID').inputValue()).toBe('91')
})

flow('a shop that is being checked is asked about only where it was entered', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=tiktok' })
  await listens(page)
  await start(page)
  await fill(page, '输入抖音来客账户ID', '70001')
  await fill(page, '输入抖音来客门店ID', '700104')
  service.world.faults.push({ path: '/channel/checkChannelExist/', delay: 2500, times: 1 })
  // Set up before the tap, so that the answer can't slip past. The order has to be open within the
  // 2.5 seconds of delay, or the answer would still find the form in sight.
  const checked = page.waitForResponse(/checkChannelExist/)
  await tapButton(page, '开始绑定')
  await lookAtOrder(page, service)
  await checked
  await pause(page)
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  await page.goBack()
  // The delay was for one request only, so this second check is answered normally, now with the
  // form in sight.
  await tapButton(page, '开始绑定')
  await page.getByText('该门店ID已授权').waitFor()
})

flow('a shop is bound though its sheet was closed while it was checked', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=tiktok' })
  await start(page)
  await fill(page, '输入抖音来客账户ID', '70001')
  await fill(page, '输入抖音来客门店ID', '700102')
  // Keeps the check open long enough to close the sheet before the answer. Unlike 700104, this
  // shop raises no question, so the binding can finish without the sheet.
  service.world.faults.push({ path: '/channel/checkChannelExist/', delay: 2500, times: 1 })
  await tapButton(page, '开始绑定')
  await tapButton(page, '关闭')
  await page.getByRole('tab', { name: '抖音外卖 (2)' }).waitFor()
  expect(shopsOf(service, 'tiktok')).toContain('700102')
})
