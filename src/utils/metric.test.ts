/*
 * Checks the timer kept between calls with the same `methodKey`, on a fake clock, by reading the
 * last report handed to the mocked `sendTelemetry`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Metric } from './metric'
import { sendTelemetry } from './telemetry'

vi.mock('./telemetry')
afterEach(() => void vi.useRealTimers())

test('a step is timed from its start to the next figure', () => {
  vi.useFakeTimers()
  const send = (status: string) => {
    Metric.setMetric('submit', { methodKey: 'submit', status, network: 'own' })
    return vi.mocked(sendTelemetry).mock.lastCall![1]
  }
  expect(send('start')).toMatchObject({ key: 'submit', value: 1, tags: { status: 'start', network: 'own' } })
  vi.advanceTimersByTime(250)
  expect(send('success')).toMatchObject({ value: 250, tags: { responseTime: 250 } })
  // The first success deleted the start time, so this one has nothing to measure and reports 1.
  expect(send('success')).toMatchObject({
    value: 1,
    tags: expect.not.objectContaining({ responseTime: 250 }),
  })
})
