import scanSound from '@/assets/sound/scan.wav'
import { Config } from '@/config'
import { API_ROOT } from '@/config/settings'
import { platform, type Player } from '@/platform'
import { encodeText } from './link'
import { service } from './service'

/** A text being spoken. */
export interface Speech {
  /** Resolves when the text has been spoken. Rejects if it can't be heard. */
  ended: Promise<void>
  stop(): void
}

const sounds = { scan: scanSound }
/** Players that were created in a tap (see `unlock`). */
const ready: Partial<Record<keyof typeof sounds, Player>> = {}

/** The player for recorded voice messages: only one plays at a time. */
let shared: Player | undefined

export const player = {
  initPlayer({ url }: { url: string }) {
    player.closePlayer()
    shared = platform.sound.player(url)
    return shared
  },
  playPlayer: () => shared?.play(),
  pausePlayer: () => shared?.pause(),
  stopPlayer: () => shared?.stop(),
  closePlayer() {
    shared?.close()
    shared = undefined
  },

  /** Whether notices of this kind are spoken on this phone. */
  checkPlay(kind = '') {
    const config = new Map<string, unknown>(Object.entries(service.getNotifyConfig()))
    return !config.has(kind) || Number(config.get(kind)) === 1
  },

  /** Speaks a text. Resolves at its end, so that the caller can speak the next one, and rejects after any failure. */
  play: async (text: string) => speak(text).ended,

  /** Speaks a text and stops the one before. */
  newPlay(text: string, previous?: Speech) {
    previous?.stop()
    return speak(text)
  },

  playLocalAudio: (name: keyof typeof sounds) => ready[name]?.play() ?? playOnce(sounds[name], 30).ended,

  /**
   * Must be called in the handler of a tap. An iPhone speaks without a tap only once a tap has made it speak; an empty
   * text is enough for that. It plays sounds without a tap only with players that were created in one.
   */
  unlock() {
    platform.sound.speak('')
    ready.scan = platform.sound.player(sounds.scan)
  },
}

function speak(text: string): Speech {
  if (!Config.device.isIOS) {
    return playOnce(`${API_ROOT}/notify/audio/?text=${encodeText(text)}`, text.length / 5 + 30)
  }
  const speech = platform.sound.speak(text)
  // The phone doesn't report the end: this is roughly how long the text takes.
  const ended = new Promise<void>((resolve) => setTimeout(resolve, (text.length / 5 + 1) * 1000))
  return { ended, stop: () => speech.stop() }
}

/** A sound that stops loading reports neither its end nor an error: after the limit it counts as failed. */
function playOnce(url: string, limitInSeconds: number): Speech {
  const audio = platform.sound.player(url)
  let timer: ReturnType<typeof setTimeout>
  const stalled = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error('播放超时')), limitInSeconds * 1000)
  })
  const ended = Promise.race([audio.play(), stalled]).finally(() => {
    clearTimeout(timer)
    audio.close()
  })
  return { ended, stop: () => audio.close() }
}
