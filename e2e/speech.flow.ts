/*
 * Sends a delivery and calls it back by voice, with a speech recogniser that is replaced inside
 * the page. `say` puts the words into the page's title and then taps the speech area; the order
 * matters, as the title is what gets recognised.
 */
import { expect } from 'vitest'
import { currentDelivery, orderTitle } from '../demo/orders'
import { flow, superAdmin } from './harness'

flow('an order goes out by a spoken command, and another one calls it back', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  // Not every shop has an account with 达达秒送.
  const order = merchant.orders.find(({ status, shop_id }) => status === 'confirm' && shop_id === 301)!
  const name = orderTitle(merchant, order).replace('订单', '')
  const page = await open({ as: superAdmin, path: '/order/speech' })
  const area = page.locator('.speech')
  // A speech recogniser that always hears the page's title.
  await page.evaluate(() => {
    class Recogniser {
      onresult = (_event: object) => {}
      /**
       * The result comes 50 ms after the start, as a real one would come later, in the nested form
       * of results and their alternatives.
       */
      start = () => setTimeout(() => this.onresult({ results: [[{ transcript: document.title }]] }), 50)
      abort = () => {}
    }
    Object.assign(window, { SpeechRecognition: Recogniser })
  })
  const say = async (text: string) => {
    await page.evaluate((title) => (document.title = title), text)
    await area.tap()
  }

  await say(`${name}发达达`)
  await page.getByText(`${name}已发达达秒送`).waitFor()
  expect(currentDelivery(order)).toMatchObject({ logistic_tag: 'dada' })
  expect(order.deliveries).toHaveLength(1)

  // The command to cancel is taken from the page's own hint, between the Chinese quotation marks,
  // so the hint itself is tested.
  await say((await page.getByText('如需取消').textContent())!.match(/“(.+)”/)![1]!)
  await page.getByText(`${name}已取消配送`).waitFor()
  expect([order.status, currentDelivery(order)]).toEqual(['confirm', undefined])

  await say('火星1号发达达')
  await page.getByText('没有找到您说的订单').waitFor()
  await page.getByText('语音识别失败，再试一下').waitFor()
})
