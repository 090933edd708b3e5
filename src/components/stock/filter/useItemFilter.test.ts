/*
 * Plays the taps on the category filter against a small configuration: two first-level categories,
 * of which only the first has a subcategory. A choice shows in `category` at once but reaches
 * `params` only through `ask`, so the helper `asked` calls that before it reads both.
 */
import { shallowRef } from 'vue'
import { expect, test } from 'vitest'
import type { StockConfig } from '@/types/stock'
import { useItemFilter } from './useItemFilter'

const config = (): StockConfig => ({
  categorys: [
    { value: 1, name: '粉类', parent_id: '' },
    { value: 2, name: '面粉', parent_id: 1 },
    { value: 3, name: '包装', parent_id: '' },
  ],
  filters: [{ value: 'min', name: '低库存' }],
})

test('a category is chosen in two steps and given up by a second tap, also in another warehouse', () => {
  const known = shallowRef(config())
  const by = useItemFilter(() => known.value)
  const asked = () => {
    by.ask()
    return [by.category.value.name, by.params.value.category]
  }
  const [flour, boxes] = by.tree.value
  expect(by.chooseParent(flour!)).toBe(false)
  by.chooseChild(flour!.child[0]!)
  expect(asked()).toEqual(['面粉', 2])

  // The new configuration has equal ids in new objects. The second tap below still removes the
  // choice, because categories are compared by id.
  known.value = config()
  expect(by.opened.value).toBe(by.tree.value[0]!.value)
  by.chooseChild(by.tree.value[0]!.child[0]!)
  expect(asked()).toEqual(['全部分类', 0])
  by.chooseWhole(flour!)
  // Unlike the other taps, `chooseWhole` doesn't toggle, so a repeated one keeps the choice.
  by.chooseWhole(flour!)
  expect(asked()).toEqual(['粉类', 1])
  expect(by.chooseParent(boxes!)).toBe(true)
  expect(asked()).toEqual(['包装', 3])
})

test.each(['', {}])('a warehouse without categories and filters, sent as %j, offers none', (none) => {
  const by = useItemFilter(() => ({ categorys: none, filters: none }) as never)
  expect([by.tree.value, by.filters.value]).toEqual([[], []])
})
