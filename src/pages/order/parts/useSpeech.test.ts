/*
 * Runs the speech composable inside a real mounted component, with the microphone and the server
 * call replaced by mocks. A test presses and releases, answers a recognition through `hear`, lets
 * pending promises finish with `settle`, then checks the texts on show and the commands sent. The
 * mocks are shared by all tests, so the setup before each one empties `hear` and resets the
 * server's answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { $api } from '@/api'
import { platform } from '@/platform'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import { useSpeech } from './useSpeech'

/** The recognitions that still listen: each entry answers one with the words it has heard. */
let hear: ((text: string) => void)[] = []
vi.spyOn(platform.microphone, 'recognise').mockImplementation(
  (stop) =>
    new Promise((resolve) => {
      hear.push(resolve)
      // A promise settles only once, so words that arrive for an aborted recognition are dropped.
      stop.addEventListener('abort', () => resolve(''))
    }),
)
const ask = vi.spyOn($api, 'call')
const sent = () => ask.mock.calls.map(([, fields]) => fields)

let speech: ReturnType<typeof useSpeech>
let leave: () => void
/**
 * Advancing by 0 ms runs pending promise callbacks without bringing the 500 ms hold any closer.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)
const shown = () => Object.values(speech.words.value)

beforeEach(() => {
  vi.useFakeTimers()
  hear = []
  ask.mockReset().mockResolvedValue({ data: { text: '维墨15号已发顺丰', cancel: '维墨15号取消配送' } })
  // The composable runs in `setup` so that unmounting the app can stand for leaving the page.
  const app = createApp({ setup: () => ((speech = useSpeech()), () => null) })
  app.mount(document.createElement('div'))
  leave = () => app.unmount()
})
afterEach(() => {
  leave()
  vi.useRealTimers()
})

function tap() {
  speech.press(600)
  speech.release()
}

test('a held press listens; moved up it takes back what was said', async () => {
  speech.press(600)
  speech.move(500)
  expect(shown()).toEqual(['您可以对我说', '维墨15号发顺丰', '按住说话'])
  vi.advanceTimersByTime(500)
  expect(shown()).toEqual(['小沃正在听，请说话', '', '松开结束'])
  // From 600 to 549 is 51 upwards, which takes the words back; at 550, a distance of 50, they are
  // kept again.
  speech.move(549)
  expect(shown()).toEqual(['是不是想撤回语音？', '松开手指，取消录入', '下滑继续录入'])
  speech.move(550)
  expect(shown()[2]).toBe('松开结束')
  speech.move(400)
  speech.release()
  // `hear` never shrinks within a test, so length 0 proves that no recognition was requested.
  expect([speech.isListening.value, hear.length]).toEqual([false, 0])
})

test('a command is sent once, and its result tells how to undo it', async () => {
  tap()
  expect(shown()).toEqual(['正在识别中', '维墨15号发顺丰', '按住说话'])
  hear[0]!('维墨15号发顺丰')
  await settle()
  expect(sent()).toEqual([{ text: '维墨15号发顺丰' }])
  expect(shown().slice(0, 2)).toEqual(['如需取消，可以说“维墨15号取消配送”', '维墨15号已发顺丰'])
})

test('a new press, and leaving, end what was begun', async () => {
  tap()
  tap()
  hear[0]!('维墨15号发顺丰')
  await settle()
  tap()
  leave()
  hear[2]!('维墨15号发闪送')
  await settle()
  expect(sent()).toEqual([])
})

test('the next command can be said while one is carried out, whose result is told all the same', async () => {
  let answer = (_reply: object) => {}
  // The reply stays open until `answer` is called, which keeps the first command under way during
  // the second.
  ask.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  tap()
  hear[0]!('维墨15号发顺丰')
  await settle()
  tap()
  hear[1]!('维墨15号发顺丰')
  await settle()
  expect(sent(), 'said twice, done once').toHaveLength(1)
  speech.press(600)
  vi.advanceTimersByTime(500)
  answer({ data: { text: '维墨15号已发顺丰', cancel: '维墨15号取消配送' } })
  await settle()
  expect(toast.value?.text).toBe('维墨15号已发顺丰')
  // The result arrives during a new press, so it appears as a toast and the listening prompt
  // stays.
  expect(shown()[0]).toBe('小沃正在听，请说话')
})

test('a refusal says why; without an answer nobody is told to try again', async () => {
  ask.mockRejectedValueOnce({ errno: 0, message: '没有找到您说的订单' })
  tap()
  hear[0]!('维墨999号发顺丰')
  await settle()
  expect(toast.value?.text).toBe('没有找到您说的订单')
  expect(shown().slice(0, 2)).toEqual(['正在识别中', '语音识别失败，再试一下'])

  // Without `errno` the failure is no refusal by the server: the command may have been carried
  // out, and repeating it could do it twice.
  ask.mockRejectedValueOnce({ message: 'Failed to fetch' })
  tap()
  hear[1]!('维墨15号发顺丰')
  await settle()
  expect(shown()[1]).not.toContain('再试')
  expect(dialogs.map(({ title }) => title)).toEqual(['操作可能已生效'])
})
