/*
 * Tests the shop pages: adding, moving and deleting a shop, a list longer than one page, and a
 * half-filled form that is left for a while. What the screen shows is compared with
 * `service.world.merchants[0]`, the record that the demo service works on. Changes made there
 * before `open` are thus part of the first list.
 */
import { expect } from 'vitest'
import { fill, pause, tapButton } from './finger'
import { flow, goTo, lookAtOrder, superAdmin } from './harness'

flow('a shop is added, moves to another address and is deleted', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/shop/list' })
  const card = (name: string) => page.getByRole('button').filter({ hasText: name })
  const choosePlace = async (name: string) => {
    await fill(page, '搜索关键地址信息', name)
    await page.locator('.suggestions').getByRole('button', { name }).first().tap()
    const current = page.locator('.near .current b')
    // The highlighted place has to catch up with the chosen suggestion; tapping it sooner could
    // take over the former address.
    await expect.poll(() => current.textContent()).toBe(name)
    await pause(page)
    await current.tap()
    // The address page must be gone before the caller goes on with the form beneath it.
    await page.locator('.my-address').waitFor({ state: 'detached' })
  }
  const merchant = service.world.merchants[0]!

  await card('青禾烘焙（文三路店）').waitFor()
  await tapButton(page, '添加门店')
  await fill(page, '请输入门店名称', '青禾烘焙（紫荆店）')
  await fill(page, '请输入手机号码', '0571-88001234')
  const address = page.getByRole('button', { name: '店铺地址' })
  await address.tap()
  await choosePlace('紫荆花苑')
  await tapButton(page, '保存')
  await card('青禾烘焙（紫荆店）').waitFor()
  expect(merchant.shops).toHaveLength(6)

  // Some courier companies go on collecting at the former address, and the client has to say so.
  await pause(page)
  await card('青禾烘焙（文三路店）').tap()
  await address.tap()
  await choosePlace('文华苑')
  await fill(page, '请输入详情地址', '3幢101室')
  await tapButton(page, '保存')
  await page.getByRole('alertdialog').getByText('顺丰同城、闪送').waitFor()
  await pause(page)
  await tapButton(page, '知道了')
  await card('青禾烘焙（文三路店）').getByText('文华苑').waitFor()

  await pause(page)
  await card('青禾烘焙（紫荆店）').tap()
  await tapButton(page, '删除')
  await page.getByText('是否确认删除该条数据？删除后将不可恢复！').waitFor()
  await pause(page)
  await tapButton(page, '确定')
  // The list must be back first, because "detached" is also true while no card has been drawn.
  await card('青禾烘焙（文三路店）').waitFor()
  await card('青禾烘焙（紫荆店）').waitFor({ state: 'detached' })
  expect(merchant.shops).toHaveLength(5)
})

flow('more shops than fit a page come by themselves, and can be searched', async ({ open, service }) => {
  const { shops } = service.world.merchants[0]!
  // The copies get ids 900 to 906 and titles up to "分店6", which makes twelve shops with the five
  // already there.
  const more = Array.from({ length: 7 }, (_, at) => ({ ...shops[0]!, id: 900 + at, title: `分店${at}` }))
  shops.push(...more)
  const page = await open({ as: superAdmin, path: '/shop/list' })
  await page.getByText('分店6').waitFor()
  await pause(page)
  await tapButton(page, '搜索')
  await fill(page, '输入门店名称', '分店6')
  const found = page.getByRole('dialog').getByText('分店6')
  // Once "分店5" has left the results, the search has taken effect and "分店6" is a real hit.
  await page.getByRole('dialog').getByText('分店5').waitFor({ state: 'detached' })
  await pause(page)
  await found.tap()
  await page.getByText('编辑门店').waitFor()
})

flow(
  'a half-typed shop waits while an order is looked at, and is not there for the next one',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/shop/list' })
    const name = page.getByPlaceholder('请输入门店名称')
    await page.getByText('文三路店').waitFor()
    await tapButton(page, '添加门店')
    await name.fill('紫荆店')
    await lookAtOrder(page, service)
    await page.goBack()
    await expect.poll(() => name.inputValue()).toBe('紫荆店')

    await lookAtOrder(page, service)
    // Opening the form afresh, rather than going back to it, must not bring the old draft along.
    await goTo(page, '/shop/form')
    await expect.poll(() => name.inputValue()).toBe('')
  },
)
