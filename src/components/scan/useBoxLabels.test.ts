/*
 * Feeds label texts to `take` on fake timers, with `$api.call` and `player.play` spied on, so no
 * box is bound and nothing is spoken. The tests then look at the outlets of a reading: the
 * request, the toast, `restart` and `onBound`. The service refuses by default, which keeps the
 * scan going; the last test lets the binding succeed, which ends it.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { changePage } from '@/utils/layers'
import { player } from '@/utils/player'
import { toast } from '@/utils/toast'
import { useBoxLabels } from './useBoxLabels'

vi.useFakeTimers()
afterAll(() => void vi.useRealTimers())

const label = (machine_code: string | number, machine_secret: string | number = 'k7') =>
  JSON.stringify({ data: { machine_code, machine_secret, model: 'S' } })

const call = vi.spyOn($api, 'call')
const play = vi.spyOn(player, 'play').mockResolvedValue()
const restart = vi.fn()
const onBound = vi.fn()
const sent = () => call.mock.calls.map(([, fields]) => (fields as { machine_code: string }).machine_code)

beforeEach(() => {
  vi.clearAllMocks()
  toast.value = undefined
  call.mockRejectedValue({ errno: 0, message: '该盒子已绑定' })
})

test.each<[what: string, reads: (string | number)[], sent: string[]]>([
  ['what stays in view is sent once', [label('A'), label('A'), 400, label('A'), 9900, label('A')], ['A']],
  [
    'it counts as new 10 s after it was last ignored',
    [label('A'), label('A'), 10_000, label('A')],
    ['A', 'A'],
  ],
  ['one that was read only once is ignored however late', [label('A'), 60_000, label('A')], ['A']],
  ['another one is sent at once', [label('A'), label('B'), label('A')], ['A', 'B', 'A']],
])('%s', async (_what, steps, expected) => {
  const { take } = useBoxLabels({ restart, onBound })
  // The 10 s run from the last ignored reading, not the first. In the first row A is ignored at 0
  // and at 400 ms, so at 10,300 ms only 9900 ms have passed and it is still old.
  for (const step of steps) {
    if (typeof step === 'number') await vi.advanceTimersByTimeAsync(step)
    else await take(step)
  }
  // Gives a restart that still waits on a timer time to run. One is due for each reading, whether
  // it was refused or ignored, or the scanner would stand still.
  await vi.advanceTimersByTimeAsync(500)
  expect(sent()).toEqual(expected)
  expect(restart).toHaveBeenCalledTimes(steps.filter((step) => typeof step === 'string').length)
  expect(onBound).not.toHaveBeenCalled()
})

test.each([
  'https://quelvor.example/',
  '6901234567892',
  'null',
  '{"machine_code":"A","machine_secret":"k7"}',
  '{"data":{"machine_code":"A"}}',
  label('A', ''),
])('a code that is no label of a box binds nothing, and scanning goes on: %s', async (code) => {
  // Two of the codes, "null" and the digits, are valid JSON but no object, so parsing alone
  // doesn't tell a label.
  await useBoxLabels({ restart, onBound }).take(code)
  expect(call).not.toHaveBeenCalled()
  expect(toast.value?.text).toBe('对准底部标签的二维码')
  expect(restart).toHaveBeenCalledOnce()
})

test('a refusal is shown and spoken before the next code is read', async () => {
  let end = () => {}
  play.mockReturnValueOnce(new Promise((resolve) => (end = resolve)))
  // Not awaited yet, because `take` waits for the speech, which lasts until `end()` is called.
  const reading = useBoxLabels({ restart, onBound }).take(label('A'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(toast.value?.text).toBe('该盒子已绑定')
  expect(play).toHaveBeenCalledWith('该盒子已绑定')
  expect(restart).not.toHaveBeenCalled()
  end()
  await reading
  expect(restart).toHaveBeenCalledOnce()
})

test('who has left is told that the box was refused, and hears nothing', async () => {
  call.mockImplementationOnce(async () => {
    await Promise.resolve()
    // By now `take` has called `onThisPage`, so `isHere()` is false when the refusal arrives.
    changePage({ key: 'orders', isBrowser: false })
    throw { errno: 0, message: '该盒子已绑定' }
  })
  await useBoxLabels({ restart, onBound }).take(label('A'))
  expect(toast.value?.text).toBe('该盒子已绑定')
  expect([play, restart, onBound].map(({ mock }) => mock.calls)).toEqual([[], [], []])
})

test('numbers are sent as their digits; a box that is bound ends the scan', async () => {
  call.mockResolvedValue({ data: undefined })
  await useBoxLabels({ restart, onBound }).take(label(7001, 42))
  // `bind` passes the label's fields on unchanged, so it is `readLabel` that turns 7001 and 42
  // into texts and leaves out `model`.
  expect(call).toHaveBeenCalledWith('/hardware/boxBind/', { machine_code: '7001', machine_secret: '42' })
  expect(onBound).toHaveBeenCalledOnce()
  expect(restart).not.toHaveBeenCalled()
})
