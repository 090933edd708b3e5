/*
 * Fills a merchant's system chat with thirty numbered notices and opens it in a phone page. The
 * heading of the newest must stand first, one sent later must show within the viewport, and
 * dragging must load the list to its end.
 */
import { expect } from 'vitest'
import { chatsOf, sendNotice } from '../demo/chats'
import { drag } from './finger'
import { flow, superAdmin } from './harness'

flow('notices run back to the oldest, and a new one comes into view', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const { about, messages } = chatsOf(merchant).findLast((chat) => chat.about.channel_tag === 'system')!
  for (let number = 1; number <= 30; number++) sendNotice(merchant, { title: `通知${number}` })
  const page = await open({ as: superAdmin, path: `/message/system/detail?user_id=${about.user_id}` })
  const titles = page.getByRole('heading', { level: 2 })
  await expect.poll(() => titles.first().textContent()).toBe('通知30')

  sendNotice(merchant, { title: '刚刚到的' })
  const isInView = () =>
    page.getByText('刚刚到的').evaluate((title) => title.getBoundingClientRect().bottom < innerHeight)
  await expect.poll(isInView).toBe(true)

  for (let pull = 0; pull < 4; pull++) await drag(page, { x: 200, y: 700 }, { y: -600 })
  await expect.poll(() => titles.count()).toBe(messages.length)
  const texts = await titles.allTextContents()
  // A set drops equal titles, so a notice loaded twice would make it smaller than the list.
  expect(new Set(texts).size).toBe(texts.length)
})
