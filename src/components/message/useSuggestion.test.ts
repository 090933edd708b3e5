/*
 * Plays through suggestion cards with a stubbed service: a card is fetched and shown, a button's
 * event is fired by hand, then the page, the result and the next card are checked. `texts` holds
 * the card text for each `msg_id`, `answer` is the reply to other requests, and `called` notes
 * their paths. Three suggestions wait in the store at the start; the first belongs to one page,
 * the others may open anywhere.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { useAppStore } from '@/store/modules/app'
import type { GuideButton, GuideParams } from '@/types/app'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { useSuggestion } from './useSuggestion'

let router: Router
let suggestion: ReturnType<typeof useSuggestion>
let texts: Record<string, GuideParams>
let answer: object
const called = vi.fn()

/** Titles of the cards on screen, the latest last. */
const cards = () =>
  popups
    .filter((popup) => !popup.isEnded)
    .map(({ options }) => (options.options!.guideParams as GuideParams).title)
/**
 * Calls the latest popup's handler directly, so the card's component needn't be rendered.
 */
const tap = (event: GuideButton['event']) => popups.at(-1)!.options.events!.btnEvent!(event as never)

async function show(id: string) {
  await suggestion.afterSuggestionPush(useAppStore().suggestMessage.find(({ msg_id }) => msg_id === id)!)
}

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  // Emptied in place, because the popup module holds this same array.
  popups.length = 0
  called.mockClear()
  texts = { 1: { title: '一键发单' }, 2: { title: '自动接单' } }
  vi.stubGlobal('fetch', async (address: string) => {
    const { pathname, searchParams } = new URL(address)
    if (pathname.endsWith('/notify/msg/'))
      return Response.json({ errno: 1, data: texts[searchParams.get('msg_id')!] })
    called(pathname)
    return Response.json(answer)
  })
  router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component: {} }],
  })
  suggestion = createApp({}).use(createPinia()).use(router).runWithContext(useSuggestion)
  // In seconds, whereas `Date.now()` gives milliseconds; the notices stay valid for a minute.
  const expire_time = Date.now() / 1000 + 60
  useAppStore().setSuggestMessage([
    { event: 'SUGGESTION', path: '/my', msg_id: '0', expire_time },
    { event: 'SUGGESTION', path: '*', msg_id: '1', expire_time },
    { event: 'SUGGESTION', path: '*', msg_id: '2', expire_time },
  ])
})
// The cards shown may still be loading their components.
afterEach(() => vi.dynamicImportSettled())

test('one card at a time: a button leads on, and the next card follows', async () => {
  await show('1')
  await show('1')
  expect(cards()).toEqual(['一键发单'])

  tap({ type: 'JUMP', url: '/setting/base?tab=2#print' })
  // Suggestion 1 is off the list and 0 is bound to `/my`, so 2 is the next that may open here.
  await vi.waitFor(() => expect(cards()).toEqual(['自动接单']))
  expect(router.currentRoute.value).toMatchObject({
    path: '/setting/base',
    query: { tab: '2', anchor: 'print' },
  })
  expect(useAppStore().suggestMessage.map(({ msg_id }) => msg_id)).toEqual(['0', '2'])
})

test('an operation may ask first, and shows its result as its button says', async () => {
  const event = { type: 'API', url: '/setting/quick/', confirm: true, confirm_title: '开启？' } as const
  const result = { success: { title: '已开启' }, fail: { title: '未能开启' } }
  texts[1] = { buttons: [{ text: '开启', type: 'PRIMARY', event, result_show_type: 'DIALOG', result }] }
  await show('1')
  // Errno 0 is a refusal, so the card from `result.fail` is expected.
  answer = { errno: 0, message: '余额不足' }
  tap(event)
  await vi.dynamicImportSettled()
  expect(called).not.toHaveBeenCalled()
  // The next notice must not lie over the question, nor over the result.
  expect(cards()).toEqual([])
  dialogs[0]!.buttons.at(-1)!.tap()
  await vi.waitFor(() => expect(cards()).toEqual(['未能开启']))
  // Closing the result card settles the promise that `request` waits for, which lets the next
  // suggestion open.
  popups.at(-1)!.closed()
  await vi.waitFor(() => expect(cards()).toEqual(['自动接单']))

  // Lower case here and `DIALOG` above: the mode is compared without regard to case.
  texts[2] = { buttons: [{ text: '开启', type: 'PRIMARY', event, result_show_type: 'toast' }] }
  answer = { errno: 1, message: '已为您开启' }
  // Card 2 is already open with its former text, so it is pushed again to fetch the new buttons.
  await suggestion.afterSuggestionPush({
    event: 'SUGGESTION',
    msg_id: '2',
    expire_time: Date.now() / 1000 + 60,
  })
  tap({ ...event, confirm: false })
  await vi.waitFor(() => expect(toast.value?.text).toBe('已为您开启'))
})
