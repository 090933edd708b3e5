/*
 * Drives the list of earlier customers through its buttons, as a user would, and checks the
 * requests, the toast and the names left. `edit` mounts the component under a small parent that
 * holds the list and switches to edit mode; the tests then work only with the helpers it returns.
 * The API call is replaced by a mock, and that mock and the shared toast are reset before each
 * test.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { HistoryCustomer } from '@/types/orderForm'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import HistoryAddress from './HistoryAddress.vue'

const customer = (name: string, user_id?: number): HistoryCustomer => ({
  user_id,
  name,
  phone: '17049660180_3540',
  map_address: '文华苑',
})
const call = vi.spyOn($api, 'call')

/** Opens the list in edit mode. */
async function edit(customers: HistoryCustomer[]) {
  // Plays the parent's part of `v-model:listData`: what the component emits replaces the list, and
  // the new list is rendered again.
  const list = ref(customers)
  const onClose = vi.fn()
  const root = document.createElement('div')
  const update = (left?: HistoryCustomer[]) => void (list.value = left ?? [])
  const props = () => ({ listData: list.value, 'onUpdate:listData': update, cityCode: '330100', onClose })
  createApp(() => h(HistoryAddress, props())).mount(root)

  async function tap(text: string) {
    const buttons = [...root.querySelectorAll('button')]
    // An `aria-label` goes before the text, so a customer's delete button is found by its label. A
    // button that isn't there fails the test here with a TypeError.
    buttons.find((button) => (button.getAttribute('aria-label') ?? button.textContent) === text)!.click()
    await nextTick()
    // A request may still be running after the tap, so the helper returns only when nothing in the
    // list is marked busy.
    await vi.waitFor(() => expect(root.querySelector('[aria-busy=true]')).toBeNull())
  }
  await tap('删除常用')
  return {
    tap,
    onClose,
    names: () => [...root.querySelectorAll('b')].map((name) => name.textContent!.split(' ')[0]),
    isEdited: () => root.textContent!.includes('保存'),
  }
}

beforeEach(() => {
  call.mockReset().mockResolvedValue({})
  toast.value = undefined
})

test('removed customers are forgotten with "保存"', async () => {
  // The second customer has no `user_id`. He disappears from the list like the others, but the
  // request below can name only "7".
  const history = await edit([customer('王女士', 7), customer('蔡先生'), customer('任先生', 9)])
  await history.tap('删除王女士')
  await history.tap('删除蔡先生')
  expect([history.names(), call.mock.calls]).toEqual([['任先生'], []])

  // Only the first save fails. Edit mode and the removals must survive it, so that a second tap
  // can send the same change.
  call.mockRejectedValueOnce({ message: '服务繁忙' })
  await history.tap('保存')
  expect([toast.value?.text, history.isEdited(), history.names()]).toEqual(['服务繁忙', true, ['任先生']])

  await history.tap('保存')
  const sent = { user_ids: '7', city_code: '330100' }
  expect(call).toHaveBeenLastCalledWith('/order/clearHistoryCustomers/', sent)
  expect([toast.value?.text, history.isEdited(), history.names()]).toEqual(['保存成功', false, ['任先生']])
  expect(history.onClose).not.toHaveBeenCalled()

  await history.tap('删除常用')
  await history.tap('保存')
  // The two calls are the failed and the successful save from above; saving without a removal adds
  // none.
  expect([call.mock.calls.length, history.isEdited()], 'nothing was removed').toEqual([2, false])

  await history.tap('删除常用')
  await history.tap('删除任先生')
  await history.tap('保存')
  // Removing the last customer and saving closes the list, whereas the earlier save, with one
  // customer left, kept it open.
  expect(history.onClose).toHaveBeenCalledOnce()
})

test('all are forgotten only after a question', async () => {
  const history = await edit([customer('王女士', 7)])
  await history.tap('清除全部')
  expect([dialogs[0]!.title, call.mock.calls]).toEqual(['确认清空历史数据吗', []])
  // The last button of the dialog is the one that agrees. Until it is tapped, no request has been
  // sent.
  dialogs[0]!.buttons.at(-1)!.tap()
  await vi.waitFor(() => expect(history.onClose).toHaveBeenCalledOnce())
  expect(call).toHaveBeenCalledExactlyOnceWith('/order/clearAllHistoryCustomers/', { city_code: '330100' })
  expect([toast.value?.text, history.names()]).toEqual(['清空成功', []])
})
