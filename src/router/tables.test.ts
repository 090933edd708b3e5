/*
 * Checks the merged route tables and the way `addHome` adds them step by step. The static checks
 * look at `records` and at the source text of the modules; the others navigate in memory with
 * routers whose pages are replaced by empty components, so redirects and guards run without
 * loading a page.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, type RouteRecordRaw } from 'vue-router'
import { $api } from '@/api'
import { localStorage } from '@/utils/storage'
import { addHome, records } from './tables'

/**
 * Parents stay in the result beside their children, so both take part in the checks for
 * duplicates.
 */
const flatten = (list: readonly RouteRecordRaw[]): RouteRecordRaw[] =>
  list.flatMap((record) => [record, ...flatten(record.children ?? [])])

const all = flatten(records)

/** The real tables without their pages. */
const bare = (list: readonly RouteRecordRaw[]): RouteRecordRaw[] =>
  list.map((record) => ({
    ...record,
    component: record.redirect && !record.children ? undefined : {},
    children: record.children && bare(record.children),
  })) as RouteRecordRaw[]

async function open(path: string) {
  // A new router for each call, so no earlier navigation influences where this one ends.
  const router = createRouter({ history: createMemoryHistory(), routes: bare(records) })
  await router.push(path)
  return router.currentRoute.value
}

beforeEach(() => globalThis.localStorage.clear())

test('every page has a path and a name of its own', () => {
  // Records without a name, such as the catch-all, are dropped here; otherwise they would count as
  // duplicates of each other.
  const names = all.flatMap(({ name }) => name ?? [])
  expect(new Set(all.map(({ path }) => path))).toHaveLength(all.length)
  expect(new Set(names)).toHaveLength(names.length)
  // Children need the leading slash as well, because the router would append a relative path to
  // that of the parent.
  expect(all.filter(({ path }) => !path.startsWith('/'))).toEqual([])
})

test('every page has its file', () => {
  // The modules are read as text, because a finished record holds only a function that no longer
  // reveals its path.
  const tables = import.meta.glob<string>('./modules/*.ts', { eager: true, query: '?raw', import: 'default' })
  // Only the first argument is captured, and only in single quotes right after the parenthesis:
  // `page('stock/order/ordersubmit/selectGoods', 'stockOrderSubmit')` gives the path without the
  // need. A call written differently would escape this check.
  const named = Object.values(tables).flatMap((text) =>
    [...text.matchAll(/page\('(.+?)'/g)].map(([, path]) => path),
  )
  const files = Object.keys(import.meta.glob('../pages/**/*.vue'))
  // If the pattern stopped matching, the list would be empty and the next check would pass without
  // testing anything.
  expect(named.length).toBeGreaterThan(100)
  expect(named.filter((path) => !files.includes(`../pages/${path}.vue`))).toEqual([])
})

test.each([
  ['/printer', '/printer/ticket', ['printer', 'printerTicket']],
  ['/stock', '/stock/index', ['stock', 'stockIndex']],
  ['/order/detail', '/order/detail', ['orderIndex', 'orderDetail']],
  ['/printer/ticket/form', '/printer/ticket/form', ['printerDetail']],
  ['/setting/delivery/scan/boxBind', '/error/404', ['error404']],
])('%s shows %s', async (path, shown, names) => {
  const route = await open(path)
  expect(route.path).toBe(shown)
  // `matched` runs from the outermost record to the innermost, which shows whether a page is
  // nested.
  expect(route.matched.map(({ name }) => name)).toEqual(names)
})

test('the other pages follow the order list, also behind a page that already stands, or come with the first tap', async () => {
  const start = () => {
    const boot = { path: '/:rest(.*)*', name: 'boot', component: {} }
    return createRouter({ history: createMemoryHistory(), routes: [boot] })
  }
  const router = start()
  await router.push('/login')
  addHome(router)
  // The remaining routes wait until the router is ready and the page is drawn, or a second has
  // passed.
  expect(router.hasRoute('orderSearch')).toBe(false)
  await vi.waitFor(() => expect(router.hasRoute('orderSearch')).toBe(true))

  // This router never navigates, so it never becomes ready: only the tap can add its routes. They
  // must be there as soon as the event has been dispatched, hence no waiting.
  const tapped = start()
  addHome(tapped)
  window.dispatchEvent(new Event('pointerdown'))
  expect(tapped.resolve({ name: 'orderSearch' }).path).toBe('/order/search')
  expect(tapped.hasRoute('boot')).toBe(false)
})

test.each([
  ['/goods/list', '/goods/guide', 'goodsCache', 'guide'],
  ['/pick/list', '/pick/guide', 'orderPickCache', 'guide'],
  ['/plugin/reviews/list', '/plugin/reviews/guide', 'reviewsCache', 'guide'],
])('%s leads to %s until the guide has left its mark', async (path, guide, record, mark) => {
  expect((await open(path)).path).toBe(guide)
  // A stored 0 counts like a missing mark; only the 1 below opens the page itself.
  localStorage(record, { [mark]: 0 })
  expect((await open(path)).path).toBe(guide)
  localStorage(record, { [mark]: 1 })
  expect((await open(path)).path).toBe(path)
})

test('the production assistant opens its guide while it is switched off; the service is asked if the phone doesn’t know', async () => {
  setActivePinia(createPinia())
  const ask = vi.spyOn($api, 'call').mockResolvedValue({ data: { is_open_make: 1 } })
  localStorage('makeConfig', { isOpen: false })
  expect((await open('/make/index')).path).toBe('/make/guide')
  // A stored `isOpen` of false is enough to decide, without a request.
  expect(ask).not.toHaveBeenCalled()
  localStorage('makeConfig', {})
  expect((await open('/make/index')).path).toBe('/make/index')
})
