/*
 * Checks the hub page: its entries, the wallet balance, the hints about an unfinished set-up and
 * signing out. The flows change the demo service behind an open page and then return to the hub,
 * which has to show the new state. Rights are checked by signing in as a clerk and counting what
 * is missing. Signing out is tried with a cancelled question, a refusal and a success, in that
 * order.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { bindProvider } from '../demo/logisticBinding'
import { seedWallets } from '../demo/seed/logistics'
import { createShop } from '../demo/shops'
import { balanceOf, yuan } from '../demo/wallets'
import { tapButton } from './finger'
import { flow, goTo, superAdmin } from './harness'

const clerk = { username: 'dianyuan', password: 'demo123' }
const entry = (page: Page, name: string) => page.getByRole('listitem').getByText(name, { exact: true })

flow('the hub leads to every area, and shows new balances when one is back', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/my' })
  for (const name of ['数据统计', '打印设置', '库存管理']) await entry(page, name).waitFor()
  const { juhe } = service.world.merchants[0]!.part(seedWallets)
  // A function, so the expected text is worked out anew after the wallet has been topped up.
  const balance = () => yuan(balanceOf(service.world.merchants[0]!, juhe))
  await page.getByText(balance()).waitFor()

  // The wallet is topped up while another page is open.
  await entry(page, '电脑端').tap()
  await page.getByText('登录电脑端').waitFor()
  // Written straight into the service, so the open page learns of it only by asking again.
  juhe.recharges.push({ time: 0, amount: 10_000, platform: '', no: '' })
  await tapButton(page, '返回')
  await page.getByText(balance()).waitFor()
})

flow('what a merchant has set up meanwhile is no longer called missing', async ({ open, service }) => {
  const { world } = service
  const merchant = world.addMerchant({ name: '小满茶铺', mobile: '13912340000' })
  const place = { address: '北京图书馆', address_detail: '1幢', use_gcj02: '1' }
  // The position is borrowed from a shop of the first merchant, and passed on as strings like the
  // other fields of the form.
  const { gcj02_longitude, gcj02_latitude } = world.merchants[0]!.shops[0]!
  const point = { gcj02_longitude: String(gcj02_longitude), gcj02_latitude: String(gcj02_latitude) }
  const { id } = createShop(world, merchant, { title: '小满茶铺', ...place, ...point })
  const page = await open({ as: { username: '13912340000', password: 'demo123' }, path: '/my' })
  await tapButton(page, '绑定配送 待完善')
  await page.getByText('当前城市支持配送').waitFor()
  // The binding is made in the service, not on the page. Back in the hub, the exact name 绑定配送
  // matches only when the suffix 待完善 has gone.
  bindProvider(merchant, id, 'dada')
  await tapButton(page, '返回')
  await page.getByRole('button', { name: '绑定配送', exact: true }).waitFor()
})

flow('staff with few rights find only their entries in the hub', async ({ open }) => {
  const page = await open({ as: clerk, path: '/my' })
  await entry(page, '库存管理').waitFor()
  // `count` doesn't wait, so a page that is still empty would pass as well. The wait for an
  // allowed entry above rules that out.
  for (const name of ['数据统计', '打印设置', '登录设备']) expect(await entry(page, name).count()).toBe(0)
  expect(await page.getByText(/账号管理|配送充值/).count()).toBe(0)
})

flow('signing out asks first, and keeps who could not be signed out', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/my' })
  const signOut = async (answer: string) => {
    await entry(page, '退出登录').tap()
    await page.getByText('确定退出登录?').waitFor()
    await tapButton(page, answer)
    // Waits until the question has left the page, so that the next round can't find the former
    // one.
    await page.getByText('确定退出登录?').waitFor({ state: 'detached' })
  }
  await signOut('取消')
  // The refusal is used up by the first confirmed attempt. The user's name must still show after
  // it, and the second attempt succeeds.
  service.world.faults.push({ path: '/login/out/', errno: 5, message: '服务繁忙', times: 1 })
  await signOut('确定')
  await page.getByText('服务繁忙').waitFor()
  await page.getByText('林青禾').first().waitFor()

  await signOut('确定')
  await page.getByRole('tab', { name: '密码登录' }).waitFor()
  // The stored account stays behind without its token. Were the whole entry removed, the parsing
  // would throw instead of giving undefined.
  expect(await page.evaluate(() => JSON.parse(localStorage.accountInfo).token)).toBeUndefined()
  expect(service.world.sessions.size).toBe(0)
  await goTo(page, '/my')
  await page.waitForURL(/#\/login$/)
})
