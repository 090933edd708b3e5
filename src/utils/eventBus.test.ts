/*
 * Checks that a running `$emit` isn't disturbed by a handler that throws and changes the list of
 * handlers while it runs.
 */
import { expect, test, vi } from 'vitest'
import { eventBus } from './eventBus'

test('an event reaches whoever listened when it was sent, in order, whatever the others do', () => {
  const failure = new Error('first')
  const report = vi.fn()
  vi.stubGlobal('reportError', report)
  const heard: string[] = []
  const late = () => heard.push('late')
  const last = () => heard.push('last')
  const first = () => {
    heard.push('first')
    // `$off` and `$on` store a new array, so the loop of the running `$emit` keeps its own.
    eventBus.$off('protocol', last)
    eventBus.$on('protocol', late)
    throw failure
  }
  eventBus.$on('protocol', first)
  eventBus.$on('protocol', last)

  eventBus.$emit('protocol', '12')
  expect(heard).toEqual(['first', 'last'])
  expect(report).toHaveBeenCalledWith(failure)
  eventBus.$emit('protocol', '12')
  expect(heard.slice(2)).toEqual(['first', 'late'])
})
