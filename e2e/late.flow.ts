import { makeOrders, showMake } from '../demo/make'
import { seedMake } from '../demo/seed/make'
import { fill, pause, tapButton, tapText } from './finger'
import { flow, superAdmin, type Service } from './harness'

/** Delays the next request of this path until the user has gone on. */
const slowDown = ({ world }: Service, path: string) => world.faults.push({ path, delay: 4000, times: 1 })

flow('who steps back before an answer finds the list as it has become', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/account/list' })
  await tapText(page, '周若谷')
  await fill(page, '请填写员工称呼', '周小谷')
  slowDown(service, '/account/submit/')
  await tapButton(page, '保存')
  await page.goBack()
  await page.getByText('周若谷').waitFor()
  await page.getByText('周小谷').waitFor()

  await page.goto(`${service.url}/#/logistic?shop_id=302`)
  await tapButton(page, '达达秒送')
  await page.getByRole('switch').waitFor()
  await pause(page)
  slowDown(service, '/settingSubmit/')
  await page.getByRole('switch').tap()
  await page.goBack()
  await page.locator('.tile:not(.off)', { hasText: '达达秒送' }).waitFor()
  await page.locator('.tile.off', { hasText: '达达秒送' }).waitFor()
})

flow(
  'an order that was handed to a maker is not offered again, though the sheet was left before',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const master = merchant.accounts[0]!
    const state = merchant.part(seedMake)
    state.isOpen = true
    const order = makeOrders(merchant, master, { status: 'wait' }).find(
      ({ status, shop_id, balance_price }) =>
        status === 'confirm' && shop_id === 301 && balance_price < 80_000,
    )!
    order.ctime = Math.floor(Date.now() / 1000)
    const page = await open({ as: superAdmin, path: '/my' })
    await tapText(page, '制作助手')
    const card = page.locator('article:visible', { hasText: `#${showMake(merchant, order).order_sn}` })
    await card.waitFor()
    await pause(page)
    await card.getByRole('button', { name: '指派接单' }).tap()
    await page.getByText('周若谷').waitFor()
    await pause(page)
    slowDown(service, '/assign_order/')
    await tapButton(page, '确认指派')
    await page.goBack()
    await page.getByText('正在提交，再按一次返回').waitFor()
    await page.goBack()
    await page.getByRole('dialog').waitFor({ state: 'detached' })
    await card.waitFor()
    await card.waitFor({ state: 'detached' })
  },
)
