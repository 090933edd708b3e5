/*
 * Follows one new quick reply from the editor to the chat: it is saved at the second attempt,
 * dragged to the top, and finally tapped in the chat, which sends it. In between, another reply is
 * deleted. The chat object comes from the demo world, so the last check reads what the service
 * received.
 */
import { expect } from 'vitest'
import { chatsOf } from '../demo/chats'
import { drag, fill, pause, tapButton, tapText } from './finger'
import { flow, superAdmin } from './harness'

flow(
  'a quick reply is written, moved to the top and sent from the chat, another deleted',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const chat = chatsOf(merchant).find(({ about }) => about.order_id)!
    const page = await open({ as: superAdmin, path: `/message/im?user_id=${chat.about.user_id}` })
    await tapButton(page, '快捷回复')
    await tapButton(page, '添加/编辑快捷回复')

    // A quick reply that was refused can be sent again.
    service.world.faults.push({ path: '/im/saveCustomReply/', errno: 0, message: '系统繁忙', times: 1 })
    await tapText(page, '添加快捷回复')
    await fill(page, '请输入快捷回复内容', '稍等，马上就好')
    await pause(page)
    await tapButton(page, '保存')
    await page.getByText('系统繁忙').waitFor()
    await tapButton(page, '保存')

    const rows = page.locator('.reply')
    await rows.filter({ hasText: '稍等，马上就好' }).waitFor()
    // The new reply is the last row, so its handle is the one to drag.
    const last = await rows.last().locator('.drag-handle').boundingBox()
    const first = await rows.first().boundingBox()
    const from = { x: last!.x + last!.width / 2, y: last!.y + last!.height / 2 }
    // The second point is a distance, not a position: with the handle's middle at 620 and the
    // first row's top at 120, y is -500, which is upwards.
    await drag(page, from, { y: first!.y - from.y }, { rests: true })
    await page.getByText('设置成功').waitFor()
    await expect.poll(() => rows.first().textContent()).toContain('稍等，马上就好')

    // The row is looked up by its text at each use, so it is still the right one after the
    // reordering.
    const gone = rows.filter({ hasText: '感谢您的支持' })
    await gone.getByRole('button', { name: '更多' }).tap()
    await pause(page)
    await tapText(page, '删除')
    await pause(page)
    await tapText(page, '确定')
    await gone.waitFor({ state: 'detached' })

    await page.goBack()
    await pause(page)
    await tapText(page, '稍等，马上就好')
    await page.locator('.msg-item').filter({ hasText: '稍等，马上就好' }).waitFor()
    // The chat shows the message before the service has it.
    await expect
      .poll(() => chat.messages.at(-1))
      .toMatchObject({ msg_source: 1, msg_content: '稍等，马上就好' })
  },
)
