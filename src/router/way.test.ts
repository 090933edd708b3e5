/*
 * Checks that the positions noted by `noteWay` let `useBackTo` choose between a step back and a
 * replacement. Each case walks through real history entries, starts a second router on the same
 * history as a reload would, and records which of the two calls is made.
 */
import { createApp } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createRouter, createWebHashHistory } from 'vue-router'
import { useBackTo } from '@/composables/useBack'
import { noteWay } from './way'

test.each([
  ['/goods/list?tab=2 /goods/form', 'go -1'],
  ['/ /goods/list /goods/copyBuild /goods/search?keyword=1&iscopy=true /goods/form', 'go -3'],
  ['/goods/list /goods/standardShop /goods/list /goods/form', 'go -1'],
  // The user may want to change the next goods that was found.
  ['/goods/list /goods/search?keyword=1 /goods/form', 'list'],
  ['/goods/form', 'list'],
])('to the list after %s: %s', async (way, end) => {
  // Positions count from 0 again, not from where the previous case ended. In the second case the
  // list lies at 1 and the form at 4, hence `go -3`.
  history.replaceState({ back: null, position: 0 }, '')
  const routes = [
    { path: '/goods/list', name: 'list', component: {} },
    { path: '/:rest(.*)*', component: {} },
  ]
  function start() {
    const pages = createWebHashHistory()
    onTestFinished(pages.destroy)
    noteWay(pages)
    return createRouter({ history: pages, routes })
  }
  const first = start()
  for (const page of way.split(' ')) await first.push(page)

  // All is known after a reload, too.
  const router = start()
  const taken: unknown[] = []
  // Both calls are only recorded, so the history stays where the walk left it.
  vi.spyOn(router, 'go').mockImplementation((delta) => void taken.push(`go ${delta}`))
  vi.spyOn(router, 'replace').mockImplementation(async (to) => void taken.push((to as { name: string }).name))
  createApp({ setup: () => void useBackTo('list')() })
    .use(router)
    .mount(document.createElement('div'))
  expect(taken).toEqual([end])
})
