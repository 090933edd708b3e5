/*
 * Checks that `modeMemory` changes the given `params` in place and keeps the options of each mode
 * apart. The tests select entries of the real option lists, so they also depend on the order and
 * the first options of those.
 */
import { expect, test } from 'vitest'
import { MODE_AUTO_OPTIONS, MODE_HAND_OPTIONS } from '@/lib/const/setting_delivery'
import { modeMemory } from './modeMemory'

const [one, atOnce, inTurn] = MODE_HAND_OPTIONS

test('a mode that is chosen again has its options as they were left', () => {
  const params = { type: 'hand' as const, mode: '3', checked: '2', interval_time: 5 }
  const { selectMode, selectOption } = modeMemory(params)
  selectMode(atOnce!)
  expect(params).toEqual({ type: 'hand', mode: 2, checked: 1, interval_time: 5 })
  selectOption('checked', 4)
  selectMode(one!)
  expect(params).toMatchObject({ mode: 1, checked: 1 })
  // The mode began as the text "3" but is remembered under the number 3, so this entry finds it,
  // with `checked` still a text.
  selectMode(inTurn!)
  expect(params).toMatchObject({ mode: 3, checked: '2', interval_time: 5 })
  selectMode(atOnce!)
  expect(params).toMatchObject({ mode: 2, checked: 4 })
})

test('a mode without options leaves those of the others alone, and what is empty becomes 0', () => {
  const params = { type: 'auto' as const, mode: 3, checked: 2, interval_time: '' }
  const { selectMode } = modeMemory(params)
  selectMode(MODE_AUTO_OPTIONS[0]!)
  expect(params).toEqual({ type: 'auto', mode: 1, checked: 2, interval_time: '' })
  selectMode(MODE_AUTO_OPTIONS[2]!)
  expect(params).toEqual({ type: 'auto', mode: 3, checked: 2, interval_time: 0 })
})
