/*
 * Flows about forms that are left half-filled. What was typed has to survive a visit to another
 * page when the user returns through the history, while the same form opened anew must not show
 * it. The third flow looks at the history itself, when a form and its part are opened in turn.
 * Customer messages come from the demo world, so the page has to be listening before one is
 * written.
 */
import { expect } from 'vitest'
import { customerWrites } from '../demo/chats'
import { printingOf } from '../demo/printers'
import { fill, pause, tapText } from './finger'
import { flow, goTo, listens, superAdmin } from './harness'

flow(
  'what is half-typed waits while a customer is answered, and is not there anew',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const page = await open({ as: superAdmin, path: '/my', storage: { notifyConfig: { im: 1 } } })
    await listens(page)

    for (const [path, placeholder] of [
      ['/shop/form', '请输入门店名称'],
      ['/account/form', '请填写员工称呼'],
      ['/printer/ticket/form', '自定义个名称'],
      ['/printer/cloud/form', '输入云盒编号'],
      ['/invoice/form', '输入金额'],
      ['/plugin/reviews/setting/mode/form', '请输入您要添加的内容'],
      ['/plugin/reviews/setting/tag/form', '填写名称'],
    ] as const) {
      // A locator is looked up again at each use, so this one serves for the first form, the
      // restored one and the new one.
      const field = page.getByPlaceholder(placeholder, { exact: true })
      await goTo(page, path)
      await field.fill('12')
      // The path makes each question unique, so a card from an earlier round can't end the wait.
      const question = `几点关门？${path}`
      customerWrites(merchant, { content: question })
      const card = page.getByRole('dialog').getByText(question)
      await card.waitFor()
      await pause(page)
      await card.tap()
      await page.waitForURL(/message\/im/)
      await page.goBack()
      await expect.poll(() => field.inputValue(), { message: path }).toBe('12')

      await page.goBack()
      await page.waitForURL(/\/my$/)
      await goTo(page, path)
      // Only the typed 12 is ruled out, so a form may open with a value of its own.
      await expect.poll(() => field.inputValue(), { message: path }).not.toBe('12')
      await page.goBack()
      await page.waitForURL(/\/my$/)
    }
  },
)

flow('a label printer is still being changed after a look at its goods', async ({ open, service }) => {
  const { id } = printingOf(service.world.merchants[0]!).labels[0]!
  const page = await open({ as: superAdmin, path: `/printer/label/form?id=${id}` })
  await fill(page, '这里是自定义文字', '当日食用')
  await tapText(page, '关联商品')
  await page.waitForURL(/label\/goods/)
  await page.goBack()
  await expect.poll(() => page.getByPlaceholder('这里是自定义文字').inputValue()).toBe('当日食用')
})

flow('a part of a form can be filled in after another form was begun in between', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/goods/form' })
  const part = page.getByText('全时间段售卖')
  await page.getByText('基础信息').waitFor()
  await goTo(page, '/goods/form/time')
  await part.waitFor()
  await goTo(page, '/goods/form')
  await page.goBack()
  // One step back after two calls of goTo must reach position 0, so the part may not remain as an
  // entry between the two forms.
  await expect.poll(() => page.evaluate(() => history.state.position)).toBe(0)
  await page.getByText('基础信息').waitFor()
  await goTo(page, '/goods/form/time')
  await part.waitFor()
})
