import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { seedStock } from '../demo/seed/stock'
import { quantityOf } from '../demo/stock'
import { pause, tapButton, tapText } from './finger'
import {
  flow,
  loseAnswer,
  lookAtOrder,
  routerOf,
  superAdmin,
  type OpenOptions,
  type Service,
} from './harness'

const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()
const card = (page: Page, name: string) => page.locator('.card').filter({ hasText: name }).first()
const row = (page: Page, title: string) => page.locator('.qvr-cell').filter({ hasText: title }).first()

const stockIn = ({ world }: Service) => world.merchants[0]!.part(seedStock)
const itemIn = (service: Service, name: string) => stockIn(service).items.find((item) => item.name === name)!
const has = (service: Service, name: string, warehouse: number) =>
  quantityOf(stockIn(service), itemIn(service, name).id, warehouse)

/** From the order list, so that the way back leads somewhere. */
async function openStock(open: (options: OpenOptions) => Promise<Page>, path = '/stock') {
  const page = await open({ as: superAdmin })
  await page.locator('article').first().waitFor()
  await (await routerOf(page)).evaluate(({ push }, to) => void push(to), path)
  await page.locator('.qvr-tabbar').waitFor()
  return page
}

async function choose(page: Page, title: string, option: string) {
  await row(page, title).tap()
  await page.getByRole('option', { name: option, exact: true }).tap()
  await page.locator('.popup').waitFor({ state: 'detached' })
}

/** The one on which the wheels begin. */
async function chooseDay(page: Page, title: string) {
  await row(page, title).tap()
  await tapButton(page, '确定')
  await page.locator('.popup').waitFor({ state: 'detached' })
}

/** Another kind of document is listed. */
async function showDocuments(page: Page, name: string) {
  await page.locator('.shops-title').tap()
  await tapButton(page, name)
  await page.locator('.shops-title', { hasText: name }).waitFor()
  await pause(page)
}

async function enter(page: Page, name: string, label: string, value: number) {
  await card(page, name).getByRole('textbox', { name: label }).fill(String(value))
}

flow('what was bought comes in two parts, and is put on a shelf', async ({ open, service }) => {
  const page = await openStock(open, '/stock/order')
  const names = ['高筋面粉', '低筋面粉'] as const
  const before = names.map((name) => has(service, name, 11))
  await tapButton(page, '新建')
  await tapText(page, '手动添加')
  await choose(page, '仓库', '中央厨房总仓')
  await chooseDay(page, '订单日期')
  await chooseDay(page, '期望到货日期')
  await tapButton(page, '编辑采购物品')
  for (const name of names) await tapText(page, name)
  await tapButton(page, '确认')
  await says(page, '共2种物品')
  await enter(page, names[0], '数量', 2)
  await enter(page, names[1], '数量', 3)
  await tapButton(page, '提交')
  await says(page, '数量和单价不能为0')
  for (const name of names) await enter(page, name, '单价', 100)
  await page.screenshot({ path: '/tmp/w/h1.png' })
  await tapButton(page, '提交')

  await card(page, '待确认').tap()
  await page.screenshot({ path: '/tmp/w/h2.png' })
  await tapButton(page, '确认采购')
  await says(page, '采购成功')
  await showDocuments(page, '入库单')
  await card(page, '待入库').tap()
  await page.locator('.order-line').filter({ hasText: names[1] }).getByLabel('删除').tap()
  await page.screenshot({ path: '/tmp/w/h3.png' })
  await tapButton(page, '确认')
  await says(page, '确认入库成功')
  const after = () => names.map((name) => has(service, name, 11))
  expect(after()).toEqual([before[0]! + 2 * 25, before[1]])
  await pause(page)
  await card(page, '待入库').tap()
  await says(page, '共1种物品')
  await pause(page)
  await tapButton(page, '确认')
  await expect.poll(after).toEqual([before[0]! + 2 * 25, before[1]! + 3 * 25])
})
