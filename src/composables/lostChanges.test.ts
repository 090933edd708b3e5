/*
 * Checks that a rejection without `errno` marks its keys as changed, while one with `errno`
 * doesn't.
 */
import { expect, test } from 'vitest'
import { lostChanges } from './lostChanges'

test('what a save without an answer had changed counts as changed until a save succeeds', async () => {
  const lost = lostChanges()
  const fail = (error: object) => () => Promise.reject(error)
  await expect(lost.save(['name'], fail({ errno: 5, message: 'refused' }))).rejects.toMatchObject({
    errno: 5,
  })
  expect(lost.has('name')).toBe(false)
  await expect(lost.save(['name'], fail({ message: '网络开小差' }))).rejects.toBeTruthy()
  await expect(lost.save(['price'], fail({ errno: 5 }))).rejects.toBeTruthy()
  expect(['name', 'price'].map(lost.has)).toEqual([true, false])
  await lost.save(['price'], async () => {})
  // The successful save of `price` alone clears `name` as well.
  expect(lost.has('name')).toBe(false)
})
