/*
 * These flows drive the chat screen and compare what the user sees with the messages in the demo
 * world. Both take their chats from `chatsOn` and count the messages beforehand, so what a chat
 * already holds does not disturb the result. A fault pushed into the world makes one upload fail
 * or come late.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { chatsOf } from '../demo/chats'
import { filmFlow } from './film'
import { centre, drag, pause, tapButton } from './finger'
import { goTo, superAdmin, type Service } from './harness'

const flow = filmFlow([])

/** Two chats on a platform that takes voice messages. */
function chatsOn({ world }: Service) {
  const [one, two] = chatsOf(world.merchants[0]!).filter(({ about }) => about.channel_tag === 'velmora')
  return [one!, two!] as const
}

/** Holds "按住说话" for a while. With a negative `y` the finger moves up meanwhile, which cancels the message. */
async function speak(page: Page, milliseconds: number, y = 0) {
  // The end is set before the button is located, so the press itself lasts a little less than
  // `milliseconds`.
  const end = Date.now() + milliseconds
  const button = page.getByRole('button', { name: '按住说话' })
  await drag(page, await centre(button), { y }, { until: async () => Date.now() > end })
}

flow('a voice message is recorded, sent and played', async ({ open, service }) => {
  const [chat] = chatsOn(service)
  const sent = () => chat.messages.filter(({ msg_type, msg_source }) => msg_type === 6 && msg_source === 1)
  const before = sent().length
  const page = await open({ as: superAdmin, path: `/message/im?user_id=${chat.about.user_id}` })
  await tapButton(page, '语音')

  await speak(page, 300)
  await page.getByText('说话时间太短！').waitFor()
  // At 1500 ms the message is long enough to send, so only the move upwards can have kept it back.
  await speak(page, 1500, -300)
  await pause(page)
  expect(sent()).toHaveLength(before)

  // The hold is not awaited yet, because "松开发送" has to be seen while the finger is still down.
  const recording = speak(page, 2500)
  await page.getByText('松开发送').waitFor()
  await recording
  await expect.poll(() => sent().length).toBe(before + 1)
  // An AMR file starts with these five characters, so the stored address must lead to a real
  // recording.
  const file = await fetch(sent().at(-1)!.msg_content!)
  expect((await file.text()).slice(0, 5)).toBe('#!AMR')

  const voices = page.getByRole('button', { name: '播放语音' })
  // A hold of about 2.5 seconds may be shown as 2 or as 3.
  await expect.poll(() => voices.last().textContent()).toMatch(/[23]"/)
  await voices.last().tap()
  await page.locator('.playing').waitFor()
  await page.locator('.playing').waitFor({ state: 'detached' })
})

flow('a picture that failed goes out after all, also once its chat was left', async ({ open, service }) => {
  const [chat, other] = chatsOn(service)
  const sent = () => chat.messages.filter(({ msg_type, msg_source }) => msg_type === 2 && msg_source === 1)
  const before = [sent().length, other.messages.length]
  const { faults } = service.world
  const page = await open({ as: superAdmin, path: `/message/im?user_id=${chat.about.user_id}` })
  await page.locator('.msg-item').first().waitFor()
  await tapButton(page, '更多')
  faults.push({ path: '/upload/image/', errno: 0, message: '空间不足', times: 1 })
  // The listener is set up before the tap, or the event could pass unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await tapButton(page, '照片')
  await (await chooser).setFiles('src/assets/emoji/emoji_0.png')
  await page.getByText('空间不足').waitFor()
  await pause(page)

  faults.push({ path: '/upload/image/', delay: 1500, times: 1 })
  // The chat is left once the request is out, and the delay of 1500 ms keeps its answer away
  // meanwhile.
  await Promise.all([page.waitForRequest(/upload.image/), tapButton(page, '重新发送')])
  const path = `/message/im?user_id=${other.about.user_id}`
  await goTo(page, path)
  await page.getByRole('heading', { name: other.name }).waitFor()
  await expect.poll(() => sent().length).toBe(before[0]! + 1)
  expect(other.messages).toHaveLength(before[1]!)
})
