/*
 * Mounts the choice list on a mocked `$api.call` and drives it through the DOM, finding rows by
 * role and `aria-checked`. The tests differ in `isPaged`, which decides whether a chosen id that
 * the reply lacks is shown as deleted.
 */
import { createApp, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import ListedChoice from './ListedChoice.vue'

/** Shows a list of two shops, of which the first is chosen together with shop 9, which the list lacks. */
async function show(isPaged: boolean) {
  const data = [
    { id: 1, title: '滨江店' },
    { id: 2, title: '武林店' },
  ]
  vi.spyOn($api, 'call').mockResolvedValue({ errno: 1, data })
  const root = document.createElement('div')
  const onConfirm = vi.fn()
  const words = { searchPlaceholder: '请输入门店名称', selectTypeName: '门店' }
  // The chosen ids are strings while the rows carry numbers, so '1' has to be matched with 1.
  const props = { ...words, path: '/shops/', titleKey: 'title', value: ['1', '9'], isPaged, onConfirm }
  createApp(ListedChoice, props).mount(root)
  await vi.waitFor(() => expect(root.querySelector('li')).toBeTruthy())
  return {
    texts: (marked = '') =>
      [...root.querySelectorAll(`li[role]${marked}`)].map((row) => row.textContent!.trim()),
    tap(text: string) {
      const rows = [...root.querySelectorAll<HTMLElement>('[role=checkbox], footer button')]
      rows.find((row) => row.textContent!.includes(text))!.click()
      // Vue updates the DOM asynchronously: texts read before this resolves would still show the
      // old ticks.
      return nextTick()
    },
    onConfirm,
  }
}

test('a deleted shop is seen among the chosen ones, and can be unticked for good', async () => {
  const list = await show(false)
  expect(list.texts('[aria-checked=true]')).toEqual(['已删除', '滨江店'])
  await list.tap('已删除')
  await list.tap('全选')
  expect(list.texts('[aria-checked=true]')).toEqual(['滨江店', '武林店'])
  await list.tap('确定')
  // Ticking all doesn't bring back '9', because its row was unticked before.
  expect(list.onConfirm).toHaveBeenCalledWith([1, 2])
})

test('what a list may have on a later page is not called deleted', async () => {
  const list = await show(true)
  expect(list.texts()).toEqual(['滨江店', '武林店'])
  await list.tap('确定')
  // '1' is answered as the listed row's own id, the number 1, while '9' has no row and stays as
  // given.
  expect(list.onConfirm).toHaveBeenCalledWith([1, '9'])
})
