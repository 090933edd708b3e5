/*
 * Checks the texts for route lengths and durations, and the straight-line distance.
 */
import { expect, test } from 'vitest'
import { distanceText, metresBetween, minutesText } from './distance'

test('a distance as people read it', () => {
  expect([undefined, 0, 999, 1000, 1001, 2340].map(distanceText)).toEqual([
    '',
    '',
    '999米',
    '1 公里',
    '1.1 公里',
    '2.4 公里',
  ])
  // 90 seconds are 1.5 minutes, rounded to 2; 20 seconds round to 0.
  expect([undefined, 20, 90].map(minutesText)).toEqual(['', '0', '2'])
  // One degree of latitude, in metres
  expect(metresBetween({ lng: 120, lat: 30 }, { lng: 120, lat: 31 })).toBeCloseTo(111_195, -1)
})
