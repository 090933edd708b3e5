/*
 * Checks when a chat message appears as a card over the page, and when that card goes. Each test
 * gets fake timers, its own memory router and a setting that allows chat cards. `cards` reads the
 * ids of popups that haven't ended, from a list the tests share, so the popups are ended after
 * each one.
 */
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import type { ChatMessage } from '@/types/im'
import { endPopups, popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { useMessageNotice } from './useMessageNotice'

let router: Router
let notice: ReturnType<typeof useMessageNotice>

/**
 * With `msg_source` 2 this counts as the customer's message. The staff's own has 1, given as a
 * string in the table below.
 */
const message: ChatMessage = { id: 7, user_id: 3, msg_source: 2, msg_type: 1, real_name: '王先生' }
const payload = { path: '/message/im?user_id=3' }
const cards = () =>
  popups.filter(({ isEnded }) => !isEnded).map(({ options }) => (options.options!.message as ChatMessage).id)

beforeEach(() => {
  vi.useFakeTimers()
  document.body.innerHTML = '<div id="app"></div>'
  service.setNotifyConfig({ im: 1 })
  router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:page(.*)*', component: {} }] })
  notice = createApp({}).use(router).runWithContext(useMessageNotice)
})
afterEach(() => {
  endPopups()
  vi.useRealTimers()
})

test.each([
  ['a customer', {}, { im: 1 }, [7]],
  ['a customer, where the phone has never been asked', {}, { created: 1 }, [7]],
  ['a customer, where the staff want no cards', {}, { im: 0 }, []],
  ['the staff', { msg_source: '1' }, { im: 1 }, []],
] as const)('written by %s', (_who, more, config, shown) => {
  service.setNotifyConfig(config)
  notice.topNotify({ ...message, ...more }, payload)
  expect(cards()).toEqual(shown)
})

test('the next card takes its place, and goes by itself', () => {
  notice.topNotify(message, payload)
  notice.topNotify({ ...message, id: 8 }, payload)
  expect(cards()).toEqual([8])
  vi.advanceTimersByTime(3000)
  expect(cards()).toEqual([])
})

test('a chat that is on show needs no card', async () => {
  notice.topNotify(message, payload)
  // The chat of customer 4 leaves the card up; reaching that of customer 3, who wrote, ends it
  // through the router's `afterEach` hook.
  await router.push('/message/im?user_id=4')
  expect(cards()).toEqual([7])
  await router.push('/message/im?user_id=3')
  expect(cards()).toEqual([])
  notice.topNotify(message, payload)
  expect(cards()).toEqual([])
})
