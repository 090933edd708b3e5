/*
 * Ticks shops and types counts as the page would, and checks that pieces are never promised twice.
 * The total is a ref, so a test can change it after shops have been ticked and see the shares
 * follow.
 */
import { beforeEach, expect, test } from 'vitest'
import { ref } from 'vue'
import { $toast, toast } from '@/utils/toast'
import { splitModes, useSplit } from './useSplit'

const shops = [1, 2, 3, 4, 5, 6].map((id) => ({ id }))
const total = ref(0)
/**
 * The total is set before ticking, because `tick` takes back a shop that exceeds it.
 */
const split = (pieces: number, ...ids: number[]) => {
  total.value = pieces
  const made = useSplit(
    () => shops,
    () => total.value,
  )
  for (const id of ids) made.tick({ id })
  return made
}

beforeEach(() => $toast.close())

// Ten pieces for three shops give 3 each, and the last shop gets the odd one. Two pieces give a
// share of 0, so the first shop gets both.
test.each([
  [9, [3, 3, 3]],
  [10, [3, 3, 4]],
  [2, [2, 0, 0]],
])('%i pieces are shared out evenly as %j, or all go to each shop', (pieces, expected) => {
  // Three shops couldn't be ticked with only 2 pieces, so the total changes afterwards. The shares
  // follow the order of the shop list, not that of ticking.
  const { mode, shares } = split(10, 5, 1, 3)
  total.value = pieces
  expect([...shares.value]).toEqual([1, 3, 5].map((id, at) => [id, expected[at]]))
  mode.value = splitModes.find(({ name }) => name === '固定配额')!.value
  expect([...shares.value]).toEqual([1, 3, 5].map((id) => [id, pieces]))
})

test('no more shops can be ticked than there are pieces', () => {
  const { ticked, isAll, tick, tickAll } = split(2, 1, 2)
  expect(toast.value).toBeUndefined()
  tick({ id: 3 })
  expect([...ticked]).toEqual([1, 2])
  expect(toast.value?.text).toBe('商品数量应大于门店数量')

  // `tickAll` clears the ticks before it checks the total, so being refused for 6 shops also loses
  // the two that were ticked.
  tickAll(true)
  expect(ticked.size).toBe(0)
  total.value = 6
  tickAll(true)
  expect([ticked.size, isAll.value]).toEqual([6, true])
  tick({ id: 4 })
  expect([ticked.size, isAll.value]).toEqual([5, false])
})

test('what is typed for the shops never adds up to more than there is', () => {
  // Shop 1 takes 5 of 8, so the 6 for shop 2 is cut to 3 and nothing is left for shop 3. Text
  // without digits removes the shop's count, which is why shop 2 is missing at the end.
  const { counts, count } = split(8, 1, 2, 3)
  expect(count({ id: 1 }, '5')).toBe('5')
  expect(toast.value).toBeUndefined()
  expect(count({ id: 2 }, '6')).toBe('3')
  expect(toast.value?.text).toBe('输入的值不能大于商品数量')
  expect(count({ id: 3 }, '1')).toBe('0')
  expect(count({ id: 2 }, 'x')).toBe('')
  expect(count({ id: 3 }, '0.5')).toBe('0.')
  expect([...counts]).toEqual([
    [1, 5],
    [3, 0],
  ])
})
