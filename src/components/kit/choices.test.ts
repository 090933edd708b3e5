/*
 * Mounts the single and the multiple choice and drives them as a user would, by tapping rows and
 * typing into the search. Results are read from the confirm callback and the marked rows. Much of
 * it concerns keys: they may come as numbers or as text, and must survive filtering and disabled
 * rows.
 */
import { createApp, nextTick, type Component } from 'vue'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import CheckboxGroup from './CheckboxGroup.vue'
import Picker from './Picker.vue'

// Typing is debounced, so the clock is faked before anything is mounted and `search` can move it
// on.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function show(component: Component, props: Record<string, unknown>) {
  const onConfirm = vi.fn()
  const root = document.createElement('div')
  createApp(component, { ...props, onConfirm }).mount(root)

  const rows = (marked = '') => [...root.querySelectorAll<HTMLElement>(`li${marked}`)]
  const texts = (items: HTMLElement[]) => items.map((item) => item.textContent!.trim())
  return {
    onConfirm,
    rows: () => texts(rows()),
    chosen: () => texts(rows(':is([aria-selected=true],[aria-checked=true])')),
    text: () => root.textContent!,
    canSearch: () => Boolean(root.querySelector('input')),
    /** Taps the row that contains this text, or else the element with this selector. */
    async tap(target: string) {
      // The first row containing the text wins. `门店1` is also part of `门店10`, so this relies on
      // the shorter name being listed first.
      const row = rows().find((item) => item.textContent!.includes(target))
      ;(row ?? root.querySelector<HTMLElement>(target)!).click()
      await nextTick()
    },
    async search(keyword: string) {
      const input = root.querySelector('input')!
      input.value = keyword
      input.dispatchEvent(new Event('input'))
      // Lets the pause after typing pass, so the rows are filtered when this returns.
      await vi.advanceTimersByTimeAsync(300)
    },
  }
}

const shops = Array.from({ length: 12 }, (_, index) => ({ id: index + 1, title: `门店${index + 1}` }))

describe('Picker', () => {
  const names = shops.map(({ title }) => title)

  it.each([
    ['numbers', 1, '3'],
    ['texts', '1', 3],
  ])('finds the current and the recommended entry by %s', async (_, value, recommend) => {
    // Whole-number keys of an object are listed in rising order, so the row for 0 comes first
    // although 3 is written first.
    const picker = show(Picker, {
      itemData: { 3: '播放三次', 0: '不播放', 1: '播放一次' },
      value,
      recommend,
      showSearch: true,
    })
    expect(picker.rows()).toEqual(['不播放', '播放一次', '播放三次(推荐)'])
    expect(picker.chosen()).toEqual(['播放一次'])
    await picker.tap('播放三次')
    // Keys of a record are handed back as text, whatever type `value` had.
    expect(picker.onConfirm).toHaveBeenCalledWith('3', '播放三次')
    expect(picker.chosen()).toEqual(['播放三次(推荐)'])
  })

  it('marks nothing in a list without a value', () => {
    const picker = show(Picker, { itemData: names.slice(0, 10), showSearch: true })
    expect(picker.chosen()).toEqual([])
    expect(picker.text()).not.toContain('推荐')
    // Ten entries are still too few for a search field in the picker, even with `showSearch`.
    expect(picker.canSearch()).toBe(false)
  })

  it('keeps the keys of the full list in a search', async () => {
    const picker = show(Picker, { itemData: names, showSearch: true })
    await picker.search('店1')
    expect(picker.rows()).toEqual(['门店1', '门店10', '门店11', '门店12'])
    // The key is the position in the full list, 10, and not 2 as among the four rows found.
    await picker.tap('门店11')
    expect(picker.onConfirm).toHaveBeenCalledWith(10, '门店11')
    await picker.search('')
    expect(picker.rows()).toHaveLength(12)
  })
})

describe('CheckboxGroup', () => {
  it('unticks a row that came as text, and hands back the values as the rows hold them', async () => {
    // The empty part and the 0 match no shop and are dropped. What remains is 3 and 5; unticking 3
    // and adding 1 gives the numbers 5 and 1.
    const group = show(CheckboxGroup, { options: shops.slice(0, 9), value: '3,,5,0' })
    expect(group.canSearch()).toBe(false)
    expect(group.chosen()).toEqual(['门店3', '门店5'])
    await group.tap('门店3')
    await group.tap('门店1')
    await group.tap('footer button')
    expect(group.onConfirm).toHaveBeenCalledWith([5, 1])
  })

  it("doesn't list what is disabled, but keeps it ticked and counts it", async () => {
    // Shops 3 and 4 are disabled, by the number 1 and the text '1'. The text '0' must not count as
    // disabled, though it is truthy.
    const states = [0, '0', 1, '1']
    const options = shops.slice(0, 10).map((shop, index) => ({ ...shop, disabled: states[index] }))
    const group = show(CheckboxGroup, { options, value: [3, 1], isAll: false })
    expect(group.canSearch()).toBe(true)
    expect(group.rows()).toEqual([1, 2, 5, 6, 7, 8, 9, 10].map((id) => `门店${id}`))
    // The count includes shop 3, which is ticked but not listed.
    expect(group.text()).toContain('已选择2个门店')
    expect(group.text()).not.toContain('全选')
    await group.tap('门店2')
    await group.tap('footer button')
    expect(group.onConfirm).toHaveBeenCalledWith([3, 1, 2])
  })

  it('ticks and unticks all that it lists, and leaves the rest as it is', async () => {
    const options = shops.slice(0, 3).map((shop, index) => ({ ...shop, disable: index ? 0 : 1 }))
    // Shop 1 is disabled and 99 isn't among the options. Ticking all puts these two first and the
    // listed rows 2 and 3 after them; unticking all leaves just the two.
    const group = show(CheckboxGroup, { options, value: [1, 2, 99] })
    await group.tap('.head')
    await group.tap('footer button')
    await group.tap('.head')
    await group.tap('footer button')
    expect(group.onConfirm.mock.calls).toEqual([[[1, 99, 2, 3]], [[1, 99]]])
  })

  it('keeps through a search what nobody could tick again', async () => {
    const options = shops.map((shop) => ({ ...shop, disable: shop.id === 1 ? 1 : 0 }))
    const group = show(CheckboxGroup, { options, value: [1, 2, 99], filterKey: 'title' })
    await group.search('店3')
    await group.tap('门店3')
    await group.tap('footer button')
    // The search drops 2, which the user could tick again, but keeps the disabled 1 and the
    // unknown 99.
    expect(group.onConfirm).toHaveBeenCalledWith([1, 99, 3])
  })

  it('starts the choice anew with a search and ticks all rows that it found', async () => {
    const group = show(CheckboxGroup, { options: shops, value: [2], filterKey: 'title' })
    await group.search('店12')
    expect(group.text()).toContain('已选择0个门店')
    // A second search works on the full list again, not on the single row found before.
    await group.search('店1')
    await group.tap('.head')
    expect(group.chosen()).toEqual(['门店1', '门店10', '门店11', '门店12'])
    await group.tap('footer button')
    expect(group.onConfirm).toHaveBeenCalledWith([1, 10, 11, 12])
    await group.tap('.head')
    expect(group.chosen()).toEqual([])
    await group.search('没有')
    expect(group.text()).toContain('暂无匹配数据')
  })
})
