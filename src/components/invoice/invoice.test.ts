/*
 * Covers how invoice codes become labels, how a picker marks the current value and returns the
 * chosen one, and what the reason tiles report. The picker itself is replaced by one that answers
 * at once, so only the conversion around it is tested. The reason selector is mounted for real,
 * and its reports are read from a spy.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { pickOne } from '@/composables/pickers'
import { getNameByVal } from './getNameByVal'
import { invoicePickers } from './invoicePickers'
import ReasonSelector from './ReasonSelector.vue'

// Key 1 is the second row, whose value in the picker test is the text '1'.
vi.mock('@/composables/pickers', () => ({ pickOne: vi.fn(async () => ({ key: 1, label: '' })) }))

test('a value is named by the last entry that holds it, as number or text', () => {
  const entries = [
    { title: '个人', value: 0 },
    { title: '旧称', value: '1' },
    { title: '公司', value: 1 },
    { title: undefined, value: 2 },
    { value: 0 },
  ]
  // For 1 the entry after '旧称' wins. For 0 the last entry has no `title` and is passed over, so
  // '个人' stays.
  const nameOf = (value: unknown) => getNameByVal('title', 'value', value, entries)
  expect(['1', 1, 0, 2, 3].map(nameOf)).toEqual(['公司', '公司', '个人', '', ''])
  expect(getNameByVal('title', 'value', 1, { a: entries[2]! })).toBe('公司')
  expect(getNameByVal('title', 'value', 1)).toBe('')
})

// Values are compared as numbers: '' becomes 0, while 'x' becomes NaN, which equals nothing, not
// even the row with 'x'.
test.each([
  ['1', 1],
  [1, 1],
  ['', 0],
  ['x', -1],
])(
  'with %s as the current value row %i is marked, and the choice comes as the service wrote it',
  async (popVal, row) => {
    const listData = [
      { title: '个人', value: 0 },
      { title: '公司', value: '1' },
      { title: '其他', value: 'x' },
    ]
    expect(await invoicePickers({ title: '抬头类型', listData, popVal })).toBe('1')
    expect(pickOne).toHaveBeenLastCalledWith(expect.objectContaining({ value: row }))
  },
)

test('every tap and every change of the own words is reported, and these wait for their reason', async () => {
  const select = vi.fn()
  const root = document.createElement('div')
  // Objects list integer-like keys in ascending order, so 99 comes last although it is written
  // first.
  const tagData = { 99: '其他原因', 2: '金额有误', 1: '抬头有误' }
  const app = createApp(ReasonSelector, { title: '作废', tagData, onSelect: select })
  app.mount(root)
  const tiles = [...root.querySelectorAll('button')]
  expect(tiles.map(({ textContent }) => textContent.trim())).toEqual(['抬头有误', '金额有误', '其他原因'])
  const reported = async (act: () => void) => {
    act()
    await vi.waitFor(() => expect(select).toHaveBeenCalled())
    const reports = select.mock.calls.map(([reason]) => reason)
    select.mockClear()
    return reports
  }
  const words = () => vi.waitFor(() => root.querySelector('textarea') ?? Promise.reject())

  expect(await reported(() => tiles[2]!.click())).toEqual([{ key: '99', val: '' }])
  const box = await words()
  const type = (text: string) => () => {
    box.value = text
    box.dispatchEvent(new Event('input'))
  }
  expect(await reported(type('换抬头'))).toEqual([{ key: '99', val: '换抬头' }])
  expect(await reported(() => tiles[0]!.click())).toEqual([{ key: '1', val: '抬头有误' }])
  await vi.waitFor(() => expect(root.querySelector('textarea')).toBeNull())
  expect(await reported(() => tiles[2]!.click())).toEqual([{ key: '99', val: '换抬头' }])
  expect((await words()).value).toBe('换抬头')
  app.unmount()
})
