import { PlatformError, REFUSED } from './error'

export interface Sound {
  player(url: string): Player
  /** The length of a sound in seconds. */
  duration(url: string): Promise<number>
  speak(text: string): { stop(): void }
}

export interface Player {
  /** Resolves when the sound has ended or the player was closed. */
  play(): Promise<void>
  pause(): void
  stop(): void
  close(): void
}

export interface Microphone {
  record(): Recording
  /** The first text that was understood, or '' if `stop` came before. */
  recognise(stop: AbortSignal): Promise<string>
}

export interface Recording {
  /** Resolves after `stop`. `duration` is in seconds. */
  readonly clip: Promise<{ file: File; duration: number }>
  stop(): void
}

export interface Photo {
  file: File
  /** An address for `<img>` and `fetch`. */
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
      // Being paused or closed before the sound has begun is no failure.
      if (error.name !== 'AbortError') reject(error)
    })
  })

/** Loads the code for AMR with the first voice message. */
const amr = () => import('./amr')

export const sound: Sound = {
  player(url) {
    const audio = new Audio(url)
    const closing = new AbortController()
    const closed = new Promise<void>((resolve) =>
      closing.signal.addEventListener('abort', () => resolve(), { once: true }),
    )
    /** A sound that the browser can't play may be a voice message in AMR, which is converted first. */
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

/** Loads the code for recording when it is first used. */
const recorder = () => import('./recorder')

export const microphone: Microphone = {
  record() {
    const stopped = new AbortController()
    return { clip: recorder().then(({ record }) => record(stopped.signal)), stop: () => stopped.abort() }
  },
  recognise: async (stop) => (await recorder()).recognise(stop),
}

/**
 * File inputs whose chooser is open. Without a reference, an iPhone drops the input while the user is choosing, and the
 * choice is lost.
 */
const choosing = new Set<HTMLInputElement>()
/**
 * Milliseconds. A second tap within that time is a double tap and opens no second chooser. After it, the user wants a
 * new one: older phones don't report that the first was closed.
 */
const PAUSE = 800
let askedAt = 0

/** Must run in the tap's own handler: later, browsers refuse to open a file chooser. */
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
