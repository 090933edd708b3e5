import { createApp, defineComponent, h, KeepAlive, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { createRouter, createWebHashHistory, RouterView, type RouteLocationMatched } from 'vue-router'
import { addLayer } from '@/utils/layers'
import { $toast, toast } from '@/utils/toast'
import { holdBackWhile, useBack, useBackTo } from './useBack'
import { useSubmit } from './useSubmit'

test('a second tap sends nothing from a page that is about to be left', async () => {
  const router = createRouter({ history: createWebHashHistory(), routes: [{ path: '/', component: {} }] })
  const send = vi.fn(async () => {})
  let save = async () => {}
  createApp({
    setup() {
      const back = useBack()
      const { submit } = useSubmit()
      save = () => submit(() => send().then(() => void back()))
      return () => null
    },
  })
    .use(router)
    .mount(document.createElement('div'))
  history.replaceState({ position: 1, back: '/' }, '')
  vi.spyOn(router, 'go').mockReturnValue()
  await save()
  await save()
  expect(send).toHaveBeenCalledOnce()
  await router.push('/')
  await save()
  expect(send).toHaveBeenCalledTimes(2)
})

test.each([false, true])(
  'a late answer does not leave the next page too (page cached: %s)',
  async (isCached) => {
    let back = () => {}
    const form = defineComponent({
      setup() {
        back = useBack()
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
    expect(step).toHaveBeenCalledOnce()

    // A page that has waited behind the next one ends now. Otherwise its request could be sent again from there.
    const isBack = new Promise((resolve) => router.afterEach(resolve))
    history.back()
    await isBack
    await nextTick()
    expect(step).toHaveBeenCalledTimes(isCached ? 2 : 1)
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
    expect(step).not.toHaveBeenCalled()
    if (steps) settle.fails()
    else settle.comes()
    await way
    expect(step).toHaveBeenCalledTimes(steps)
  },
)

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
  history.replaceState({ position: pages, back: pages ? '/before' : null }, '')
  createApp({ setup: () => void useBack(steps)() })
    .use(router)
    .mount(document.createElement('div'))
  expect(taken).toEqual([way])
})

test.each([
  ['/list?tab=2', 'back'],
  ['/', 'list'],
  [null, 'list'],
])('to the list from a form opened on %s: %s', async (before, way) => {
  const routes = ['/', '/list'].map((path) => ({ path, name: path.slice(1) || 'main', component: {} }))
  const router = createRouter({ history: createWebHashHistory(), routes })
  const taken: unknown[] = []
  vi.spyOn(router, 'back').mockImplementation(() => void taken.push('back'))
  vi.spyOn(router, 'replace').mockImplementation(async (to) => void taken.push((to as { name: string }).name))
  history.replaceState({ back: before }, '')
  createApp({ setup: () => void useBackTo('list')() })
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
    const isDone = new Promise((resolve) => router.afterEach(resolve))
    history.back()
    await isDone
    return [router.currentRoute.value.path, toast.value?.text]
  }

  const warned = ['/form', '正在提交，再按一次返回']
  const answer = addLayer({ leave() {} })
  // In the client, `src/router/index.ts` would close the question and keep the page; this test has its own router.
  expect(await stepBack()).toEqual(['/', undefined])
  answer()
  await router.push('/form')
  expect(await stepBack()).toEqual(warned)
  expect(await stepBack()).toEqual(['/', undefined])
})
