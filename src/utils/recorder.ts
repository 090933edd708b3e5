import { platform, type Recording } from '@/platform'

/** Records voice messages, one at a time. */
export class Recorder {
  private recording?: Recording
  private resets = 0

  /**
   * Resolves with the clip after `stopRecord`, or after the next `startRecord`. Never settles after a reset,
   * even if the clip was already on its way.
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
  /** The video player with this id, created by the first call. */
  async createVideoPlayer({ id, url = '' }: { id: string; url?: string }) {
    if (!id) throw new Error('A video player needs an id')
    const player = players.get(id) ?? Object.assign(document.createElement('video'), { src: url })
    players.set(id, player)
    return player
  },
}

export const Wifi = {
  /** A web page can't see the Wi-Fi networks around the phone. */
  loadWifiInfo: async (): Promise<{ name: string }[]> => [],
}
