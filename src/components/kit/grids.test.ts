/*
 * Checks which cell of a built-in grid is marked for a choice, by the name or placeholder of that
 * cell.
 */
import { describe, expect, it } from 'vitest'
import { chosenOf, gridOf, type GridChoice } from './grids'

function marked(type: string, choice: GridChoice) {
  const chosen = chosenOf(gridOf(type), choice)
  // The cell to type has an empty name, so `||` is needed to reach its placeholder.
  return chosen?.name || chosen?.input_placeholder
}

describe('marks of the grid', () => {
  it.each<[string, GridChoice, string | undefined]>([
    ['time', { key: 'print', value: 5 }, '5'],
    ['time', { value: '5' }, '5'],
    ['time', { value: 30 }, '其他时间'],
    ['time', { type: 'customer', value: '5' }, '其他时间'],
    ['tip', { type: 'input', value: '7' }, '其他金额'],
    ['add_tip', { name: '不加', value: 0 }, '不加'],
    ['subscribe_time', { value: 0 }, undefined],
    ['dada', { value: 1 }, undefined],
  ])('%s with %o', (type, choice, name) => {
    expect(marked(type, choice)).toBe(name)
  })
})
