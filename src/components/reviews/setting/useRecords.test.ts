/*
 * Runs `useRecords` inside a bare component against a small imitation of the service, which keeps
 * ids in `stored` and serves them in pages of ten. Tests change `stored` or `refusal` behind the
 * list's back and then compare the rows on show.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { $api } from '@/api'
import type { ReviewTag } from '@/types/reviews'
import { dialogs } from '@/utils/dialog'
import { useRecords } from './useRecords'

let stored: number[]
let deleted: unknown[]
let refusal: { message: string } | undefined

beforeEach(() => {
  stored = []
  deleted = []
  refusal = undefined
  vi.spyOn($api, 'call').mockImplementation(async (url: string, fields: Record<string, unknown> = {}) => {
    if (refusal) throw refusal
    if (url === '/reviews/tagDelete/') {
      deleted.push(fields.id)
      stored = stored.filter((id) => !(fields.id as number[]).includes(id))
      return { errno: 1 }
    }
    const from = (Number(fields.p) - 1) * 10
    return { errno: 1, data: { data: stored.slice(from, from + 10).map((id) => ({ id })) } }
  })
})
afterEach(() => vi.restoreAllMocks())

/**
 * A timer runs after the pending promise callbacks, so the mocked answers have been dealt with by
 * then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
async function open(count: number) {
  stored = Array.from({ length: count }, (_, at) => at + 1)
  let records!: ReturnType<typeof useRecords<'tag'>>
  // The composable is called in `setup` because its watchers belong to a component.
  const setup = () => {
    records = useRecords('tag')
    return () => null
  }
  createApp({ setup }).mount(document.createElement('div'))
  await settle()
  records.isDeleting.value = true
  const shown = () => records.list.rows.value.map(({ id }) => id)
  async function remove(...ids: number[]) {
    for (const id of ids) records.toggle({ id } as ReviewTag)
    // Not awaited: it waits for the dialog, which is only answered below, by its last button.
    void records.remove()
    await nextTick()
    dialogs[0]!.buttons.at(-1)!.tap()
    await settle()
  }
  return { ...records, shown, remove }
}

test('deletes what is ticked, and leaves out nothing that moves up from the next page', async () => {
  const { shown, remove, ticked, isDeleting, list } = await open(15)
  await remove(3, 5)
  expect(deleted).toEqual([[3, 5]])
  // Eight of the ten rows are left, and more pages remain, so the list loads again and 11 and 12
  // move up.
  expect(shown()).toEqual([1, 2, 4, 6, 7, 8, 9, 10, 11, 12])
  expect([ticked.value, isDeleting.value]).toEqual([[], true])
  await list.next()
  expect(shown()).toEqual([1, 2, 4, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15])
})

test('what a colleague adds pushes no row onto the next page a second time', async () => {
  const { shown, list } = await open(12)
  // Page two now begins with 10, which is on show already; `joinNew` must leave it out.
  stored.unshift(99)
  await list.next()
  expect(shown()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12])
})

test('"全选" takes the rows that have come, and the mode ends with the last of all', async () => {
  const { shown, remove, toggleAll, isAll, isDeleting, list } = await open(12)
  toggleAll()
  await remove()
  expect(shown()).toEqual([11, 12])
  expect([isAll.value, isDeleting.value]).toEqual([false, true])
  // These two rows were a short page, so the list had ended and nothing is loaded again. Emptying
  // it switches the mode off.
  await remove(11, 12)
  expect([list.isEmpty.value, isDeleting.value]).toEqual([true, false])
})

test('a refused deletion leaves rows and ticks', async () => {
  const { shown, remove, ticked } = await open(3)
  refusal = { message: '服务繁忙' }
  await remove(2)
  expect(shown()).toEqual([1, 2, 3])
  expect(ticked.value).toHaveLength(1)
})
