/*
 * Holds and releases the voice button under fake timers, with a fake microphone and an upload that
 * stays pending until the test calls its entry in `answers`. Each upload answers with the duration
 * from its own address, so `sent` shows which recordings went out, by their length in seconds, and
 * in what order.
 */
import { effectScope } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platform, PlatformError } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { eventBus } from '@/utils/eventBus'
import { toast } from '@/utils/toast'
import { useVoiceMessage } from './useVoiceMessage'

let sent: string[]
let answers: (() => void)[]
let record: ReturnType<typeof vi.spyOn>
let scope: ReturnType<typeof effectScope>
let voice: ReturnType<typeof useVoiceMessage>

/**
 * Advancing by zero lets pending promises run on without making a recording longer.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

/** A recorder whose clip is as long as the button was held. */
function microphone() {
  const start = Date.now()
  let stop = () => {}
  const clip = new Promise<{ file: File; duration: number }>((resolve) => {
    stop = () => resolve({ file: new File([], `${start}.amr`), duration: (Date.now() - start) / 1000 })
  })
  return { clip, stop }
}

async function hold(seconds: number) {
  // Not awaited, because `press` ends only after the upload has been answered. The button is still
  // held when `hold` returns.
  void voice.press()
  await vi.advanceTimersByTimeAsync(seconds * 1000)
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  sent = []
  answers = []
  toast.value = undefined
  record = vi.spyOn(platform.microphone, 'record').mockImplementation(microphone)
  vi.spyOn(useAppStore(), 'upload').mockImplementation(
    ({ url }) =>
      new Promise((resolve) => answers.push(() => resolve({ data: { url: url!.split('duration=')[1] } }))),
  )
  scope = effectScope()
  voice = scope.run(() => useVoiceMessage((url) => sent.push(url)))!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('what was let go is sent, whatever comes after it', async () => {
  await hold(3)
  voice.release()
  await settle()

  await hold(2)
  voice.isCancelling.value = true
  voice.release()
  // A new press clears `isCancelling`, so this recording is sent although the one before was
  // dropped.
  await hold(5)
  voice.release()
  await settle()
  await hold(4)
  scope.stop()

  // The uploads of 3 and 5 seconds are answered in reverse after the scope has stopped: both are
  // still sent, in the order of their answers. The dropped 2 and 4 seconds never reached the
  // upload.
  for (const answer of [...answers].reverse()) answer()
  await settle()
  expect(sent).toEqual(['5', '3'])
})

test.each([
  ['the app in the background', () => eventBus.$emit('appPause')],
  ['a page that is left', () => scope.stop()],
])('%s ends a recording and sends nothing', async (_name, end) => {
  await hold(3)
  end()
  voice.release()
  await settle()
  expect([voice.held.value, answers]).toEqual([undefined, []])
})

test('says why nothing is sent', async () => {
  await hold(0.5)
  voice.release()
  await settle()
  expect(toast.value?.text).toBe('说话时间太短！')

  const refusal = Promise.reject(new PlatformError(-2, '无法使用麦克风'))
  record.mockReturnValue({ clip: refusal, stop() {} })
  // Nobody releases the button here: the failed recording clears `held` by itself.
  await hold(1)
  expect([toast.value?.text, voice.held.value, answers]).toEqual(['无法使用麦克风', undefined, []])
})
