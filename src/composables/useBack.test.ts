/*
 * Tests how a page is left: after a request, by a button, by the back icon and by the browser's
 * own step back. Each test mounts a small app with its own router on the hash history. The code of
 * the next page arrives only when the test lets it, or `router.go` is replaced, so a navigation
 * can be caught while it is pending. The tests then count requests, loads and steps. Toasts, the
 * current page of `changePage` and the browser history outlive a single test, hence the calls that
 * set them first.
 */
import { createApp, defineComponent, h, KeepAlive, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import {
  createRouter,
  createWebHashHistory,
  RouterView,
  useRouter,
  type RouteLocationMatched,
} from 'vue-router'
import { addLayer, changePage } from '@/utils/layers'
import { wait } from '@/utils/timing'
import { $toast, toast } from '@/utils/toast'
import { holdBackWhile, useBack, useBackIcon, usePageEnd } from './useBack'
import { useSubmit } from './useSubmit'

/** A form that stays alive behind other pages. The code of these comes, or fails to, when the test says so. */
async function openForm(end?: () => unknown) {
  const send = vi.fn(async () => {})
  // Placeholders until `setup` overwrites them. Call them through `taps`: a function taken out
  // before the form is mounted would do nothing.
  const taps = { save: async () => {}, leave: () => {}, other: async (_send: () => Promise<unknown>) => {} }
  const form = {
    setup() {
      const router = useRouter()
      // The `catch` makes a failed navigation resolve like a successful one, so the page end can't
      // tell from this promise that the user is still here.
      const showList = () => router.replace('/list').catch(() => {})
      const finish = usePageEnd(end ?? showList)
      const { submit } = useSubmit()
      const save = () => submit(() => send().then(() => void finish()))
      // `leave` ends the page without sending, and `other` has a `useSubmit` of its own. The tests
      // use them to tell what belongs to one button from what belongs to the page.
      Object.assign(taps, { save, leave: usePageEnd(showList), other: useSubmit().submit })
      return () => h('form')
    },
  }
  const code: Record<'list' | 'chat', { comes(): void; fails(): void }[]> = { list: [], chat: [] }
  const late = (name: keyof typeof code) => () =>
    new Promise<object>((resolve, reject) => {
      const comes = () => resolve({ render: () => null })
      // Each attempt to load adds an entry, so `code.list[1]` is the second attempt. The router
      // asks again after a failure, but keeps a component once it has come.
      code[name].push({ comes, fails: () => reject(new Error('offline')) })
    })
  const routes = [
    { path: '/', component: form },
    { path: '/list', component: late('list') },
    { path: '/chat', component: late('chat') },
  ]
  const router = createRouter({ history: createWebHashHistory(), routes })
  // Without a handler the router would log the failures that these tests cause on purpose.
  router.onError(() => {})
  // `KeepAlive` keeps the same form instance behind the other pages, so what it knows about its
  // request survives until the user returns.
  const shown = ({ Component }: { Component: RouteLocationMatched }) => h(KeepAlive, () => Component)
  createApp({ render: () => h(RouterView, null, { default: shown }) })
    .use(router)
    .mount(document.createElement('div'))
  await router.push('/')
  const isAt = (path: string) => vi.waitFor(() => expect(router.currentRoute.value.path).toBe(path))
  const isAsked = (name: keyof typeof code, times: number) =>
    vi.waitFor(() => expect(code[name]).toHaveLength(times))
  return { router, send, taps, code, isAt, isAsked }
}
/**
 * A timer runs after the promise callbacks that are already due, so a failure has been dealt with
 * by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

test('a page that has sent its request only leaves, also if that fails at first', async () => {
  const { send, taps, code, isAt, isAsked } = await openForm()
  await taps.save()
  await isAsked('list', 1)
  await taps.save()
  code.list[0]!.fails()
  await settled()
  // The tap during the load started nothing, neither a request nor a second navigation.
  expect(code.list).toHaveLength(1)
  const sendOther = vi.fn(async () => {})
  await taps.other(sendOther)
  // The lock is that of one `useSubmit`: another button of the same page can still send.
  expect(sendOther).toHaveBeenCalledOnce()
  await taps.save()
  // The form may have been edited since the request, so the user is told that this tap only
  // leaves.
  expect(toast.value?.text).toBe('已提交，之后的修改未保存')
  await isAsked('list', 2)
  await taps.save()
  taps.leave()
  await taps.save()
  code.list[1]!.comes()
  await isAt('/list')
  expect(send).toHaveBeenCalledOnce()
})

test('a page that has sent its request says so as long as the next one loads', async () => {
  const { taps, code, isAt, isAsked } = await openForm()
  const says = (text?: string) => vi.waitFor(() => expect(toast.value?.text).toBe(text))
  // An earlier test may have left a toast, which would make the first check fail.
  $toast.close()
  await taps.save()
  await isAsked('list', 1)
  await says()
  // The text comes only after a moment, as the check before it still finds no toast.
  await says('已提交，页面加载中...')
  code.list[0]!.fails()
  await says()
  // Who leaves by another button may have changed something that isn't saved.
  taps.leave()
  await isAsked('list', 2)
  // `waitFor` passes as soon as there is no toast, so without this pause a late one would go
  // unnoticed.
  await wait(300)
  await says()
  code.list[1]!.comes()
  await isAt('/list')
})

test.each([
  ['the next one comes at once', 'save', 0],
  ['it has sent nothing', 'leave', 300],
] as const)('a page that is left says nothing if %s', async (_why, button, delay) => {
  const { taps, code, isAsked } = await openForm()
  $toast.close()
  await taps[button]()
  await isAsked('list', 1)
  await wait(delay)
  expect(toast.value).toBeUndefined()
  code.list[0]!.comes()
  // Catches a toast whose timer was still running when the next page came.
  await wait(300)
  expect(toast.value).toBeUndefined()
})

test('a page that is left for another one before it has ended does so on return', async () => {
  const { router, send, taps, code, isAt, isAsked } = await openForm()
  await taps.save()
  await isAsked('list', 1)
  void router.push('/chat')
  await isAsked('chat', 1)
  // The first navigation was replaced, so its failure means nothing.
  code.list[0]!.fails()
  await settled()
  // The chat is still loading. This tap must not send again, though the page's own way out has
  // been given up.
  await taps.save()
  code.chat[0]!.comes()
  await isAt('/chat')
  router.back()
  await isAt('/')
  // Nobody has tapped since the return: the page resumes its end by itself and asks for the list
  // again.
  await isAsked('list', 2)
  await taps.save()
  code.list[1]!.fails()
  await settled()
  await taps.save()
  await isAsked('list', 3)
  code.list[2]!.comes()
  await isAt('/list')
  expect(send).toHaveBeenCalledOnce()
})

test('the next page, come late, does not take the user away from another one', async () => {
  const { router, taps, code, isAt, isAsked } = await openForm()
  await taps.save()
  await isAsked('list', 1)
  void router.push('/chat')
  await isAsked('chat', 1)
  // The list's code arrives after the user has chosen the chat, so it must not open the list.
  code.list[0]!.comes()
  await settled()
  code.chat[0]!.comes()
  await isAt('/chat')
  router.back()
  // The form ends on return. No second load has to be answered, because the router has kept the
  // list's component.
  await isAt('/list')
})

test('a button that several pages share sends from the next one', async () => {
  const { send, taps, code, isAt, isAsked } = await openForm()
  await taps.save()
  await isAsked('list', 1)
  code.list[0]!.fails()
  await settled()
  // Stands for a next page that shows the same button. On the old page this tap would only leave;
  // here it has to send.
  changePage({ key: 'next', isBrowser: false })
  await taps.save()
  expect(send).toHaveBeenCalledTimes(2)
  await isAsked('list', 2)
  code.list[1]!.comes()
  await isAt('/list')
})

test('a page that could not be left sends again if it had sent nothing', async () => {
  const { send, taps, code, isAt, isAsked } = await openForm()
  taps.leave()
  await isAsked('list', 1)
  // Leaving is under way, so nothing is sent, although this page has never sent anything.
  await taps.save()
  expect(send).not.toHaveBeenCalled()
  code.list[0]!.fails()
  await settled()
  await taps.save()
  expect(send).toHaveBeenCalledOnce()
  await isAsked('list', 2)
  code.list[1]!.comes()
  await isAt('/list')
})

test('what another button has sent meanwhile does not count as saved', async () => {
  const { send, taps, code, isAt, isAsked } = await openForm()
  let answer = () => {}
  const sending = taps.other(() => new Promise<void>((resolve) => (answer = resolve)))
  taps.leave()
  await isAsked('list', 1)
  // The other button's answer arrives while the page is being left. It says nothing about the
  // fields that `save` sends, so `save` must still send them once leaving has failed.
  answer()
  await sending
  code.list[0]!.fails()
  await settled()
  await taps.save()
  expect(send).toHaveBeenCalledOnce()
  await isAsked('list', 2)
  code.list[1]!.comes()
  await isAt('/list')
})

test('a page whose last question is closed can be used again', async () => {
  let close = () => {}
  // The page end stays pending like an open dialog, and `close` rejects it as a cancelled one
  // would.
  const { send, taps } = await openForm(() => new Promise((_, reject) => (close = () => reject('cancel'))))
  await taps.save()
  await taps.save()
  expect(send).toHaveBeenCalledOnce()
  close()
  await settled()
  await taps.save()
  // The user chose to stay, so the form counts as in use again and the next tap is a new request.
  expect(send).toHaveBeenCalledTimes(2)
  close()
})

test('a page that could not be left after its last question only leaves', async () => {
  let answer = () => {}
  let leave = () => {}
  const { send, taps, code, isAt, isAsked } = await openForm(async () => {
    await new Promise<void>((resolve) => (answer = resolve))
    leave()
  })
  // `taps.leave` exists only once the form is mounted, so the end given to `openForm` has to reach
  // it through this variable.
  leave = taps.leave
  await taps.save()
  answer()
  await isAsked('list', 1)
  await taps.save()
  code.list[0]!.fails()
  await settled()
  await taps.save()
  // `answer` isn't called a second time, so this tap repeats the leaving without asking the
  // question again.
  await isAsked('list', 2)
  code.list[1]!.comes()
  await isAt('/list')
  expect(send).toHaveBeenCalledOnce()
})

test('a step back that is about to begin lets nothing more be sent until another page is open', async () => {
  const send = vi.fn(async () => {})
  let save = async () => {}
  const form = {
    setup() {
      const back = useBack()
      const { submit } = useSubmit()
      save = () => submit(() => send().then(() => void back()))
      return () => null
    },
  }
  const routes = [
    { path: '/', component: form },
    { path: '/list', component: { render: () => null } },
  ]
  const router = createRouter({ history: createWebHashHistory(), routes })
  createApp(RouterView).use(router).mount(document.createElement('div'))
  await router.push('/')
  // The router keeps its place in `history.state`. This makes the form look as if one page lay
  // before it, so that `back` takes a step.
  history.replaceState({ position: 1, back: '/' }, '')
  // The step is asked for but never happens, which keeps the test in the gap before the navigation
  // begins.
  vi.spyOn(router, 'go').mockReturnValue()
  await save()
  await save()
  expect(send).toHaveBeenCalledOnce()
  await router.push('/list')
  // The router has moved to another page, so sending is possible again.
  await useSubmit().submit(send)
  expect(send).toHaveBeenCalledTimes(2)
})

test.each([
  ['a late answer', false, false, 1],
  ['a late answer', false, true, 2],
  ['a second tap on the back icon', true, false, 1],
  ['a second tap on the back icon', true, true, 1],
])(
  '%s does not leave the next page too (tapped: %s, page cached: %s)',
  async (_what, isTapped, isCached, steps) => {
    let back = () => {}
    const form = defineComponent({
      setup() {
        back = useBack(1, isTapped)
        return () => h('form')
      },
    })
    const router = createRouter({
      history: createWebHashHistory(),
      routes: [
        { path: '/', component: { render: () => h('ul') } },
        { path: '/form', component: form },
      ],
    })
    const shown = ({ Component }: { Component: RouteLocationMatched }) =>
      isCached ? h(KeepAlive, () => Component) : Component
    createApp({ render: () => h(RouterView, null, { default: shown }) })
      .use(router)
      .mount(document.createElement('div'))
    const step = vi.spyOn(router, 'go').mockReturnValue()

    await router.push('/')
    await router.push('/form')
    back()
    expect(step).toHaveBeenCalledOnce()
    await router.push('/')
    back()
    // The form is no longer shown, so a second step from here would leave the wrong page.
    expect(step).toHaveBeenCalledOnce()

    // A page that has waited behind the next one ends now. Otherwise its request could be sent again from there.
    const isBack = new Promise((resolve) => router.afterEach(resolve))
    // The browser's own step is used, since `router.go` is replaced. `isBack` listens before it,
    // because the navigation begins later.
    history.back()
    await isBack
    await nextTick()
    // Only a cached form with a late answer makes up for the step it was refused, so 1 + 1 = 2.
    // Without the cache the form is a new one, and a second tap on the icon is dropped for good.
    expect(step).toHaveBeenCalledTimes(steps)
  },
)

test.each([
  ['comes', 0],
  ['never comes', 1],
])(
  'an answer does not call the user back while the next page is still loading, and %s',
  async (_how, steps) => {
    let back = () => {}
    const form = { setup: () => ((back = useBack()), () => h('form')) }
    let settle = { comes: () => {}, fails: () => {} }
    const loading = new Promise<{ render: () => null }>((resolve, reject) => {
      settle = { comes: () => resolve({ render: () => null }), fails: () => reject(new Error('offline')) }
    })
    const routes = [
      { path: '/', component: form },
      { path: '/chat', component: () => loading },
    ]
    const router = createRouter({ history: createWebHashHistory(), routes })
    router.onError(() => {})
    createApp(RouterView).use(router).mount(document.createElement('div'))
    const step = vi.spyOn(router, 'go').mockReturnValue()
    await router.push('/')
    history.replaceState({ position: 1, back: '/' }, '')

    const way = router.push('/chat').catch(() => {})
    await nextTick()
    back()
    // The user is on the way to the chat, and a step now would call that navigation off.
    expect(step).not.toHaveBeenCalled()
    if (steps) settle.fails()
    else settle.comes()
    await way
    // If the chat opens, the held step is dropped. If it fails to load, the user is still on the
    // form and the step is taken then.
    expect(step).toHaveBeenCalledTimes(steps)
  },
)

test('the back icon works while the next page is still loading, but takes one step only', async () => {
  let back = () => {}
  const form = { setup: () => ((back = useBackIcon()), () => h('form')) }
  // Returns nothing at first, so the first visit to `/` passes at once. Later it returns a promise
  // that holds the step back halfway.
  const loads = vi.fn<() => Promise<void> | void>()
  const routes = [
    { path: '/', component: { render: () => h('ul') }, beforeEnter: () => loads() },
    { path: '/form', component: form },
    { path: '/chat', component: () => new Promise<never>(() => {}) },
  ]
  const router = createRouter({ history: createWebHashHistory(), routes })
  createApp(RouterView).use(router).mount(document.createElement('div'))
  await router.push('/')
  await router.push('/form')
  // Only watched, not replaced: the step has to really happen for the guard of `/` to run.
  const step = vi.spyOn(router, 'go')
  void router.push('/chat')
  await nextTick()
  let comes = () => {}
  loads.mockReturnValue(new Promise((resolve) => (comes = resolve)))
  back()
  await vi.waitFor(() => expect(loads).toHaveBeenCalledTimes(2))
  // The first step is still held by the guard, so this tap falls into a navigation that is already
  // going back.
  back()
  comes()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
  expect(step).toHaveBeenCalledOnce()
})

test.each([
  [1, 1, 'go -1'],
  [2, 2, 'go -2'],
  [3, 2, 'main page'],
  [1, 0, 'main page'],
])('%i steps back with %i pages before: %s', async (steps, pages, way) => {
  const router = createRouter({ history: createWebHashHistory(), routes: [{ path: '/', component: {} }] })
  const taken: string[] = []
  vi.spyOn(router, 'go').mockImplementation((delta) => void taken.push(`go ${delta}`))
  vi.spyOn(router, 'replace').mockImplementation(async () => void taken.push('main page'))
  // `position` counts the entries before this one. With 2 of them, 2 steps are possible, but 3
  // would go past the first page, so the main page is opened instead.
  history.replaceState({ position: pages, back: pages ? '/before' : null }, '')
  createApp({ setup: () => void useBack(steps)() })
    .use(router)
    .mount(document.createElement('div'))
  expect(taken).toEqual([way])
})

test('what is being sent holds up the first step back, but not one that an open question takes', async () => {
  const isSending = ref(true)
  const form = defineComponent({
    setup() {
      holdBackWhile(isSending)
      return () => h('form')
    },
  })
  const router = createRouter({
    history: createWebHashHistory(),
    routes: [
      { path: '/', component: { render: () => h('ul') } },
      { path: '/form', component: form },
    ],
  })
  createApp({ render: () => h(RouterView) })
    .use(router)
    .mount(document.createElement('div'))
  await router.push('/')
  await router.push('/form')
  async function stepBack() {
    $toast.close()
    // Set up before the step, as `afterEach` also runs for a navigation that was refused. A step
    // that is held up therefore ends the wait, too.
    const isDone = new Promise((resolve) => router.afterEach(resolve))
    history.back()
    await isDone
    return [router.currentRoute.value.path, toast.value?.text]
  }

  const warned = ['/form', '正在提交，再按一次返回']
  // An open layer stands for the question. The step is meant for it, so the warning must not use
  // that step up.
  const answer = addLayer({ leave() {} })
  // In the client, `src/router/index.ts` would close the question and keep the page; this test has its own router.
  expect(await stepBack()).toEqual(['/', undefined])
  answer()
  // The form isn't cached, so this is a new one that has not warned yet. `isSending` stays true
  // throughout, so the last step passes because it is the second, not because the request has
  // ended.
  await router.push('/form')
  expect(await stepBack()).toEqual(warned)
  expect(await stepBack()).toEqual(['/', undefined])
})
