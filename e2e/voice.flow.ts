import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { chatsOf } from '../demo/chats'
import { filmFlow } from './film'
import { centre, drag, pause, tapButton } from './finger'
import { superAdmin } from './harness'

const flow = filmFlow([])

/** Holds the button for a while, perhaps with the finger further up in the end. */
async function speak(page: Page, milliseconds: number, y = 0) {
  const end = Date.now() + milliseconds
  const button = page.getByRole('button', { name: '按住说话' })
  await drag(page, await centre(button), { y }, { until: async () => Date.now() > end })
}

flow('a voice message is recorded, sent and played', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const chat = chatsOf(merchant).find(({ about }) => about.channel_tag === 'velmora')!
  const sent = () => chat.messages.filter(({ msg_type, msg_source }) => msg_type === 6 && msg_source === 1)
  const before = sent().length
  const page = await open({ as: superAdmin, path: `/message/im?user_id=${chat.about.user_id}` })
  await tapButton(page, '语音')

  await speak(page, 300)
  await page.getByText('说话时间太短！').waitFor()
  await speak(page, 1500, -300)
  await pause(page)
  expect(sent()).toHaveLength(before)

  const recording = speak(page, 2500)
  await page.getByText('松开发送').waitFor()
  if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/hold.png` })
  await recording
  await expect.poll(() => sent().length).toBe(before + 1)
  const file = await fetch(sent().at(-1)!.msg_content!)
  expect((await file.text()).slice(0, 5)).toBe('#!AMR')

  const voices = page.getByRole('button', { name: '播放语音' })
  await expect.poll(() => voices.last().textContent()).toMatch(/[23]"/)
  await voices.last().tap()
  await page.locator('.playing').waitFor()
  await page.locator('.playing').waitFor({ state: 'detached' })
})
