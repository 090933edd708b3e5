/*
 * Checks compareVersions in both directions, by sign alone.
 */
import { expect, test } from 'vitest'
import { compareVersions } from './version'

test.each([
  ['1.0.10', '1.0.9', 1],
  ['6.8.9.2', '6.8.9.10', -1],
  ['10', '9.9', 1],
  ['6.8.9', '6.8.9', 0],
  ['6.8', '6.8.0', 0],
  ['6.8.', '6.8', 0],
  ['6.9', '6.8.9.194', 1],
  ['6.8.9.194', '6.8.9', 1],
  ['1.0.b', '1.0.a', 1],
  ['1.0.beta', '1.0.5', 1],
])('%s against %s', (a, b, order) => {
  expect(Math.sign(compareVersions(a, b))).toBe(order)
  // For equal versions this stays 0: -order would be -0, which toBe tells apart from 0.
  expect(Math.sign(compareVersions(b, a))).toBe(order && -order)
})
