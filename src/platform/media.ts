import { PlatformError, REFUSED } from './error'

export interface Sound {
  player(url: string): Player
  /** Seconds. */
  duration(url: string): Promise<number>
  speak(text: string): { stop(): void }
}

export interface Player {
  /** Resolves at the end of the sound, or once it is closed. */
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

const playToEnd = (audio: HTMLAudioElement) =>
  new Promise<void>((resolve, reject) => {
    audio.addEventListener('ended', () => resolve(), { once: true })
    audio.addEventListener('error', () => reject(audio.error), { once: true })
    audio.play().catch((error: DOMException) => {
      // Paused or closed before the first tone is no failure.
      if (error.name !== 'AbortError') reject(error)
    })
  })

/** Its code loads with the first voice message. */
const amr = () => import('./amr')

export const sound: Sound = {
  player(url) {
    const audio = new Audio(url)
    const closing = new AbortController()
    const closed = new Promise<void>((resolve) =>
      closing.signal.addEventListener('abort', () => resolve(), { once: true }),
    )
    /** What the browser doesn't know may be a voice message, which it learns to play. */
    async function play() {
      try {
        await playToEnd(audio).catch(async (failure: unknown) => {
          const { learnToPlay } = await amr()
          if (!(await learnToPlay(audio, closing.signal))) throw failure
          if (!closing.signal.aborted) await playToEnd(audio)
        })
      } catch {
        throw new PlatformError(REFUSED, '播放失败')
      }
    }

    return {
      play: () => Promise.race([play(), closed]),
      pause: () => audio.pause(),
      stop() {
        audio.pause()
        audio.currentTime = 0
      },
      close() {
        closing.abort()
        audio.pause()
        audio.removeAttribute('src')
        audio.load()
      },
    }
  },

  duration: async (url) => (await amr()).duration(url),

  speak(text) {
    const words = new SpeechSynthesisUtterance(text)
    words.lang = 'zh-CN'
    words.rate = 1.06
    speechSynthesis.speak(words)
    return { stop: () => speechSynthesis.cancel() }
  },
}

/** Its code loads with the first use. */
const recorder = () => import('./recorder')

export const microphone: Microphone = {
  record() {
    const stopped = new AbortController()
    return { clip: recorder().then(({ record }) => record(stopped.signal)), stop: () => stopped.abort() }
  },
  recognise: async (stop) => (await recorder()).recognise(stop),
}

/** An iPhone forgets an input that nobody holds while the user is choosing, and the answer with it. */
const choosing = new Set<HTMLInputElement>()
/** A finger that has paused so long, in milliseconds, means another chooser. Older phones don't tell that one was left. */
const PAUSE = 800
let askedAt = 0

/** Must run in the tap itself: browsers open no file chooser later. */
async function choose(options: { multiple?: boolean; capture?: string }) {
  const isHasty = choosing.size > 0 && performance.now() - askedAt < PAUSE
  askedAt = performance.now()
  if (isHasty) return []
  const input = Object.assign(document.createElement('input'), {
    type: 'file',
    accept: 'image/*',
    ...options,
  })
  choosing.add(input)
  return new Promise<Photo[]>((resolve) => {
    input.onchange = () =>
      resolve(Array.from(input.files ?? [], (file) => ({ file, path: URL.createObjectURL(file) })))
    input.oncancel = () => resolve([])
    input.click()
  }).finally(() => choosing.delete(input))
}

export const photos: Photos = {
  take: async () => (await choose({ capture: 'environment' }))[0] ?? null,

  pick: async (max) => (await choose({ multiple: max > 1 })).slice(0, max),

  async save({ file, path }) {
    const link = Object.assign(document.createElement('a'), { href: path, download: file.name })
    link.click()
  },
}
