/*
 * Draws the goods components in a detached element, clicks through them and checks the outcome.
 * The reactive lines handed in are the objects that the components change, so ticks and numbers
 * are read from the test's own data, while shortages and orders are read from the rendered text.
 */
import { createApp, h, nextTick, reactive, type Component } from 'vue'
import { expect, test } from 'vitest'
import type { PickGoods, PickGoodsGroup } from '@/types/pick'
import ListCard from './ListCard.vue'
import ReportGoods from './ReportGoods.vue'

function draw(component: Component, props: object) {
  const root = document.createElement('div')
  createApp(() => h(component, props)).mount(root)
  return {
    root,
    async tap(selector: string, at = 0) {
      root.querySelectorAll<HTMLElement>(selector)[at]!.click()
      // Vue redraws after the click, so the next check or tap has to wait for it.
      await nextTick()
    },
  }
}
const groupOf = (...lines: PickGoods[]) =>
  reactive<PickGoodsGroup>({ title: 'default', total: 9, goodsArr: Object.fromEntries(lines.entries()) })

test('a group ticks what is not picked yet, and each line by itself', async () => {
  const lines = [{ name: 'a' }, { name: 'b' }, { name: 'c', is_pick: '1' }].map((line) =>
    reactive<PickGoods>(line),
  )
  const ticks = () => lines.map(({ is_checked }) => !!is_checked)
  const { tap } = draw(ListCard, { goodItem: groupOf(...lines) })
  await tap('article .tick', 1)
  expect(ticks()).toEqual([false, true, false])
  await tap('header .tick')
  expect(ticks()).toEqual([true, true, false])
  await tap('header .tick')
  // The third line is picked already, so its own tick changes nothing, just as the header passed
  // it over.
  await tap('article .tick', 2)
  expect(ticks()).toEqual([false, false, false])
})

test.each([
  ['all orders', { currentId: '0' }, true],
  ['one of several', { currentId: 'a7' }, false],
])('%s: who wants the goods, and what is missing', async (_, props, isTold) => {
  const line = { goods_id: 5, sku_code: 'x', orderArr: [1, 2, 3, 4, 5].map((sn) => ({ sn, num: 1 })) }
  const plain = { goods_id: 6, sku_code: undefined }
  // The line with sku 'x' must find the 2, not the 7 under its bare goods id. An undefined sku
  // leaves the key '6@@@'.
  const outList = { '5@@@x': { out_number: '2' }, '5@@@': { out_number: 7 }, '6@@@': { out_number: 3 } }
  const { root, tap } = draw(ListCard, { goodItem: groupOf(line, plain), outList, ...props })
  expect(root.textContent.match(/此商品缺\d个/g)).toEqual(isTold ? ['此商品缺2个', '此商品缺3个'] : null)
  expect(root.querySelectorAll('li')).toHaveLength(isTold ? 4 : 0)
  if (!isTold) return
  await tap('.more')
  expect(root.querySelectorAll('li')).toHaveLength(5)
})

test('a report begins with one missing piece of each, and goes no further than what was wanted', async () => {
  const render = reactive<PickGoods[]>([{ number: '2', out_number: 5 }, { number: 0 }])
  const { tap } = draw(ReportGoods, { render })
  const numbers = () => render.map(({ out_number }) => out_number)
  expect(numbers()).toEqual([1, 1])
  for (let taps = 0; taps < 3; taps++) await tap('.plus')
  // None of the second goods was wanted, so plus must not add one: from 2, the minus would leave 1
  // instead of 0.
  await tap('.plus', 1)
  await tap('.minus', 1)
  expect(numbers()).toEqual([2, 0])
})
