/*
 * Turns what the microphone hears into an AMR file with its length, or into recognised text. Both
 * exports are ended by an `AbortSignal`, and aborting is the normal way to finish, not a failure:
 * `record` then delivers its clip, and `recognise` answers '' if no text has come yet.
 */
import { amrOf, codec, secondsOfAmr } from './amr'
import { PlatformError, REFUSED, UNSUPPORTED } from './error'

/** Records from the microphone until `stop`, then switches the microphone off. */
async function listen(stop: AbortSignal) {
  // Pages without https have no media devices at all.
  const stream = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined)
  if (!stream) throw new PlatformError(REFUSED, '无法使用麦克风')
  try {
    const recorder = new MediaRecorder(stream)
    const parts: Blob[] = []
    await new Promise((resolve, reject) => {
      recorder.ondataavailable = ({ data }) => parts.push(data)
      recorder.onstop = resolve
      recorder.onerror = reject
      recorder.start()
      // The signal may have been aborted while the user was still being asked for the microphone.
      // That event doesn't come again, so without this check the recording would never end.
      if (stop.aborted) recorder.stop()
      else stop.addEventListener('abort', () => recorder.stop(), { once: true })
    })
    // The recorder hands over its last data before `onstop`, so `parts` is complete here.
    return new Blob(parts)
  } finally {
    for (const track of stream.getTracks()) track.stop()
  }
}

export async function record(stop: AbortSignal) {
  // The AMR code loads while the user speaks.
  codec().catch(() => {})
  const heard = await listen(stop)
  try {
    const bytes = await amrOf(heard)
    const file = new File([bytes], `${Date.now()}.amr`, { type: 'audio/amr' })
    return { file, duration: secondsOfAmr(bytes) }
  } catch {
    throw new PlatformError(REFUSED, '录音失败')
  }
}

interface Recogniser {
  lang: string
  start(): void
  abort(): void
  onresult: (event: { results: { transcript: string }[][] }) => void
  onerror: () => void
  onend: () => void
}

export function recognise(stop: AbortSignal): Promise<string> {
  const { SpeechRecognition, webkitSpeechRecognition } = globalThis as {
    SpeechRecognition?: new () => Recogniser
    webkitSpeechRecognition?: new () => Recogniser
  }
  const Recogniser = SpeechRecognition ?? webkitSpeechRecognition
  return new Promise((resolve, reject) => {
    // Thrown inside the promise's executor, this rejects the promise.
    if (!Recogniser) throw new PlatformError(UNSUPPORTED, '浏览器不支持语音识别')
    // The user stopped while this file was still loading.
    if (stop.aborted) return resolve('')
    const recogniser = new Recogniser()
    recogniser.lang = 'zh-CN'
    recogniser.onresult = ({ results }) => resolve(results[0][0].transcript)
    // `onend` also follows a successful result, but the promise is settled by then and the late
    // call changes nothing.
    recogniser.onerror = recogniser.onend = () => {
      if (stop.aborted) resolve('')
      else reject(new PlatformError(REFUSED, '语音识别失败'))
    }
    stop.addEventListener('abort', () => recogniser.abort(), { once: true })
    recogniser.start()
  })
}
