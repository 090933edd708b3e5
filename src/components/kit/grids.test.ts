import { describe, expect, it } from 'vitest'
import { gridOf, isChosen, type GridChoice } from './grids'

const marked = (type: string, choice: GridChoice) =>
  gridOf(type)
    .filter((entry) => isChosen(entry, choice))
    .map(({ name, input_placeholder }) => name || input_placeholder)

describe('marks of the grid', () => {
  it.each<[string, GridChoice, string[]]>([
    ['time', { key: 'print', value: 5 }, ['5']],
    ['time', { value: '5' }, ['5']],
    ['time', { type: 'customer', value: '5' }, ['其他时间']],
    ['tip', { type: 'input', value: '7' }, ['其他金额']],
    ['add_tip', { name: '不加', value: 0 }, ['不加']],
    ['subscribe_time', { value: 0 }, []],
    ['dada', { value: 1 }, []],
  ])('%s with %o', (type, choice, names) => {
    expect(marked(type, choice)).toEqual(names)
  })
})
