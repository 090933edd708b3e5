/*
 * Drives the queue of suggestions with a real router and real stores on a faked clock. `push`
 * hands in a notice, `router.push` changes the page, and `after` lets time pass and returns what
 * was requested meanwhile. The faked `fetch` notes the `msg_id` in each address, so a notice
 * counts as shown once its text is asked for.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { resetMerchant } from '@/store/session'
import { useAppStore } from '@/store/modules/app'
import type { SuggestNotice } from '@/types/app'
import { useSuggestionQueue } from './suggestions'

let router: Router
let queue: ReturnType<typeof useSuggestionQueue>
/** The `msg_id` of each notice whose text was requested. */
let shown: string[]

/**
 * In seconds, as the queue compares `expire_time` with `Date.now() / 1000`. A negative number
 * gives a notice that is already over.
 */
const inMinutes = (minutes: number) => Math.round(Date.now() / 1000) + minutes * 60
const push = (msg_id: string, more: Partial<SuggestNotice> = {}) =>
  queue.receive({ event: 'TIPS', msg_id, path: '*', expire_time: inMinutes(10), ...more })

async function after(time: number) {
  await vi.advanceTimersByTimeAsync(time)
  // Emptying the list lets each call return only what is new.
  return shown.splice(0)
}

beforeEach(async () => {
  vi.useFakeTimers()
  shown = []
  vi.stubGlobal('fetch', async (address: string) => {
    shown.push(new URL(address).searchParams.get('msg_id')!)
    return Response.json({ errno: 1, data: { simple_title: '开启一键发单' } })
  })
  router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component: {} }],
  })
  queue = createApp({}).use(createPinia()).use(router).runWithContext(useSuggestionQueue)
  await router.push('/')
})
afterEach(() => void vi.useRealTimers())

test.each([['*'], [''], [undefined], ['orderIndex']])(
  'a notice for every page (%o) shows after its delay',
  async (path) => {
    push('1', { path, delay_time: 500 })
    expect(await after(499)).toEqual([])
    expect(await after(1)).toEqual(['1'])
    expect(useAppStore().suggestTips.simple_title).toBe('开启一键发单')
  },
)

test('what ends first is shown first, and nothing that is over', async () => {
  push('soon', { path: '/my', expire_time: inMinutes(1) })
  push('later', { path: '/my' })
  push('over', { path: '*', expire_time: inMinutes(-1) })
  expect(await after(0)).toEqual([])
  await router.push('/my')
  expect(await after(0)).toEqual(['soon'])

  // `inMinutes` may round up by half a second, so 61 seconds are surely past the end of `soon`.
  await after(61_000)
  await router.push('/')
  await router.push('/my')
  expect(await after(0)).toEqual(['later'])
})

test('a notice for a page waits until the user has come there and stayed', async () => {
  push('my', { path: '/MY', delay_time: 2000 })
  expect(await after(5000)).toEqual([])
  // The whole address is compared, in lower case: `/MY` fits `/my`, but `/my?tab=1` is another
  // page.
  await router.push('/my?tab=1')
  expect(await after(5000)).toEqual([])
  await router.push('/my')
  await after(1999)
  // Leaving after 1999 ms clears the timer, and the next visit starts the two seconds anew.
  await router.push('/report')
  expect(await after(5000)).toEqual([])
  await router.push('/my')
  expect(await after(2000)).toEqual(['my'])
})

test('a notice for a page stays away from another', async () => {
  push('my', { path: '/my', delay_time: 500 })
  push('other', { path: '/', delay_time: 500 })
  await router.push('/my')
  // The back key only closes a sheet, and the page stays.
  const end = router.beforeEach(() => false)
  // The refused navigation reaches `afterEach` as a failure, which must leave the timer for `/my`
  // running.
  await router.push('/')
  end()
  expect(await after(500)).toEqual(['my'])
  expect(useAppStore().suggestTips.notice?.msg_id).toBe('my')

  // The user leaves before the text has arrived.
  useAppStore().setShowTips(false)
  // Holds the answer back until the test calls `answer`, so that the page can change between
  // request and text.
  let answer = () => {}
  vi.stubGlobal(
    'fetch',
    () => new Promise((resolve) => (answer = () => resolve(Response.json({ errno: 1, data: {} })))),
  )
  await router.push('/')
  await after(500)
  await router.push('/report')
  answer()
  await after(0)
  expect(useAppStore().showTips).toBe(false)
})

test('a notice for every page hides none for a page', async () => {
  // It ends first and so leads the queue, but on `/my` only a notice with that very path is looked
  // for.
  push('all', { expire_time: inMinutes(1) })
  push('my', { path: '/my' })
  await after(0)
  await router.push('/my')
  expect(await after(0)).toEqual(['my'])
})

test('what waited for one login is not shown in the next', async () => {
  push('1', { delay_time: 500 })
  // The timer still runs, but it picks from the queue only when it is due, and by then the notice
  // is gone.
  resetMerchant()
  expect(await after(500)).toEqual([])
})
