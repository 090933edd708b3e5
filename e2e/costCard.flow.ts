/*
 * Links stock items to a product of one shop and checks that two cards, reached by choosing and by
 * searching, keep their own amounts. The flow moves between them with back and forward, then saves
 * the second and reads the request that was sent.
 */
import { expect } from 'vitest'
import { pause, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin } from './harness'

flow('a card that a search has changed is not overwritten by what was chosen before', async ({ open }) => {
  const page = await open({ as: superAdmin })
  await page.locator('article').first().waitFor()
  await goTo(page, '/stock/setting')
  async function choose(item: string) {
    const row = page.getByRole('checkbox').filter({ hasText: item })
    await row.waitFor()
    await pause(page)
    await row.tap()
    await tapButton(page, '确认')
  }

  await tapText(page, '线上商品关联')
  await page.locator('.shops-title').tap()
  const shop = page.locator('.drop-list button').nth(1)
  // Read before the tap, to check at the end that the same shop is still chosen.
  const name = await shop.innerText()
  await pause(page)
  await shop.tap()
  const goods = page.locator('.row', { hasText: '冷萃咖啡' })
  await goods.getByText('关联物品：0种').waitFor()
  await pause(page)
  await goods.tap()
  await choose('高筋面粉')

  const flour = page.getByRole('textbox', { name: '高筋面粉用量' })
  await flour.fill('0.3')
  await page.getByPlaceholder('搜索仓库名称/编码').fill('纯牛奶')
  await page.keyboard.press('Enter')
  await choose('纯牛奶')
  // An item found by search opens a card of its own; the back key leads back to the first card.
  const milk = page.getByRole('textbox', { name: '纯牛奶用量' })
  await milk.fill('0.5')
  await page.goBack()
  await flour.waitFor()
  expect(await flour.inputValue()).toBe('0.3')
  await page.goForward()
  await milk.waitFor()
  expect(await milk.inputValue()).toBe('0.5')
  await pause(page)
  const sent = page.waitForRequest('**/consume/submit/')
  await tapButton(page, '确定')
  const fields = new URLSearchParams((await sent).postData()!)
  // Only the milk is sent, with its amount as text; the flour with 0.3 belongs to the other card
  // and must not slip in.
  expect(JSON.parse(fields.get('goods')!)).toEqual([{ id: expect.any(Number), number: '0.5' }])
  // A missing field fails here too, as Number(null) is 0.
  expect(Number(fields.get('channel_id'))).toBeGreaterThan(0)

  await tapButton(page, '已关联的1')
  await page.locator('.row', { hasText: '纯牛奶' }).waitFor()
  await pause(page)
  await tapButton(page, '取消')
  await page.locator('.shops-title', { hasText: name }).waitFor()
  await goods.getByText('关联物品：1种').waitFor()
})
