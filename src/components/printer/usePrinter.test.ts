/*
 * Runs ticket and greeting card printing from `usePrinter` against a mocked service, a router in
 * memory and the real popups, dialogs and toast. A ticket print first requests the list of
 * printers, then sends one request for each chosen printer, so the tests queue the list as the
 * first answer and tap the popup's last button to go on. Pending promises stand for slow answers,
 * and `changePage` for a user who leaves meanwhile.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, routerKey } from 'vue-router'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import type { PrintTarget } from '@/types/printer'
import { dialogs, endDialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { printOnce } from './printOnce'
import { usePrinter } from './usePrinter'

const call = vi.spyOn($api, 'call')
const router = createRouter({
  history: createMemoryHistory(),
  routes: [
    { path: '/', component: {} },
    { path: '/printer/card', name: 'printerCard', component: {} },
  ],
})
const app = createApp({}).use(createPinia()).provide(routerKey, router)
/**
 * `usePrinter` needs the store and the router that the app provides, and no component is mounted
 * here. This one instance serves all tests, so whatever it remembers about an order outlives a
 * test.
 */
const { printerPrint, printerCard } = app.runWithContext(usePrinter)

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  toast.value = undefined
  endPopups()
  endDialogs()
  call.mockReset().mockResolvedValue({})
})
// Lazy imports that the tests started must finish before the test environment is taken down.
afterAll(() => vi.dynamicImportSettled())

test('a ticket goes to the printers that stay ticked, by the way of each', async () => {
  // The index is the id, so the first printer has the id 0, which must not be taken for a missing
  // one.
  const targets: PrintTarget[] = ['wifi', 'box', 'fax'].map((module, id) => ({ id, module, title: module }))
  call.mockResolvedValueOnce({ data: targets })
  const order = { id: 'e7', print_num: 3 }
  const printing = printerPrint(order)
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  const { events, options } = popups[0]!.options
  const select = events!.select as (ticked: PrintTarget[]) => void
  const print = options!.buttons!.at(-1)!.cb!

  // With nothing ticked the tap only shows a message; `printing` stays pending, and the same
  // button works after the next selection.
  select([])
  print()
  expect(toast.value?.text).toBe('请选择打印方式')
  select(targets)
  print()
  await printing
  // The first call asked for the list. "wifi" and "box" have different paths, and "fax" gets no
  // request at all.
  expect(call.mock.calls.slice(1)).toEqual([
    [`${API_ELEME}/printer/print/`, { id: '7', printer_id: 0 }, 'get'],
    [`${API_ELEME}/printer/cloudBoxPrint/`, { id: '7', printer_id: 1 }, 'get'],
  ])
  // The count rises by one for the whole print, from 3 to 4, although two printers were used.
  expect(order.print_num).toBe(4)
})

test('a printer without paper is named, and the next try is for it alone', async () => {
  const targets: PrintTarget[] = ['前台', '后厨'].map((title, id) => ({ id, module: 'wifi', title }))
  const order = { id: '8', print_num: 0 }
  // Prints with the ticks as the popup presets them and returns the ids of the printers that got a
  // request. The list request has no `printer_id` and drops out, while the id 0 stays because `??`
  // replaces only null and undefined.
  const print = async () => {
    call.mockResolvedValueOnce({ data: targets })
    const printing = printerPrint(order)
    expect(toast.value?.text).toBe('开始打印小票')
    await vi.waitFor(() => expect(toast.value).toBeUndefined())
    popups.at(-1)!.options.options!.buttons!.at(-1)!.cb!()
    await printing
    return call.mock.calls.flatMap(([, fields]) => (fields as { printer_id?: number }).printer_id ?? [])
  }
  const noPaper = { errno: 0, message: '打印机缺纸，请装纸后重试' }
  call.mockImplementation(async (_url, fields) => {
    if ((fields as { printer_id: number }).printer_id === 1) throw noPaper
    return {}
  })
  expect(await print()).toEqual([0, 1])
  expect(toast.value?.text).toBe('后厨：打印机缺纸，请装纸后重试')
  call.mockReset().mockResolvedValue({})
  // Printer 0 has done its part, so only printer 1 is preset. Once that one succeeds too, the next
  // print starts with both again.
  expect(await print()).toEqual([1])
  // Forgets the calls so far but keeps the mock's answer, so the next result holds only new
  // requests.
  call.mockClear()
  expect(await print()).toEqual([0, 1])
})

test('who leaves before the printers are known hears that nothing was printed', async () => {
  const targets = [1, 2].map((id) => ({ id, module: 'wifi', title: '前台' }))
  call.mockResolvedValueOnce({ data: targets })
  const printing = printerPrint({ id: '8', print_num: 0 })
  // The list is still on its way here, so no printer could be chosen yet.
  changePage({ key: 'next', isBrowser: false })
  await expect(printing).rejects.toMatchObject({ message: expect.stringContaining('小票未打印') })
})

test('a second tap is told that the ticket is being printed', async () => {
  let answer = (_reply: object) => {}
  call.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const order = { id: '9', print_num: 0 }
  const printing = printerPrint(order)
  await expect(printerPrint(order)).rejects.toBe('close')
  expect(toast.value?.text).toBe('小票正在打印，请稍候')
  answer({ data: [{ id: 1, module: 'wifi', title: '前台' }] })
  await printing
  // Two requests, the list and one print: a single printer is used without a popup, and the
  // refused tap sent nothing.
  expect([call.mock.calls.length, order.print_num]).toEqual([2, 1])
})

test('a ticket whose answer was lost may have come out: a second one is asked for', async () => {
  const targets = { data: [{ id: 1, module: 'wifi', title: '前台' }] }
  const order = { id: '7', print_num: 0 }
  // `isUnsent` marks a request that never went out, so no ticket can exist and the next call
  // prints without a question; if it asked, the await below would never end.
  call.mockResolvedValueOnce(targets).mockRejectedValueOnce({ message: '网络开小差', isUnsent: true })
  await printerPrint(order)
  expect([order.print_num, toast.value?.text]).toEqual([0, '网络开小差'])
  call.mockResolvedValueOnce(targets).mockRejectedValueOnce({ message: '网络开小差' })
  await printerPrint(order)
  call.mockResolvedValueOnce(targets)
  // Not awaited, because it stays pending until someone answers the dialog.
  void printerPrint(order)
  await vi.waitFor(() => expect(dialogs[0]?.title).toBe('该订单已打印，是否重复打印？'))
})

test('without a printer for greeting cards the way leads to where one is added', async () => {
  call.mockRejectedValueOnce({ errno: '6005', message: '请先绑定贺卡云盒' })
  await printerCard({ id: 'e7', shop_id: 1 })
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/printer/card?flag=card'))
  expect(toast.value).toBeUndefined()
})

test('who has left meanwhile is told so, and stays where he is', async () => {
  // The test before ended on the card page; starting from "/" makes an unwanted move visible.
  await router.replace('/')
  call.mockRejectedValueOnce({ errno: '6005', message: '请先绑定贺卡云盒' })
  const opening = printerCard({ id: 'e7', shop_id: 1 })
  changePage({ key: 'chat', isBrowser: false })
  await opening
  expect([toast.value?.text, router.currentRoute.value.path]).toEqual(['请先绑定贺卡云盒', '/'])
})

test('a card on its way to the printer is not opened for a second print', async () => {
  let finish = () => {}
  // Holds the lock for this order's card until `finish` is called, as a slow printer would.
  const printing = printOnce('e7', '贺卡', () => new Promise<void>((resolve) => (finish = resolve)))
  await printerCard({ id: 'e7', shop_id: 1 })
  expect(call).not.toHaveBeenCalled()
  finish()
  await printing
  // With the lock released, the same call gets through and makes its one request.
  await printerCard({ id: 'e7', shop_id: 1 })
  expect(call).toHaveBeenCalledOnce()
})
