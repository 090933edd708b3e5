/*
 * Runs `useLines` inside a small Vue app with a memory router and a new pinia, while a spy on
 * `$api.call` stands in for the service. `open` fills the stock store, mounts the page and hands
 * back its form together with the store. The tests then edit, confirm or leave, and look at what
 * was requested and at what the store still holds.
 */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useStockStore } from '@/store/modules/stock'
import type { StockOrderLine } from '@/types/stock'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import { useLines } from './useLines'

const call = vi.spyOn($api, 'call')
/** The fields of all requests to one path. */
const sent = (path: string) =>
  call.mock.calls.filter(([url]) => url.endsWith(path)).map(([, fields]) => fields)

/**
 * `query` becomes the page's input and so decides the kind of lines. The reset of the spy drops
 * earlier requests, so `sent` finds just those made since this call.
 */
async function open(query: Record<string, string>, goods: StockOrderLine[], check_mode = 0) {
  call.mockReset().mockResolvedValue({ data: [] })
  let lines!: ReturnType<typeof useLines>
  const page = {
    setup() {
      // `useLines` registers guards for leaving the route. These need a component that
      // `RouterView` renders, so the page isn't mounted directly.
      lines = useLines()
      return () => null
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: { render: () => null } },
      { path: '/lines', component: page },
    ],
  })
  await router.push({ path: '/lines', query })
  const app = createApp(() => h(RouterView))
    .use(router)
    .use(createPinia())
  const store = app.runWithContext(() => useStockStore())
  store.initSetting = { check_mode }
  // Must come before `mount`: `useLines` reads the lines from the store once, during setup.
  store.setOrderSubmit({ params: { warehouse_id: 11, type: '2' }, goods })
  app.mount(document.createElement('div'))
  return { leave: () => router.push('/'), store, ...lines }
}

beforeEach(() => void (dialogs.length = 0))

test.each([true, false])(
  'a late answer takes away what was sent, but not the lines of the next document (begun: %s)',
  async (isNextBegun) => {
    let answer = () => {}
    const entered = { number: 2, unit_price: 3 }
    const { leave, store, confirm } = await open({ flag: 'out' }, [{ id: 1, entered }])
    // The promise's executor runs at once, so `answer` is already the real one here. The request
    // stays open until it is called.
    call.mockReturnValue(new Promise((resolve) => (answer = () => resolve({ data: {} }))))
    const sending = confirm()
    await leave()
    const next = [{ id: 2 }]
    if (isNextBegun) store.setOrderSubmit({ goods: next })
    answer()
    await sending
    // `toBe` compares identity, as `isOwn` does before the store is emptied.
    expect(store.orderSubmitData.goods).toBe(isNextBegun ? next : '')
  },
)

test.each([
  [
    'the stock by now',
    [
      { id: '1', number: 23 },
      { id: 2, number: 8 },
    ],
    [23, 5],
  ],
  ['nothing at all, if it is not told', [{ id: 2, number: 8 }], undefined],
  ['nothing at all, if it has no number', [{ id: 1, number: null }], undefined],
  ['nothing at all, if it cannot be read', undefined, undefined],
])('of what nobody has touched an open count sends %s', async (_, showGoods, numbers) => {
  // Flour has nothing entered, so its 53 gives way to the current 23. The second line keeps the
  // entered 5, although 8 are in stock. Ids match as text: '1' finds 1.
  const goods = [
    { id: 1, name: '面粉', number: 53 },
    { id: 2, number: 8, entered: { number: 5 } },
  ]
  const { lines, confirm } = await open({ flag: 'check' }, goods, 1)
  expect(lines.value.map(({ number }) => number)).toEqual([53, 5])
  call.mockImplementation(async (path) => {
    if (!path.endsWith('/checkSubmit/')) return {}
    if (!showGoods) throw { message: '服务繁忙' }
    return { data: { showGoods } }
  })
  await confirm()
  expect(JSON.parse(String(sent('/checkSubmit/')[0]!.params))).toEqual({ warehouse_id: 11, type: '3' })
  // Without a submitted document this is undefined, which equals the missing `numbers` of the
  // failing cases.
  const [document] = sent('/order/submit/')
  expect(document && JSON.parse(String(document.goods)).map((line: StockOrderLine) => line.number)).toEqual(
    numbers,
  )
  if (!numbers) expect(toast.value?.text).toMatch(/服务繁忙|未读取到面粉的当前库存/)
})

test('what a slot holds becomes 0 only for who says so', async () => {
  const added = { id: 1, number: 0 }
  const held = { id: 2, number: 6 }
  const emptied = { id: 3, number: 4, entered: { number: 0 } }
  const { confirm } = await open({ page_type: 'location', id: '9' }, [added, held, emptied])
  // Not awaited yet, since saving waits for the answer to the dialog.
  const sending = confirm()
  await vi.waitFor(() => expect(dialogs[0]?.title).toMatch('还有1种物品未填写数量'))
  expect(sent('/location/relate/')).toEqual([])
  dialogs[0]!.buttons[1]!.tap()
  await sending
  expect(sent('/location/relate/')).toHaveLength(1)
})

test('whoever leaves the lines finds what was entered, and nothing of what was deleted', async () => {
  const goods = [{ id: 1, number: 53 }, { id: 2 }]
  const { leave, store, lines, enter, remove } = await open({ flag: 'shift' }, goods)
  enter(lines.value[0]!, { number: 4 })
  remove(lines.value[1]!)
  await leave()
  // The 4 stays apart in `entered`, so `number` still tells the stock of 53.
  expect(store.orderSubmitData.goods).toEqual([{ id: 1, number: 53, entered: { number: 4 } }])
})
