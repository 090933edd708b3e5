/*
 * Runs the pending-message actions against a stubbed `fetch` and a fresh Pinia store, and checks
 * which requests go out and which messages stay listed. Each test starts from two messages, a
 * dispatch question and a notice, and may change `answers` or replace `fetch` before it calls an
 * action. Requests are noted in `calls`, and the remaining list is read from the store through
 * `left`.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { API_ELEME, API_ROOT } from '@/config/settings'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import { dialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { endLoading, isLoading } from '@/utils/toast'
import { usePending } from './usePending'

let pending: ReturnType<typeof usePending>
let answers: Record<string, unknown>
/** The calls to the service so far, each with address, id and answer. */
let calls: (string | null)[][]

/**
 * The message's `id` and its `object_id` differ, so the tests can tell which one is sent: `e88`
 * goes to API_ELEME as 88, while the notice's plain 7 goes to API_ROOT.
 */
const dispatch = { id: 'e7', event: 'dispatchConfirm', object_id: 'e88' }
const notice = { id: 7, event: 'notice' }
const left = () => useAppStore().message.map(({ id }) => id)

beforeEach(() => {
  answers = {
    '/delivery/getSendInfo/': {},
    '/delivery/confirm/': true,
    '/message/ignore/': {},
    '/message/clear/': {},
  }
  calls = []
  vi.stubGlobal('fetch', async (address: string, { body }: { body?: string } = {}) => {
    const url = address.split('?')[0]!
    const fields = new URLSearchParams(body)
    // The lookup before a dispatch is left out, so the expected lists needn't mention it.
    if (!url.endsWith('/delivery/getSendInfo/')) calls.push([url, fields.get('id'), fields.get('confirm')])
    const path = Object.keys(answers).find((each) => url.endsWith(each))
    // A path without an entry in `answers` is refused with errno 0, so a test makes a request fail
    // by removing its entry.
    return Response.json(path ? { errno: 1, data: answers[path] } : { errno: 0, message: '系统维护中' })
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', name: 'channel', component: {} }],
  })
  // `usePending` injects the router, so it must run in an app's context. Installing Pinia also
  // makes the bare `useAppStore()` calls reach this store.
  pending = createApp({}).use(createPinia()).use(router).runWithContext(usePending)
  useAppStore().setMessage([dispatch, notice])
})

test('each message is answered on its own back end, and does not come back with the cached start', async () => {
  await pending.answer(dispatch, 1)
  await pending.acknowledge(notice)
  expect(calls).toEqual([
    [`${API_ELEME}/delivery/confirm/`, '88', '1'],
    [`${API_ROOT}/message/ignore/`, '7', null],
  ])
  expect(left()).toEqual([])
  expect(useAppStore().getAppIndex.message).toEqual([])
})

test('what was not taken stays', async () => {
  // The confirm request succeeds with falsy data, while the others have no entry and are refused.
  // Neither outcome may remove a message.
  answers = { '/delivery/confirm/': 0 }
  await pending.answer(dispatch, 0)
  await pending.acknowledge(notice)
  await pending.acknowledge({ ...notice, event: 'updateSetting' })
  expect(left()).toEqual(['e7', 7])
})

test('a dispatch that isn’t named by an order’s number is agreed to as well, but not without an answer', async () => {
  // Without this entry the lookup is refused with an errno, which `agree` takes as leave to go on.
  // The `TypeError` below has no errno, so the first attempt must stop before the confirm request.
  delete answers['/delivery/getSendInfo/']
  const answer = fetch
  vi.stubGlobal('fetch', async (address: string) => {
    if (address.includes('/delivery/getSendInfo/')) throw new TypeError('lost')
    return answer(address)
  })
  await pending.answer(dispatch, 1)
  // A failed attempt also loads the message list again, so calls outside `/delivery/` are filtered
  // out.
  expect([calls.filter(([url]) => url!.includes('/delivery/')), left()]).toEqual([[], ['e7', 7]])
  vi.stubGlobal('fetch', answer)
  await pending.answer(dispatch, 1)
  expect([calls.at(-1), left()]).toEqual([[`${API_ELEME}/delivery/confirm/`, '88', '1'], [7]])
})

test('a dispatch whose answer was lost may have gone out: staff are told where to look first', async () => {
  vi.stubGlobal('fetch', async (address: string) => {
    if (address.includes('/delivery/confirm/')) throw new TypeError('lost')
    return Response.json({ errno: 1, data: [dispatch] })
  })
  await pending.answer(dispatch, 1)
  expect(dialogs[0]!.title).toBe('操作可能已生效')
  dialogs[0]!.buttons[0]!.tap()
})

test('who has gone on to a chat can write there while the dispatch is being confirmed', async () => {
  const covered: boolean[] = []
  vi.stubGlobal('fetch', async (address: string) => {
    // During the lookup the user leaves for the chat and the loading mask ends. `covered` then
    // notes whether a mask is back while the dispatch is being confirmed.
    if (address.includes('/delivery/confirm/')) covered.push(isLoading.value)
    else {
      changePage({ key: 'chat', isBrowser: false })
      endLoading()
    }
    return Response.json({ errno: 1, data: true })
  })
  await pending.answer(dispatch, 1)
  expect([covered, left()]).toEqual([[false], [7]])
})

test('what another phone has dealt with goes', async () => {
  // The confirm request has no entry, so it is refused and the list is loaded again, this time
  // without the dispatch.
  answers = { '/message/index/': [notice] }
  await pending.answer(dispatch, 1)
  // `fail` doesn't wait for the reload, so the test has to.
  await vi.waitFor(() => expect(left()).toEqual([7]))
})

test.each([
  [0, [API_ROOT]],
  [1, [API_ROOT, API_ELEME]],
])('all are dismissed where the merchant has orders (is_eleme %s)', async (is_eleme, roots) => {
  useSettingStore().setSetting({ is_eleme, simple_show: 0 })
  const dismissed = pending.dismissAll()
  expect(calls).toEqual([])
  dialogs[0]!.buttons.at(-1)!.tap()
  await dismissed
  // The roots are cleared one after another, so with `is_eleme` 1 API_ROOT comes before API_ELEME.
  expect(calls.map(([url]) => url)).toEqual(roots.map((root) => `${root}/message/clear/`))
  expect(left()).toEqual([])
})
