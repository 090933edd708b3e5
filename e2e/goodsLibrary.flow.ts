/*
 * Drives the library of standard goods in a real page against the demo service, then compares the
 * screen with the service's own catalogue. Both flows open the list as superAdmin, queue a delay
 * for the create request in world.faults and tap the create button on a card. While the reply is
 * held back, the user taps again, looks at an order or reloads. The outcome is judged by the name
 * in the form and by how many goods of that name the first merchant has.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf } from '../demo/goods'
import { centre, pause, tapAgain, tapButton } from './finger'
import { flow, lookAtOrder, superAdmin, type Service } from './harness'

const NAME = '建议综合平台的规范输入商品名称'
const goodsIn = ({ world }: Service) => catalogueOf(world.merchants[0]!).goods
const namesOf = (service: Service, name: string) => goodsIn(service).filter((goods) => goods.name === name)
const button = (page: Page, name: string) =>
  page.locator('.standard-card', { hasText: name }).getByRole('button', { name: '创建商品' })

/**
 * The field may be on screen before its goods has been read, so the value is polled instead of
 * compared once.
 */
async function hasForm(page: Page, name: string) {
  await page.getByPlaceholder(NAME).waitFor()
  await expect.poll(() => page.getByPlaceholder(NAME).inputValue()).toBe(name)
}

flow(
  'a goods of the library is made once, however hastily it is tapped, left and read again',
  async ({ open, service }) => {
    const name = '乐芝士饼干'
    const page = await open({ as: superAdmin, path: '/goods/standardShop' })
    await button(page, name).waitFor()
    await pause(page)
    // The reply is held for 3000 ms, far longer than three taps with a gap of 60 take, so the
    // later taps land while the first request is open.
    service.world.faults.push({ path: '/standard/created/', delay: 3000, times: 1 })
    const place = await centre(button(page, name))
    await tapAgain(page, place, { times: 3, gap: 60 })
    await page.waitForURL(/goods\/form/)
    // Going back and tapping again leads to the same new goods, not to a second one.
    await tapButton(page, '返回')
    await button(page, name).waitFor()
    await pause(page)
    await button(page, name).tap()
    await hasForm(page, name)
    expect(namesOf(service, name)).toHaveLength(1)

    await page.reload()
    await hasForm(page, name)
    await tapButton(page, '+添加规格')
    await page.getByPlaceholder('填写名称').waitFor()
    // The page for a new SKU is open at this point and nothing in it was saved; the reload has to
    // end at the form of the same goods.
    await page.reload()
    await hasForm(page, name)
    await page.goBack()
    await button(page, name).waitFor()
    await page.goForward()
    await hasForm(page, name)
    expect(namesOf(service, name)).toHaveLength(1)
  },
)

flow('a goods that was made while the user was elsewhere waits for him', async ({ open, service }) => {
  const name = '乐芝士饼干'
  const page = await open({ as: superAdmin, path: '/goods/standardShop' })
  await button(page, name).waitFor()
  await pause(page)
  service.world.faults.push({ path: '/standard/created/', delay: 2500, times: 1 })
  // Listening starts before the tap, or a quick reply could pass unnoticed and the wait would
  // never end.
  const answered = page.waitForResponse(/standard\/created/)
  await button(page, name).tap()
  await page.waitForURL(/goods\/form/)
  await lookAtOrder(page, service)
  await answered
  // The late reply must not pull the user away from the order he is reading.
  expect(page.url()).toMatch(/order\/detail/)
  await page.goBack()
  await hasForm(page, name)

  // After a reload before the reply, the client can't know whether the goods was created.
  await page.goBack()
  const other = '原味饼干'
  await button(page, other).waitFor()
  await pause(page)
  service.world.faults.push({ path: '/standard/created/', delay: 1500, times: 1 })
  await button(page, other).tap()
  // The list is empty once the service has taken up the delayed request, so the reload falls
  // between the request and its reply.
  await expect.poll(() => service.world.faults).toEqual([])
  await page.reload()
  await page.getByText('商品可能已创建，请到商品列表中查看').waitFor()
  await expect.poll(() => namesOf(service, other).length).toBe(1)
  await tapButton(page, '返回')
  await button(page, other).waitFor()
})
