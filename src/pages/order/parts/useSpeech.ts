import { onBeforeUnmount, ref } from 'vue'
import { $api, showFailure } from '@/api'
import { mayBeDone } from '@/components/order/changeOrder'
import { platform, PlatformError, REFUSED } from '@/platform'
import { $toast } from '@/utils/toast'

const HOLD = 500
/** If the finger moves up by more pixels than this, the recording is discarded. */
const REACH = 50

const READY = '按住说话'
const idle = { title: '您可以对我说', text: '维墨15号发顺丰', tip: READY }
const listening = { title: '小沃正在听，请说话', text: '', tip: '松开结束' }
const armed = { title: '是不是想撤回语音？', text: '松开手指，取消录入', tip: '下滑继续录入' }
const failed = { text: '语音识别失败，再试一下' }

/** Speech commands: recording, recognition, and the service's result. */
export function useSpeech() {
  const words = ref(idle)
  const isListening = ref(false)
  let start: number | undefined
  let holdTimer: ReturnType<typeof setTimeout> | undefined
  let hearing: AbortController | undefined
  /** The command whose result the page shows. */
  let command = ''
  const underWay = new Set<string>()

  const say = (part: Partial<typeof idle>) => void (words.value = { ...words.value, ...part })

  function press(y: number) {
    stop()
    start = y
    holdTimer = setTimeout(() => {
      isListening.value = true
      say(listening)
    }, HOLD)
  }

  function move(y: number) {
    if (isListening.value) say(start! - y > REACH ? armed : listening)
  }

  function end() {
    clearTimeout(holdTimer)
    isListening.value = false
    start = undefined
  }

  function cancel() {
    if (start === undefined) return
    end()
    say(idle)
  }

  function release() {
    if (start === undefined) return
    if (words.value.tip === armed.tip) return cancel()
    end()
    say({ title: '正在识别中', tip: READY })
    void recognise()
  }

  async function recognise() {
    const { signal } = (hearing = new AbortController())
    try {
      const text = await platform.microphone.recognise(signal)
      if (!signal.aborted) void carryOut(text)
    } catch (error) {
      if (!(error instanceof PlatformError && error.code === REFUSED)) showFailure(error)
      say(failed)
    }
  }

  async function carryOut(text: string) {
    command = text
    say({ text })
    // The user has repeated a command whose answer is slow: it isn't sent twice.
    if (underWay.has(text)) return
    underWay.add(text)
    try {
      const { data } = await $api.call<{ text?: string; cancel?: string }>('/speech/submit/', { text })
      const { text: result = '', cancel: undo = '' } = data ?? {}
      if (command === text) say({ title: `如需取消，可以说“${undo}”`, text: result })
      else $toast(result)
    } catch (error) {
      // Without an answer the command may have been carried out, so the user isn't asked to repeat it.
      const isUnknown = mayBeDone(error, '')
      if (!isUnknown) showFailure(error)
      if (command === text) say(isUnknown ? idle : failed)
    } finally {
      underWay.delete(text)
    }
  }

  /** Stops listening, on a new press or when the page is left. A command that was sent already goes on. */
  function stop() {
    hearing?.abort()
    command = ''
  }

  onBeforeUnmount(() => {
    clearTimeout(holdTimer)
    stop()
  })

  return { words, isListening, press, move, release, cancel }
}
