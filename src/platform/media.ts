import { PlatformError, REFUSED, UNSUPPORTED } from './error'

export interface Sound {
  player(url: string): Player
  /** Seconds. */
  duration(url: string): Promise<number>
  speak(text: string): { stop(): void }
}

export interface Player {
  /** Resolves at the end of the sound; stays pending after close. */
  play(): Promise<void>
  pause(): void
  stop(): void
  close(): void
}

export interface Microphone {
  record(): Recording
  /** The first text heard; '' when stopped before. */
  recognise(stop: AbortSignal): Promise<string>
}

export interface Recording {
  /** Arrives after `stop`; the duration is in seconds. */
  readonly clip: Promise<{ file: File; duration: number }>
  stop(): void
}

export interface Photo {
  file: File
  /** An address that shows the picture, and from which `fetch` reads it back. */
  path: string
}

export interface Photos {
  take(): Promise<Photo | null>
  pick(max: number): Promise<Photo[]>
  save(photo: Photo): Promise<void>
}

export const sound: Sound = {
  player(url) {
    const audio = new Audio(url)
    return {
      play: () =>
        new Promise((resolve, reject) => {
          const failed = () => reject(new PlatformError(REFUSED, '播放失败'))
          audio.addEventListener('ended', () => resolve(), { once: true })
          audio.addEventListener('error', failed, { once: true })
          audio.play().catch((error: DOMException) => {
            // Paused or closed before the first tone is no failure.
            if (error.name !== 'AbortError') failed()
          })
        }),
      pause: () => audio.pause(),
      stop() {
        audio.pause()
        audio.currentTime = 0
      },
      close() {
        audio.pause()
        audio.removeAttribute('src')
        audio.load()
      },
    }
  },

  async duration(url) {
    const reply = await fetch(url)
    const decoder = new OfflineAudioContext(1, 1, 44100)
    return (await decoder.decodeAudioData(await reply.arrayBuffer())).duration
  },

  speak(text) {
    const words = new SpeechSynthesisUtterance(text)
    words.lang = 'zh-CN'
    words.rate = 1.06
    speechSynthesis.speak(words)
    return { stop: () => speechSynthesis.cancel() }
  },
}

interface Recogniser {
  lang: string
  start(): void
  abort(): void
  onresult: (event: { results: { transcript: string }[][] }) => void
  onerror: () => void
  onend: () => void
}

export const microphone: Microphone = {
  record() {
    const stopped = new AbortController()
    return { clip: record(stopped.signal), stop: () => stopped.abort() }
  },

  recognise(stop) {
    const { SpeechRecognition, webkitSpeechRecognition } = globalThis as {
      SpeechRecognition?: new () => Recogniser
      webkitSpeechRecognition?: new () => Recogniser
    }
    const Recogniser = SpeechRecognition ?? webkitSpeechRecognition
    return new Promise((resolve, reject) => {
      if (!Recogniser) throw new PlatformError(UNSUPPORTED, '浏览器不支持语音识别')
      const recogniser = new Recogniser()
      recogniser.lang = 'zh-CN'
      recogniser.onresult = ({ results }) => resolve(results[0][0].transcript)
      recogniser.onerror = recogniser.onend = () => {
        if (stop.aborted) resolve('')
        else reject(new PlatformError(REFUSED, '语音识别失败'))
      }
      stop.addEventListener('abort', () => recogniser.abort(), { once: true })
      recogniser.start()
    })
  },
}

async function record(stop: AbortSignal) {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => {
    throw new PlatformError(REFUSED, '无法使用麦克风')
  })
  try {
    const recorder = new MediaRecorder(stream)
    const parts: Blob[] = []
    const start = performance.now()
    await new Promise((resolve, reject) => {
      recorder.ondataavailable = ({ data }) => parts.push(data)
      recorder.onstop = resolve
      recorder.onerror = reject
      recorder.start()
      if (stop.aborted) recorder.stop()
      else stop.addEventListener('abort', () => recorder.stop(), { once: true })
    })
    const type = recorder.mimeType.split(';')[0]
    const file = new File(parts, `${Date.now()}.${type.split('/')[1]}`, { type })
    return { file, duration: Math.round((performance.now() - start) / 100) / 10 }
  } finally {
    for (const track of stream.getTracks()) track.stop()
  }
}

/** Must run in the tap itself: browsers open no file chooser later. */
function choose(options: { multiple?: boolean; capture?: string }) {
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: 'image/*',
    ...options,
  })
  return new Promise<Photo[]>((resolve) => {
    input.onchange = () =>
      resolve(Array.from(input.files ?? [], (file) => ({ file, path: URL.createObjectURL(file) })))
    input.oncancel = () => resolve([])
    input.click()
  })
}

export const photos: Photos = {
  take: async () => (await choose({ capture: 'environment' }))[0] ?? null,

  pick: async (max) => (await choose({ multiple: max > 1 })).slice(0, max),

  async save({ file, path }) {
    const link = Object.assign(document.createElement('a'), { href: path, download: file.name })
    link.click()
  },
}
