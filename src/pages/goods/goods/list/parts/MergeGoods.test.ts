/*
 * Mounts the merge page for goods item 1 inside a memory router, with `DAL.call` replaced by
 * canned replies, and works it through real clicks and the shared `dialogs` list. Each test sets
 * `merge` to the outcome it wants before confirming. Changing `alike` alters what the next reading
 * of the list returns, while `sent` collects the fields of each merge request.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import type { GoodsItem } from '@/types/goods'
import { dialogs, endDialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import MergeGoods from './MergeGoods.vue'

/** The goods that the service finds alike. */
let alike: string[]
let merge: () => Promise<object>
const call = vi.spyOn(DAL, 'call').mockImplementation(async (path) => {
  if (path!.endsWith('/goods/merge/')) return merge()
  if (path!.endsWith('/import/category/')) return { errno: 1, data: { data: [] } }
  // Ids start at 2 because the page's own item has id 1: two names give ids 2 and 3, hence the
  // `[1, 2, 3]` expected below.
  return { errno: 1, data: { data: alike.map((name, at) => ({ id: at + 2, name })), isLast: true } }
})
const sent = () =>
  call.mock.calls.filter(([path]) => path!.endsWith('/goods/merge/')).map(([, fields]) => fields)

let app: App
let router: Router
beforeEach(async () => {
  alike = ['海盐可颂', '原味可颂']
  call.mockClear()
  toast.value = undefined
  const page = { render: () => h(MergeGoods, { item: { id: 1, name: '可颂' } as GoodsItem }) }
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: { render: () => null } },
      { path: '/merge', component: page },
    ],
  })
  await router.push('/merge')
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
  // Both rows must be on the page before a test clicks, or there would be no box to tick.
  await vi.waitFor(() => expect(boxes()).toHaveLength(2))
})
afterEach(() => {
  endDialogs()
  app.unmount()
})

const boxes = () => [...document.querySelectorAll<HTMLElement>('[role=checkbox]')]
const ticks = () => boxes().map((box) => box.getAttribute('aria-checked'))

async function answer(text: string) {
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
}
async function confirm() {
  ;[...document.querySelectorAll('button')].find(({ textContent }) => textContent === '确认')!.click()
  await answer('确定')
}

test('a refused merge has the list read again, and leaves the ticks', async () => {
  for (const box of boxes()) box.click()
  merge = () => Promise.reject({ errno: 2, message: '商品不存在' })
  alike = ['海盐可颂']
  await confirm()
  // One box, still ticked, shows both effects: the list shrank to the new `alike`, and the tick on
  // id 2 survived the refusal.
  await vi.waitFor(() => expect(ticks()).toEqual(['true']))
  expect(toast.value?.text).toBe('商品不存在')
  await confirm()
  await vi.waitFor(() => expect(sent()).toEqual([{ goods: [1, 2, 3] }, { goods: [1, 2] }]))
})

test('after a merge without an answer the user is sent to look at the goods', async () => {
  boxes()[0]!.click()
  merge = () => Promise.reject({ message: '网络开小差' })
  await confirm()
  // The title is checked first because `answer` only counts dialogs, and could otherwise meet the
  // earlier confirmation.
  await vi.waitFor(() => expect(dialogs[0]?.title).toBe('操作可能已生效'))
  await answer('去核对')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
})
