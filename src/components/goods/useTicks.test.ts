/*
 * Checks which ticks survive when the rows change: some added, all replaced, or none left. The
 * watcher under test tells these cases apart by object identity, so spreading the old array means
 * a further page, and fresh `row` objects mean a reload, even with equal ids. It runs
 * synchronously, so no test awaits anything.
 */
import { expect, test } from 'vitest'
import { shallowRef } from 'vue'
import { useTicks } from './useTicks'

const row = (id: number | string) => ({ id })

test.each([
  [false, false, [2]],
  [true, true, [2, 3]],
])(
  'after "选择全部" and one unticked (sticky: %s) further rows arrive ticked: %s',
  (isAllSticky, isAll, ids) => {
    const rows = shallowRef([row(1), row(2)])
    const ticks = useTicks(rows, { isAllSticky })
    ticks.toggleAll()
    expect(ticks.ids.value).toEqual([1, 2])
    // The text '1' unticks the number 1, as keys are text. Key 2 is left, and row 3 joins it only
    // if "选择全部" is still on.
    ticks.toggle(row('1'))
    rows.value = [...rows.value, row(3)]
    expect([ticks.isAll.value, ticks.ids.value]).toEqual([isAll, ids])
  },
)

test('a list that was loaded anew has lost its ticks, and nothing can be done with none', () => {
  const rows = shallowRef([row(1), row(2), row(3)])
  const ticks = useTicks(rows)
  ticks.toggle(row(3))
  ticks.toggle(row(1))
  expect([ticks.needSome(), ticks.isAll.value]).toEqual([[1, 3], false])
  ticks.toggle(row(2))
  expect(ticks.isAll.value).toBe(true)
  ticks.toggle(row(2))
  rows.value = [row(1), row(2)]
  expect(ticks.needSome).toThrow()
})

test('kept ticks outlast a list that is read again, and what has come to it is unticked', () => {
  const rows = shallowRef([row(1), row(2)])
  const ticks = useTicks(rows, { isKept: true })
  ticks.toggleAll()
  rows.value = [row(3), row(2)]
  expect(ticks.ids.value).toEqual([2])
  // Emptying the list drops the kept key 2, so its return finds no tick.
  rows.value = []
  rows.value = [row(3), row(2)]
  expect(ticks.ids.value).toEqual([])
})

test('another question begins without "选择全部"', () => {
  const rows = shallowRef([row(1)])
  const ticks = useTicks(rows)
  ticks.toggleAll()
  rows.value = []
  rows.value = [row(2), row(3)]
  expect([ticks.isAll.value, ticks.ids.value]).toEqual([false, []])
})

test('where nothing chooses all, a further page arrives unticked', () => {
  const rows = shallowRef([row(1)])
  const ticks = useTicks(rows, { hasAll: false })
  ticks.toggle(row(1))
  rows.value = [...rows.value, row(2)]
  expect(ticks.ids.value).toEqual([1])
})
