import { platform, type Recording } from '@/platform'

/** Records voice messages, one at a time. */
export class Recorder {
  private recording?: Recording
  private resets = 0

  /**
   * Resolves with the clip after `stopRecord`, or after the next start. A recording that was reset says
   * nothing more, even if its clip was already on the way.
   */
  startRecord(): Recording['clip'] {
    this.stopRecord()
    const { resets } = this
    this.recording = platform.microphone.record()
    const { clip } = this.recording
    return new Promise((resolve, reject) => {
      const unlessReset =
        <T>(settle: (value: T) => void) =>
        (value: T) => {
          if (resets === this.resets) settle(value)
        }
      clip.then(unlessReset(resolve), unlessReset(reject))
    })
  }

  stopRecord() {
    this.recording?.stop()
  }

  resetRecord() {
    this.resets++
    this.stopRecord()
  }
}

const players = new Map<string, HTMLVideoElement>()

export const Video = {
  /** The player under an id, made at the first call. */
  async createVideoPlayer({ id, url = '' }: { id: string; url?: string }) {
    if (!id) throw new Error('A video player needs an id')
    const player = players.get(id) ?? Object.assign(document.createElement('video'), { src: url })
    players.set(id, player)
    return player
  },
}

export const Wifi = {
  /** A page can't see the networks around the phone. */
  loadWifiInfo: async (): Promise<{ name: string }[]> => [],
}
