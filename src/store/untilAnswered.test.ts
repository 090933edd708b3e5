/*
 * Counts the calls of a mock that rejects by default, to show when a question is repeated and when
 * it is dropped.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { eventBus } from '@/utils/eventBus'
import { forgetMerchant } from './merchant'
import { untilAnswered } from './untilAnswered'

// Open questions are shared by the whole module: one left over would be asked again in the next
// test.
afterEach(forgetMerchant)

const settle = () => new Promise((resolve) => setTimeout(resolve))

test('asks again with the line and the app, until an answer has come or the merchant ends', async () => {
  const ask = vi.fn(() => Promise.reject<void>({ message: '网络开小差' }))
  const find = untilAnswered(ask)
  find()
  await settle()
  window.dispatchEvent(new Event('online'))
  await settle()
  expect(ask).toHaveBeenCalledTimes(2)
  ask.mockResolvedValueOnce()
  eventBus.$emit('appResume')
  await settle()
  // Call 3 was answered, which closed the question, so the count stays at 3.
  window.dispatchEvent(new Event('online'))
  expect(ask).toHaveBeenCalledTimes(3)

  find()
  forgetMerchant()
  await settle()
  window.dispatchEvent(new Event('online'))
  expect(ask).toHaveBeenCalledTimes(4)
})

test('an answer from before the latest change ends nothing', async () => {
  let answer = () => {}
  const ask = vi.fn(() => Promise.reject<void>({ message: '网络开小差' }))
  ask.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const find = untilAnswered(ask)
  find()
  find()
  // Answers turn 1 while `newest` is 2, so the question stays open and the event makes call 3.
  answer()
  await settle()
  window.dispatchEvent(new Event('online'))
  expect(ask).toHaveBeenCalledTimes(3)
})
