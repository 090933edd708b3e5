/*
 * Runs `printLabels` against a mocked service and reads the outcome from the requests, the order's
 * label count, the toast and the open dialogs. The cases are the setting for orders that have
 * ended, a second tap during printing and an answer that got lost. Each test starts with a new
 * store and a reset mock that answers with an empty object.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useInitStore } from '@/store/modules/init'
import type { OrderStatus } from '@/types/order'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import { useOrderPrint } from './useOrderPrint'

const call = vi.spyOn($api, 'call')
const order = (status: OrderStatus) => ({ id: 'e7', status, label_print_count: 0 })

beforeEach(() => {
  setActivePinia(createPinia())
  call.mockReset().mockResolvedValue({})
})

// An order in "confirm" has not ended, so the setting 0 does not stop it. A missing setting counts
// as 1, which prints at once.
test.each<[choice: number | undefined, status: OrderStatus, isPrinted: boolean, said: string]>([
  [0, 'done', false, '当前订单状态已设置不打印'],
  [0, 'confirm', true, '成功发送打印任务'],
  [1, 'cancel', true, '成功发送打印任务'],
  [undefined, 'delete', true, '成功发送打印任务'],
])(
  'with the setting %s, labels of an order in "%s" are printed: %s',
  async (choice, status, isPrinted, said) => {
    useInitStore().printer = { order_print_confirm: choice }
    const item = order(status)
    await useOrderPrint()
      .printLabels(item)
      .catch(() => {})
    expect([call.mock.calls.length, item.label_print_count]).toEqual(isPrinted ? [1, 1] : [0, 0])
    expect(toast.value?.text).toBe(said)
  },
)

test('labels of an order that has ended can be asked for first, and are printed once', async () => {
  useInitStore().printer = { order_print_confirm: 2 }
  const { printLabels } = useOrderPrint()
  const item = order('done')
  const printing = printLabels(item)
  expect(call).not.toHaveBeenCalled()
  dialogs[0]!.buttons.at(-1)!.tap()
  await printing
  expect(call.mock.calls).toEqual([[`${API_ELEME}/printer/shoplabelList/`, { id: '7' }]])

  let answer = (_reply: object) => {}
  call.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  // The lock goes by order id and paper, not by object: while this copy prints, `item` is refused,
  // and before the dialog for ended orders could open.
  const again = printLabels({ ...item, status: 'confirm' })
  await vi.waitFor(() => expect(toast.value?.text).toBe('开始打印标签'))
  await expect(printLabels(item)).rejects.toBe('close')
  expect(toast.value?.text).toBe('标签正在打印，请稍候')
  answer({})
  await again
  // One request from the first print and one for the copy; the refused call sent none.
  expect(call).toHaveBeenCalledTimes(2)
})

test('labels whose answer was lost are looked for before they are printed again', async () => {
  call.mockRejectedValueOnce({ message: '网络开小差' })
  const printing = useOrderPrint().printLabels(order('confirm'))
  await vi.waitFor(() => expect(dialogs[0]?.message).toContain('请先核对标签是否已打印'))
  // The first button declines, and the pending call then rejects with "close".
  dialogs[0]!.buttons[0]!.tap()
  await expect(printing).rejects.toBe('close')
})
