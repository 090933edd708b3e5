/*
 * Opens `useOrder` in a mounted component with a faked service, then checks the prices it derives
 * and the requests that confirming and copying send. Stored amounts are in hundredths of a yuan,
 * while shown and sent lines are in yuan.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { toast } from '@/utils/toast'
import { lineTotal, useOrder } from './useOrder'

/**
 * 1250 is 12.50 yuan, and 12.50 / 4 = 3.125 rounds to 3.13. The line's total is then 4 × 3.13 =
 * 12.52, not 12.50.
 */
const flour = { id: 7, goods_id: 3, number: '4', amount: 1250 }
/**
 * A number of 0 must give the price 0 instead of a division by zero.
 */
const sugar = { id: 8, goods_id: 4, number: 0, amount: 0 }
const bags = { id: 9, goods_id: 5, number: 200, amount: 900 }
const head = { id: 5, type: 2, status: 1, amount: 1250, note: 'kept' }
const call = vi.spyOn($api, 'call')

async function open(category: string) {
  call.mockReset().mockResolvedValue({ data: { ...head, category, goods: [flour, sugar, bags] } })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: {} }],
  })
  await router.push({ path: '/', query: { id: 5, document_type: category, order_type: '入库' } })
  let order!: ReturnType<typeof useOrder>
  const page = {
    setup() {
      order = useOrder()
      return () => null
    },
  }
  createApp(page).use(router).use(createPinia()).mount(document.createElement('div'))
  await vi.waitUntil(() => order.order.data)
  return order
}

/** The last request: its path, header, lines and other fields. */
function sent() {
  const [path, { params, goods, ...fields }] = call.mock.lastCall as [string, Record<string, string>]
  // The paths end in a slash, so the last of the three parts is empty.
  return [path.split('/').slice(-3).join('/'), JSON.parse(params!), JSON.parse(goods!), fields]
}

test('a stock-in is confirmed in yuan, at its rounded prices, without what was taken off', async () => {
  const { lines, removeLine, confirm } = await open('in')
  expect(lines.value.map((line) => [line.unit_price, lineTotal(line)])).toEqual([
    [3.13, '12.52'],
    [0, '0.00'],
    [0.045, '9.00'],
  ])
  removeLine(lines.value[1]!)
  await confirm()
  const received = [
    { ...flour, unit_price: 3.13, fee: 3.13, amount: 12.52 },
    { ...bags, unit_price: 0.045, fee: 0.045, amount: 9 },
  ]
  const params = { ...head, category: 'in', relate_id: 5, type: 'in', goods: [] }
  expect(sent()).toEqual(['order/submit/', params, received, { type: '' }])

  const emptied = await open('in')
  call.mockClear()
  // `removeLine` puts a new array in place of the old one, so this loop still visits each line.
  for (const each of emptied.lines.value) emptied.removeLine(each)
  await emptied.confirm()
  expect([toast.value?.text, call.mock.calls]).toEqual(['物品数量不能为0', []])
})

test('a purchase is copied once with all that the service told of it', async () => {
  const { copy } = await open('buy')
  call.mockClear()
  // Both calls start before the first is answered, and only one request may result.
  await Promise.all([copy(), copy()])
  expect(call).toHaveBeenCalledOnce()
  // A copy sends the loaded amounts, 12.5 for flour, and not the total at the rounded price.
  const lines = [
    { ...flour, amount: 12.5, unit_price: 3.13 },
    { ...sugar, unit_price: 0 },
    { ...bags, amount: 9, unit_price: 0.045 },
  ]
  expect(sent()).toEqual(['buy/submit/', { ...head, category: 'buy', goods: [] }, lines, {}])
})
