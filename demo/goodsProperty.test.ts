/*
 * Walks through the category levels of a platform with the composable alone, without a component,
 * and checks when a choice is final and what a late reply may change.
 */
import { effectScope, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import type { CategoryChoice } from '@/types/goods'
import { useCategoryWalk } from '@/components/goods/property/useCategoryWalk'
import { startDemo } from './testing'

let scope: EffectScope
const walkOn = async (tag: string, choose: (choice: CategoryChoice) => void = () => {}) => {
  // The effect scope takes the place of a component, so that stopping it after the test ends the
  // composable's effects. It must be fresh for each test, as a stopped scope runs nothing.
  const walk = scope.run(() => useCategoryWalk(tag, choose))!
  await vi.waitFor(() => expect(walk.rows.value.length).toBeGreaterThan(0))
  // Looks among the rows shown at the moment of the tap, so a name must belong to the current
  // level.
  const named = (name: string) => walk.rows.value.find((row) => row.name === name)!
  return { ...walk, tap: (name: string) => walk.open(named(name)) }
}

let world: Awaited<ReturnType<typeof startDemo>>
beforeEach(async () => {
  scope = effectScope()
  setActivePinia(createPinia())
  world = await startDemo()
})
afterEach(() => scope.stop())

test('a category without others below it ends the way, but on a platform with three levels', async () => {
  const choose = vi.fn()
  const usual = await walkOn('eleme', choose)
  await usual.tap('其他')
  expect(choose).toHaveBeenCalledWith({ name: '其他', value: [206] })

  const stepwise = await walkOn('ebai', choose)
  await stepwise.tap('蛋糕烘焙')
  await stepwise.tap('定制甜品台')
  expect([stepwise.level.value, stepwise.rows.value]).toEqual([3, []])
  // The one call is the earlier one for eleme: on ebai an empty third level is shown instead of a
  // choice.
  expect(choose).toHaveBeenCalledTimes(1)
})

test('a level that comes late is not put below another one', async () => {
  const { tap, goBack, level, rows } = await walkOn('ebai')
  await tap('蛋糕烘焙')
  world.faults.push({ path: '/goods/tags/', delay: 50, times: 1 })
  const late = tap('面包')
  await tap('生日蛋糕')
  goBack()
  // Awaited last, so that the check sees the state after the delayed reply: still the first level,
  // with its own rows.
  await late
  expect([level.value, rows.value[1]!.name]).toEqual([1, '鲜花绿植'])
})
