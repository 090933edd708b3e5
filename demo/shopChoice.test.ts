/*
 * Mounts pages with a choice of online shops inside a small router and checks the choice after the
 * user has been away. KeepAlive holds the page while another route is on show, so coming back
 * wakes the old instance with its ticks and does not build a new one. The merchant's shops or the
 * back end's answers change in between, and the tests read the result from the document as a user
 * would see it.
 */
import { createPinia } from 'pinia'
import { createApp, h, KeepAlive, type App, type Component } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import ShopsSelector from '@/pages/goods/goods/batch/updatePrice/ShopsSelector.vue'
import Import from '@/pages/goods/goods/list/import.vue'
import { unbindShop } from './channelBinding'
import { tasksOf } from './goodsTasks'
import { toast } from '@/utils/toast'
import { onlineName } from './shops'
import { startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
let app: App
let router: Router
beforeEach(async () => {
  world = await startDemo()
  merchant = world.merchants[0]!
})
afterEach(() => app.unmount())

async function open(component: Component) {
  const routes = [
    { path: '/', component },
    ...['channel', 'goodsList'].map((name) => ({
      path: `/${name}`,
      name,
      component: { render: () => null },
    })),
  ]
  router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/')
  // The KeepAlive wraps whatever the route shows. Without it a page would start afresh on return,
  // and stale ticks could not be tested.
  const pages = ({ Component: page }: { Component: Component }) => h(KeepAlive, () => h(page))
  app = createApp(() => h(RouterView, null, { default: pages })).use(router)
  app.use(createPinia()).mount(document.body)
}

const shows = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text), 3000)
const ticked = () =>
  [...document.querySelectorAll('[aria-checked=true]')].map(({ textContent }) => textContent)
const tap = (text: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === text)!.click()

/** The user opens another page and comes back. Meanwhile something happens. */
async function lookAway(meanwhile: () => void) {
  await router.push('/channel')
  meanwhile()
  router.back()
  // router.back() returns before the navigation is done, so the path is awaited first.
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
  // Meanwhile the page loads its data again.
  await new Promise((resolve) => setTimeout(resolve, 100))
}

test.each([
  ['an import', Import],
  ['a change of prices', ShopsSelector],
])('whoever has to bind a shop for %s finds it there on the way back', async (_what, page) => {
  // splice(0) empties the merchant's list and hands over its former shops; the first is bound
  // again while the user is away.
  const [shop] = merchant.channels.splice(0)
  await open(page)
  await shows('暂无线上店铺')
  await lookAway(() => merchant.channels.push(shop!))
  await shows(onlineName(merchant, shop!))
})

test('goods are taken over only from shops that are seen ticked', async () => {
  const [gone, stays] = merchant.channels.map((shop) => onlineName(merchant, shop)) as [string, string]
  const { length } = tasksOf(merchant)
  await open(Import)
  await shows(gone)
  tap(gone)
  // The ticked shop vanishes while the page sleeps. Its tick must go too, or the import would
  // start for a shop that the user no longer sees.
  await lookAway(() => unbindShop(merchant, merchant.channels[0]!))
  expect(ticked()).toEqual([])
  tap('开始导入')
  await vi.waitFor(() => expect(toast.value?.text).toBe('至少选择一个'))

  tap(stays)
  // This time the reload gets no answer. That says nothing about the shop, so the tick has to
  // survive and the import adds one task.
  await lookAway(() => world.faults.push({ path: '/channel/group/', lost: true, times: 1 }))
  expect(ticked()).toContain(stays)
  tap('开始导入')
  await vi.waitFor(() => expect(tasksOf(merchant)).toHaveLength(length + 1))
})
