/*
 * Mounts the list with a mocked `$api.call` and follows its loading through three traces: the
 * requests, the emitted events and the drawn text. The props are reactive, so a test can change
 * them after mounting and see whether the list loads again. Pulling is simulated through the
 * methods that the list exposes.
 */
import { createApp, defineComponent, h, nextTick, reactive, type VNode } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { routerKey, type Router } from 'vue-router'
import { $api } from '@/api'
import { renewLists } from '@/composables/listChanges'
import { API_STOCK } from '@/config/settings'
import QvrList from './QvrList.vue'

const call = vi.spyOn($api, 'call')
const rows = (count: number) => Array.from({ length: count }, (_, index) => ({ id: index }))
/**
 * A timer of zero runs after the promises already resolved, so mocked replies have been handled
 * and drawn by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/**
 * Waits for the first load before it returns, so replies for that load must be queued before this
 * call.
 */
async function mount(given: Record<string, unknown>, row?: (row: { data: object }) => VNode) {
  const events: unknown[] = []
  const props = reactive({ url: '/stock/list/', params: { filter: { shop: 1 } }, ...given })
  let list: { onPullingUp(): Promise<void>; onPullingDown(): Promise<void> }
  const listeners = {
    onRefresh: () => events.push('refresh'),
    onLoadMore: () => events.push('loadMore'),
    onFinishLoad: ({ whole, total }: { whole: object[]; total?: number }) =>
      events.push([whole.length, total]),
  }
  const root = document.createElement('div')
  const keep = (exposed: unknown) => void (list = exposed as typeof list)
  // A new `params` object at every draw, as templates create it: only a changed content may load the list again.
  const draw = () =>
    h(QvrList, { ...props, params: { ...props.params }, ...listeners, ref: keep } as never, { default: row })
  createApp(draw)
    .provide(routerKey, {} as Router)
    .mount(root)
  await settle()
  return { props, events, list: list!, text: () => root.textContent }
}

// By default a reply holds a full page of 10 out of 13 rows, which leaves more to load.
beforeEach(() => void call.mockReset().mockResolvedValue({ data: { data: rows(10), total: 13 } }))

test('pages are added up until a short one; `finishLoad` carries all rows', async () => {
  const { events, list } = await mount({ apiMethod: 'get' })
  call.mockResolvedValueOnce({ data: { data: rows(3), total: 13 } })
  await list.onPullingUp()
  // The page with 3 rows was short and ended the list at 10 + 3 = 13, so this pull sends no
  // request and emits nothing.
  await list.onPullingUp()
  expect(events).toEqual(['refresh', [10, 13], 'loadMore', [13, 13]])
  expect(call.mock.calls).toEqual([
    ['/stock/list/', { filter: { shop: 1 }, page: 1 }, 'get'],
    ['/stock/list/', { filter: { shop: 1 }, page: 2 }, 'get'],
  ])
})

test('`finishLoad` also tells what a list holds that was read again for another page', async () => {
  const { events } = await mount({})
  // This replaces the lasting reply, so whatever is read again after `renewLists` gets 4 rows
  // instead of 10.
  call.mockResolvedValue({ data: { data: rows(4), total: 4 } })
  void renewLists()
  await settle()
  expect(events.at(-1)).toEqual([4, 4])
})

test('only another content of `params` reloads, also deep inside, or the wish to ask anew', async () => {
  const { props } = await mount({ forceRefresh: false })
  // A new object with equal content must not load again; the count stays at 1.
  props.params = { filter: { shop: 1 } }
  await nextTick()
  expect(call).toHaveBeenCalledTimes(1)
  props.params.filter.shop = 2
  await nextTick()
  expect(call).toHaveBeenCalledTimes(2)
  // The page number goes into the request only; the caller's `params` must not gain a `page`.
  expect(props.params).toEqual({ filter: { shop: 2 } })
  Object.assign(props, { forceRefresh: true })
  await nextTick()
  expect(call).toHaveBeenCalledTimes(3)
})

// Without a usable address or without the immediate check, only the pull hint is drawn, not the
// empty state.
test.each([{ url: '' }, { url: API_STOCK }, { immediateCheck: false }])(
  '%o asks for nothing',
  async (given) => {
    const { text } = await mount(given)
    expect([call.mock.calls, text()]).toEqual([[], '下拉刷新'])
  },
)

test('a reply without rows shows the empty state, a failure the way to try again', async () => {
  call.mockResolvedValueOnce({})
  expect((await mount({ emptyText: '暂无单据' })).text()).toBe('下拉刷新暂无单据')
  call.mockRejectedValueOnce({ message: '服务繁忙' })
  expect((await mount({})).text()).toBe('下拉刷新加载失败重新加载')
})

test('a row keeps what it remembers when others go, and none is left behind when one came twice', async () => {
  // Shows the id with which the row was created.
  const Row = defineComponent({
    props: { id: Number },
    // Taking `id` out of the props here reads it once. A row instance reused for other data would
    // therefore go on showing its old id.
    setup({ id }) {
      return () => `${id} `
    },
  })
  // Id 2 comes twice at first. After the pull one of the two and id 1 must go, and 4 must come
  // between 2 and 3. If rows were reused by position, the text would still begin with 1 2 2.
  for (const ids of [
    [1, 2, 2, 3],
    [2, 4, 3],
  ])
    call.mockResolvedValueOnce({ data: { data: ids.map((id) => ({ id })) } })
  const { list, text } = await mount({}, ({ data }) => h(Row, data))
  expect(text()).toContain('下拉刷新1 2 2 3 ')
  await list.onPullingDown()
  await settle()
  expect(text()).toContain('下拉刷新2 4 3 ')
})
