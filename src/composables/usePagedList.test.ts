/*
 * Drives a paged list through replies that come late, fail or arrive out of order, and checks
 * which pages it asks for, which rows it shows and whether the loading mask is open. The helper
 * puts every request of a list in an array, and a test answers them by index, in the order in
 * which they were sent. Toast and mask are shared by the tests, so what one leaves behind could
 * reach the next.
 */
import { beforeEach, expect, test } from 'vitest'
import { createApp, effectScope, h, KeepAlive, nextTick, ref } from 'vue'
import { endLoading, isLoading, toast } from '@/utils/toast'
import { usePagedList, type Page } from './usePagedList'

/** Opens a list. The test answers its requests, in any order. */
function openList({ isWhole = false } = {}) {
  const requests: {
    page: number
    answer(isLast?: boolean, rows?: string[]): Promise<void>
    fail(): Promise<void>
  }[] = []
  // A timer runs after the pending promise steps, so when this resolves, the list has stored the
  // reply and has sent any request that follows from it.
  const settle = () => new Promise<void>((resolve) => setTimeout(resolve))
  const list = usePagedList(
    (page) =>
      new Promise<Page<string>>((resolve, reject) => {
        requests.push({
          page,
          answer(isLast = false, rows = [`row ${page}`]) {
            resolve({ rows, isLast })
            return settle()
          },
          fail() {
            reject({ message: '服务繁忙' })
            return settle()
          },
        })
      }),
    { isWhole },
  )
  return { list, requests, pages: () => requests.map(({ page }) => page) }
}

beforeEach(() => (toast.value = undefined))

test('a page that failed is asked for again and no row is lost', async () => {
  const { list, requests, pages } = openList()
  void list.reload()
  await requests[0]!.answer()
  void list.next()
  await requests[1]!.fail()
  expect([toast.value?.text, list.rows.value, isLoading.value]).toEqual(['服务繁忙', ['row 1'], false])
  // The failure hasn't raised the page number, so page 2 is asked for again.
  void list.next()
  await requests[2]!.answer(true)
  void list.next()
  expect(pages()).toEqual([1, 2, 2])
  expect([list.rows.value, list.isEnded.value]).toEqual([['row 1', 'row 2'], true])
})

test('one next page at a time; a reload does not wait for it and its late reply is dropped', async () => {
  const { list, requests, pages } = openList()
  void list.reload()
  await requests[0]!.answer()
  void list.next()
  void list.next()
  void list.reload()
  // Nothing is sent here or by the second `next` above, since a page is loading; `reload` goes
  // past that check.
  void list.next()
  expect(pages()).toEqual([1, 2, 1])
  await requests[2]!.answer(false, ['new'])
  // Were this late reply counted, its `isLast` would end the list.
  await requests[1]!.answer(true)
  expect([list.rows.value, list.isEnded.value]).toEqual([['new'], false])
  void list.next()
  expect(pages().at(-1)).toBe(2)
})

test('only the answer to the newest question counts, and the mask stays until it comes', async () => {
  const { list, requests } = openList()
  void list.reload()
  void list.reload()
  await requests[0]!.answer(true, ['old'])
  expect([list.rows.value, isLoading.value, list.isAnswered.value]).toEqual([[], true, false])
  await requests[1]!.answer(true, [])
  expect([list.isEmpty.value, isLoading.value]).toEqual([true, false])
})

test('after a failed reload the rows stay, and no page of the new question is added to them', async () => {
  const { list, requests, pages } = openList()
  void list.reload()
  await requests[0]!.answer(false, ['old'])
  void list.reload()
  await requests[1]!.fail()
  expect([list.rows.value, list.isEmpty.value]).toEqual([['old'], false])
  // The reload had set the page number to 0 before it failed, so this asks for page 1, whose rows
  // replace the old ones.
  void list.next()
  await requests[2]!.answer(false, ['new'])
  expect([pages(), list.rows.value]).toEqual([[1, 1, 1], ['new']])
})

test('another question empties the list at once, also when its answer fails', async () => {
  const { list, requests } = openList()
  void list.reload()
  await requests[0]!.answer(true, [])
  void list.restart()
  expect([list.isEmpty.value, list.isAnswered.value]).toEqual([false, false])
  await requests[1]!.fail()
  expect([list.rows.value, list.isEmpty.value, list.isAnswered.value]).toEqual([[], false, true])
})

test('pages that are renewed stay on show meanwhile, and nothing that came in between is lost', async () => {
  const { list, requests, pages } = openList()
  void list.reload()
  await requests[0]!.answer()
  void list.renew()
  void list.next()
  expect([list.rows.value, isLoading.value]).toEqual([['row 1'], true])
  await requests[2]!.answer(true)
  // Page 2 has arrived since this renewal began with a count of 1, so its reply is discarded and
  // both pages are asked for anew.
  await requests[1]!.answer(false, ['outdated'])
  expect([pages(), list.rows.value]).toEqual([
    [1, 1, 2, 1, 2],
    ['row 1', 'row 2'],
  ])
  // Answered in reverse, yet the rows keep the order of the pages.
  await requests[4]!.answer(false, ['new 2'])
  await requests[3]!.answer(false, ['new 1'])
  expect([list.rows.value, list.isEnded.value]).toEqual([['new 1', 'new 2'], false])
})

test('a whole list comes by itself, goes on after a lost page, and is as whole after it was renewed', async () => {
  const { list, requests, pages } = openList({ isWhole: true })
  void list.reload()
  await requests[0]!.answer()
  // A failed page ends the chain of automatic loads until `next` is called.
  await requests[1]!.fail()
  expect([pages(), isLoading.value]).toEqual([[1, 2], false])
  void list.next()
  await requests[2]!.answer(true)
  expect(pages()).toEqual([1, 2, 2])

  void list.renew()
  await requests[3]!.answer(false, ['new 1'])
  await requests[4]!.answer(false, ['new 2'])
  // The renewal asks for the two loaded pages together. Page 2 is no longer the last, so page 3
  // follows by itself.
  expect(pages()).toEqual([1, 2, 2, 1, 2, 3])
  await requests[5]!.answer(true)
  expect([list.rows.value, list.isEnded.value]).toEqual([['new 1', 'new 2', 'row 3'], true])
  expect(pages()).toHaveLength(6)
})

test('a list whose page waits behind another one goes on loading, and covers nothing', async () => {
  let opened!: ReturnType<typeof openList>
  // The list must be made in `setup`, where it can register the hooks that tell it when its page
  // is hidden.
  const page = { setup: () => ((opened = openList({ isWhole: true })), () => null) }
  const isShown = ref(true)
  const app = createApp(() => h(KeepAlive, isShown.value ? h(page) : undefined))
  app.mount(document.createElement('div'))
  const { list, requests, pages } = opened
  void list.reload()
  isShown.value = false
  await nextTick()
  endLoading()
  await requests[0]!.answer()
  expect([pages(), isLoading.value]).toEqual([[1, 2], false])
  await requests[1]!.answer(true)
  void list.restart()
  expect([pages(), isLoading.value]).toEqual([[1, 2, 1], false])
  isShown.value = true
  await nextTick()
  void list.restart()
  expect(isLoading.value).toBe(true)
  app.unmount()
  // The last request is never answered, so its mask would stay open for the next test.
  endLoading()
})

test('once its page is gone, a list is neither read on nor read again, and covers nothing', async () => {
  const scope = effectScope()
  const { list, requests, pages } = scope.run(() => openList({ isWhole: true }))!
  void list.reload()
  scope.stop()
  // The reply is still taken and closes the mask, but the stopped scope keeps page 2 from being
  // asked for.
  await requests[0]!.answer()
  void list.reload()
  expect([pages(), isLoading.value]).toEqual([[1], false])
})
