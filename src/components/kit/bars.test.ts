/*
 * Mounts the navigation bar, the tab bar and the tab strip with a real router and taps their
 * buttons. Spies on the router tell whether a tap replaces the address, adds to the history or
 * goes back. For the busy state a guard holds navigations open, so that a test decides when each
 * one arrives or fails.
 */
import { createApp, h, nextTick, reactive, type Component } from 'vue'
import { createPinia } from 'pinia'
import { createRouter, createWebHashHistory } from 'vue-router'
import { afterEach, expect, test, vi } from 'vitest'
import { useImStore } from '@/store/modules/im'
import QvrNavbar from './QvrNavbar.vue'
import QvrTabbar from './QvrTabbar.vue'
import QvrTabs from './QvrTabs.vue'

async function mount(component: Component, props: Record<string, unknown>, path = '/') {
  const names = {
    '/': 'orderIndex',
    '/order/detail': 'orderDetail',
    '/goods/form': 'goodsForm',
    '/pick/list': 'pick',
  }
  // The bars depend on route names and paths, not on pages, so an empty component is enough.
  const routes = Object.entries(names).map(([path, name]) => ({ path, name, component: {} }))
  const router = createRouter({ history: createWebHashHistory(), routes })
  const root = document.createElement('div')
  const app = createApp(() => h(component, props))
    .use(createPinia())
    .use(router)
  // Replacing adds no history entry, so the bar sees a page as if it had been opened by a link.
  // This is done before mounting, so the first drawing already has the right route.
  await router.replace(path)
  app.mount(root)
  const buttons = () => [...root.querySelectorAll('button')]
  return { app, root, router, buttons }
}
afterEach(() => vi.restoreAllMocks())

test('a page opened by a link leads back to the orders, any other one step back', async () => {
  const onBack = vi.fn()
  const { router, buttons } = await mount(QvrNavbar, { onBack }, '/order/detail')
  const replace = vi.spyOn(router, 'replace')
  // Going back is only recorded; the page stays where it is.
  const back = vi.spyOn(router, 'go').mockImplementation(() => {})
  buttons()[0]!.click()
  expect(replace).toHaveBeenCalledExactlyOnceWith('/')
  await router.push('/order/detail')
  // Now there is an entry to go back to, so the same button takes one step back instead of
  // replacing the address.
  await router.push('/pick/list')
  buttons()[0]!.click()
  expect(back).toHaveBeenCalledOnce()
  expect(onBack).toHaveBeenCalledTimes(2)
})

test('the goods form decides itself whether to leave', async () => {
  const events = { onBack: vi.fn(), onDetermine: vi.fn() }
  const { router, buttons } = await mount(QvrNavbar, events, '/goods/form')
  buttons()[0]!.click()
  await nextTick()
  expect(router.currentRoute.value.name).toBe('goodsForm')
  // The form gets `determine` in place of `back`, and the route stays until it acts.
  expect(events.onDetermine).toHaveBeenCalledOnce()
  expect(events.onBack).not.toHaveBeenCalled()
})

test('the tab bar counts what waits, and only picking adds to the history', async () => {
  const tab = { icon: 'order-o', icon_active: 'order', dot: false, badge_field: '', is_show: true }
  const items = [
    { ...tab, name: '订单', field: 'order', path: '/', badge_field: 'unread' },
    { ...tab, name: '拣货', field: 'pick', path: '/pick/list' },
    { ...tab, name: '数据', field: 'report', path: '/report', is_show: false },
  ]
  const { root, router, buttons } = await mount(QvrTabbar, { items }, '/?type=wait')
  const badge = async (unread?: number) => {
    useImStore().notifyData = { unread }
    await nextTick()
    return root.querySelector('.badge')?.textContent
  }
  // A missing count and 0 both draw no badge; 99 is the last number shown as it is, and 100
  // becomes 99+.
  expect([await badge(), await badge(0), await badge(99), await badge(100)]).toEqual([
    undefined,
    undefined,
    '99',
    '99+',
  ])

  const replace = vi.spyOn(router, 'replace')
  expect(buttons()).toHaveLength(2)
  buttons()[0]!.click()
  // The address is `/?type=wait`. Replacing it with `/` would lose the query.
  expect(replace, 'the tab on show keeps its address').not.toHaveBeenCalled()
  await router.push('/order/detail')
  const push = vi.spyOn(router, 'push')
  // From the detail page neither tab is on show: the orders replace the address, while picking is
  // pushed so that one can return from it.
  for (const button of buttons()) button.click()
  expect(replace).toHaveBeenCalledExactlyOnceWith('/')
  expect(push).toHaveBeenCalledExactlyOnceWith('/pick/list')
})

test('a tapped tab is busy until its page, another one or nothing more comes', async () => {
  const tab = { icon: 'order-o', icon_active: 'order', dot: false, badge_field: '', is_show: true }
  const items = [
    { ...tab, name: '订单', field: 'order', path: '/' },
    { ...tab, name: '拣货', field: 'pick', path: '/pick/list' },
    { ...tab, name: '商品', field: 'goods', path: '/goods/form' },
  ]
  const { app, root, router, buttons } = await mount(QvrTabbar, { items }, '/?type=wait')
  const [orders, pick, goods] = buttons()
  const code: Record<string, { come: () => void; fail: (error: Error) => void }> = {}
  // Each navigation waits here until the test calls `come` or `fail` for its path. The guard is
  // added after mounting, so the first page isn't held.
  router.beforeResolve(({ path }) => new Promise<void>((come, fail) => (code[path] = { come, fail })))
  // Returns the address on show followed by the names of all busy tabs, once pending promises have
  // been handled.
  const state = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    const busy = [...root.querySelectorAll('[aria-busy=true]')].map((each) => each.textContent!.trim())
    return [router.currentRoute.value.fullPath, ...busy]
  }

  // The second tap on the same tab must neither end its busy state nor mark another one.
  pick!.click()
  pick!.click()
  expect(await state()).toEqual(['/?type=wait', '拣货'])
  // Tapping the tab on show gives up the pending page, so no tab is busy and the address keeps its
  // query.
  orders!.click()
  expect(await state(), 'whoever stays').toEqual(['/?type=wait'])
  pick!.click()
  await state()
  // A navigation from elsewhere overtakes the tapped one. Its target is no tab, so nothing is busy
  // although it is still on its way.
  void router.push('/order/detail')
  expect(await state(), 'another page').toEqual(['/?type=wait'])
  code['/order/detail']!.come()
  expect(await state()).toEqual(['/order/detail'])

  const onError = (app.config.errorHandler = vi.fn())
  // With a listener of its own the router doesn't log the error to the console.
  router.onError(() => {})
  goods!.click()
  expect(await state()).toEqual(['/order/detail', '商品'])
  code['/goods/form']!.fail(new Error('lost on the way'))
  expect(await state(), 'a failure').toEqual(['/order/detail'])
  // The busy state ends with a failure, but the error isn't swallowed: it reaches the app's error
  // handler.
  expect(onError).toHaveBeenCalledOnce()

  pick!.click()
  goods!.click()
  await state()
  // The first tap has been overtaken by the second. Its late arrival must neither change the page
  // nor end the busy state of the other tab.
  code['/pick/list']!.come()
  expect(await state(), 'the last tap').toEqual(['/order/detail', '商品'])
  code['/goods/form']!.come()
  expect(await state()).toEqual(['/goods/form'])
})

test('the strip reports a tap on another tab once, and nothing else', async () => {
  const events: unknown[][] = []
  const log =
    (name: string) =>
    (...args: unknown[]) =>
      events.push([name, args[0]])
  const options = [{ name: '全部' }, { name: '异常' }, {}]
  const listeners = { onInput: log('input'), onChange: log('change'), onChangeTabs: log('changeTabs') }
  const { buttons } = await mount(QvrTabs, { options, ...listeners })
  // Index 0 is chosen from the start, index 2 has no name, and the second tap on 1 hits the chosen
  // tab. Only the first tap on 1 reports, with one event of each kind: `input` carries the index,
  // the other two the option.
  for (const index of [0, 2, 1, 1]) buttons()[index]!.click()
  expect(events).toEqual([
    ['input', 1],
    ['change', options[1]],
    ['changeTabs', options[1]],
  ])
})

test('the chosen tab of the strip stays when the options are renewed', async () => {
  const props = reactive({ options: [{ name: '全部 3' }, { name: '异常 1' }] })
  const { root, buttons } = await mount(QvrTabs, props)
  const active = () => root.querySelector('.active')?.textContent
  buttons()[1]!.click()
  // The names change along with the objects, so position is all that the old and the new choice
  // share.
  props.options = [{ name: '全部 2' }, { name: '异常 0' }]
  await nextTick()
  expect(active()).toBe('异常 0')
})
