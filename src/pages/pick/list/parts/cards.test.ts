/*
 * Mounts one card at a time into a detached element and checks its text or the events that a tap
 * sends out. The same order serves all cases: its `ctime` is in seconds, and the fake clock is set
 * relative to it. `draw` makes a new app for each card, so a tap leaves no state behind for the
 * next.
 */
import { createApp, h, type Component } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import DoneCard from './DoneCard.vue'
import ListItem from './ListItem.vue'

afterEach(() => void vi.useRealTimers())

function draw(component: Component, props: object) {
  const root = document.createElement('div')
  createApp(() => h(component, props)).mount(root)
  return root
}
const order = { saas_order_id: '1', sn: 7, ctime: '1000000' }

test.each([
  [59, 0, '刚刚下单'],
  [-300, 0, '刚刚下单'],
  [60, 59, '超时1分钟'],
  [300, '300', '5分钟前下单'],
  [360, 300, '超时1分钟'],
])('%s s after the order, with a limit of %s: %s', (passed, overtime, text) => {
  // The 900 ms must not count: with 59 the clock is 59.9 s past the order, which is still under a
  // minute. Lateness differs: 60 s against a limit of 59 is one second over, and already reads as
  // a minute.
  vi.setSystemTime((1_000_000 + passed) * 1000 + 900)
  expect(draw(ListItem, { item: order, overtime }).querySelector('header')!.textContent).toContain(text)
})

test('only a claimed order is begun by a tap, and claiming one begins nothing', () => {
  const onGoSingleOrder = vi.fn()
  const onGetPick = vi.fn()
  const tap = (currentTab: string, selector: string) =>
    draw(ListItem, { item: order, currentTab, onGoSingleOrder, onGetPick })
      .querySelector<HTMLElement>(selector)!
      .click()
  tap('will_get_num', 'article')
  tap('will_pick_num', 'button')
  expect(onGoSingleOrder).not.toHaveBeenCalled()
  expect(onGetPick).toHaveBeenCalledOnce()
  tap('will_pick_num', 'article')
  expect(onGoSingleOrder).toHaveBeenCalledOnce()
})

// The amounts come as text or numbers and have to be compared as numbers: as text, '9' is greater
// than '10', and nine missing of ten would pass for all.
test.each([
  [{ number: 3 }, '', false],
  [{ number: '3', out_goods_num: '1' }, '部分缺货', false],
  [{ number: '10', out_goods_num: '9' }, '部分缺货', true],
  [{ number: 2, out_goods_num: 2 }, '全部缺货', true],
])('a picked order tells what was missing: %o', (line, band, isMarked) => {
  const root = draw(DoneCard, { doneitem: { ...order, goodsArr: [line] } })
  expect(root.querySelector('.band')?.textContent ?? '').toBe(band)
  expect(!!root.querySelector('b.missing')).toBe(isMarked)
})
