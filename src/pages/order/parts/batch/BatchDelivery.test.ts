import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { goOnWith, orderNames } from '@/components/order/changeOrder'
import { dialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { isLoading, toast } from '@/utils/toast'
import BatchDelivery from './BatchDelivery.vue'

const onReset = vi.fn()
// Subscribed once for all tests: `mockReset` forgets the calls but keeps the function itself.
eventBus.$on('resetOrder', onReset)

/** The service's answers to the dispatches, in the order in which they were sent. */
const answers: ((reply: object) => void)[] = []
vi.spyOn($api, 'call').mockImplementation((url, fields) => {
  if (url.endsWith('/delivery/submit/')) return new Promise((resolve) => answers.push(resolve))
  // No colleague has called couriers in the meantime.
  if (url.endsWith('/delivery/getSendInfo/')) return Promise.resolve({})
  const ids = (fields as unknown as { ids: string }).ids.split(',')
  const orders = ids.map((order_id) => ({ order_id, amount: 8 }))
  // The total is in fen and the amounts are in yuan: two orders at 8 give 1600, which the sheet
  // shows as 16.00.
  return Promise.resolve({ data: { total_fee: 800 * ids.length, orders } })
})

/**
 * `Number('e3')` is NaN, so that id stays a string while '1' becomes 1. The tag "rider" is dropped
 * by `isPriced`, which leaves one row per shop.
 */
const group = (title: string, ...ids: string[]) => ({
  shop: { title },
  // The main back end sends ids as numbers.
  orders: ids.map((id) => ({ id: Number(id) || id })),
  logistic: [
    { id: 1, tag: 'dada', name: '达达秒送' },
    { id: 2, tag: 'rider', name: '自有骑手' },
  ],
})

/**
 * A timer fires after the promise callbacks already queued and those they queue in turn.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/** Opens the sheet, chooses the only courier company for both shops, and taps the button twice. */
async function open({ shops = 2 } = {}) {
  const root = document.createElement('div')
  const onClose = vi.fn()
  const options = [group('文三路店', '1', '2'), group('武林店', 'e3')]
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  for (const [id, name] of Object.entries({ 1: '#1', 2: '#2', e3: '饿了么#3' })) orderNames.set(id, name)
  const app = createApp(BatchDelivery, { options, onClose }).use(createPinia()).use(router)
  const sheet = app.mount(root) as unknown as { holds(): boolean }
  const submit = () => root.querySelector<HTMLElement>('footer .btn-primary')!.click()
  submit()
  expect(toast.value?.text).toBe('请选择配送')
  // A row without a price can't be chosen, so clicking before the quotes arrive would select
  // nothing.
  await vi.waitFor(() => expect(root.textContent).toContain('16.00'))
  const rows = root.querySelectorAll<HTMLElement>('[role=radio]')
  expect(rows).toHaveLength(2)
  for (const row of [...rows].slice(0, shops)) row.click()
  submit()
  submit()
  await settle()
  return { app, sheet, onClose }
}
/** Opens the sheet as `open` does, with a dispatch request on its way for each of the three orders. */
async function send() {
  const opened = await open()
  expect(answers).toHaveLength(3)
  expect(isLoading.value, 'another courier company can’t be chosen any more').toBe(true)
  return opened
}
/**
 * A refusal is a fulfilled reply, not a rejection; the dialogs are expected to show `error_tips`,
 * not `message`.
 */
const refusal = { data: { code: 1, message: '暂无骑手', error_tips: '附近骑手较少' } }

beforeEach(() => {
  answers.length = 0
  dialogs.length = 0
  // An order still marked as changing would make the next dispatch stop before it sends anything.
  for (const id of ['1', '2', 'e3']) goOnWith(id)
  onReset.mockReset()
})

test('the sheet closes once, after the last answer, when an order was taken', async () => {
  const { onClose } = await send()
  answers[0]!({})
  answers[1]!(refusal)
  await settle()
  expect(onClose).not.toHaveBeenCalled()
  answers[2]!({})
  await settle()
  expect(onClose).toHaveBeenCalledOnce()
  expect(dialogs.map(({ message }) => message)).toEqual(['#2：附近骑手较少'])
})

test('it stays when all were refused, and says why once', async () => {
  const { onClose } = await send()
  // Equal answers share one key in `outcomes`, so three refusals become one dialog with three
  // names.
  for (const answer of answers) answer(refusal)
  await settle()
  expect(onClose).not.toHaveBeenCalled()
  expect(dialogs.map(({ message }) => message)).toEqual(['#1、#2、饿了么#3：附近骑手较少'])
  expect(isLoading.value).toBe(false)
})

test('who closes it while couriers are being called is told so first', async () => {
  const { sheet } = await send()
  // The elements are evaluated from left to right: the first call holds the sheet and shows the
  // toast, the second lets go.
  expect([sheet.holds(), toast.value?.text, sheet.holds()]).toEqual([true, '正在提交，再按一次返回', false])
  for (const answer of answers) answer(refusal)
  await settle()
  expect(sheet.holds()).toBe(false)
})

test('orders that are taken after it was closed are still news to the page', async () => {
  const { app, onClose } = await send()
  app.unmount()
  for (const answer of answers) answer({})
  await settle()
  expect(onClose).not.toHaveBeenCalled()
  // Three orders, yet one event, and without an order: that is the form on which an open sheet
  // closes.
  expect(onReset).toHaveBeenCalledExactlyOnceWith()
  expect(toast.value?.text).toBe('配送下单成功')
})

test('a shop without a courier isn’t passed over in silence', async () => {
  // Two of the three orders belong to the chosen shop, so 3 - 2 = 1 is left.
  await open({ shops: 1 })
  for (const answer of answers) answer({})
  await settle()
  expect(toast.value?.text).toBe('已发2单，1单未选择配送')
})

test('a sheet that is opened anew meanwhile sends nothing twice, and closes with the answer', async () => {
  const { app } = await send()
  app.unmount()
  const { onClose } = await open()
  expect(answers).toHaveLength(3)
  expect(toast.value?.text).toBe('正在提交...')
  // These requests belong to the first sheet; the second one learns of them through the event.
  for (const answer of answers) answer({})
  await settle()
  expect(onClose).toHaveBeenCalledOnce()
})

test('orders whose answer was lost may have gone out: the sheet does not offer them again', async () => {
  const { onClose } = await send()
  // Resolving with a rejected promise rejects the request, which is how a resolver can play a lost
  // answer.
  for (const answer of answers) answer(Promise.reject({ message: '网络开小差' }))
  await settle()
  expect(onClose).toHaveBeenCalledOnce()
})
