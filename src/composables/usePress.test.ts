/*
 * Feeds one pointer press and its click to the handlers and records which callback ran.
 */
import { expect, test } from 'vitest'
import { usePress } from './usePress'

// 300 ms is still a tap, since only more than `HOLD` counts as held. A vertical shift of 1 cancels
// both, 0.75 doesn't, and sideways movement is ignored.
test.each([
  { told: 'tap', ms: 300 },
  { told: 'hold', ms: 301 },
  { told: 'nothing', ms: 100, up: 1 },
  { told: 'nothing', ms: 400, up: -1 },
  { told: 'tap', ms: 100, up: -0.75 },
  { told: 'hold', ms: 400, up: -0.75 },
  { told: 'tap', ms: 100, side: 9 },
])('a finger down for $ms ms tells $told', ({ told, ms, up = 0, side = 0 }) => {
  const heard: string[] = []
  const press = usePress({ tap: () => heard.push('tap'), hold: () => heard.push('hold') })
  const at = (clientX: number, clientY: number, timeStamp: number) =>
    ({ clientX, clientY, timeStamp }) as PointerEvent
  press.pointerdown(at(0, 50.5, 0))
  press.pointerup(at(side, 50.5 + up, ms))
  press.click({ detail: 1 } as MouseEvent)
  expect(heard).toEqual(told === 'nothing' ? [] : [told])
})
