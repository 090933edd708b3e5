import scanSound from '@/assets/sound/scan.wav'
import { Config } from '@/config'
import { API_ROOT } from '@/config/settings'
import { platform, type Player } from '@/platform'
import { encodeText } from './link'
import { service } from './service'

/** A text being spoken. */
export interface Speech {
  /** Settles once: at the end, or rejected when it can't be heard. */
  ended: Promise<void>
  stop(): void
}

const sounds = { scan: scanSound }
/** Those that a tap has made. */
const ready: Partial<Record<keyof typeof sounds, Player>> = {}

/** The player of recorded messages: one plays at a time. */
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

  /** Rejects whatever goes wrong: who speaks one text after the other waits for an end. */
  play: async (text: string) => speak(text).ended,

  /** Speaks in place of the text before. */
  newPlay(text: string, previous?: Speech) {
    previous?.stop()
    return speak(text)
  },

  playLocalAudio: (name: keyof typeof sounds) => ready[name]?.play() ?? playOnce(sounds[name], 30).ended,

  /**
   * Runs in a tap. An iPhone speaks by itself only once a tap has made it speak, be it an empty text, and plays by itself
   * only what was made in a tap.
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
  // The phone doesn't tell when it has finished: this is about how long it takes.
  const ended = new Promise<void>((resolve) => setTimeout(resolve, (text.length / 5 + 1) * 1000))
  return { ended, stop: () => speech.stop() }
}

/** A stalled stream reports neither end nor failure: after the limit it counts as failed. */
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
