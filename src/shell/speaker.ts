import { player } from '@/utils/player'

const pause = 1000

/** Speaks notices aloud, one at a time. A notice that arrives while another one is playing is dropped. */
export function createSpeaker(isSilent: () => boolean) {
  let isPlaying = false
  let repeat: ReturnType<typeof setTimeout> | undefined

  function speak(text = '', times = 1) {
    if (text && times >= 1 && !isPlaying && !isSilent()) play(text, times)
  }

  function play(text: string, times: number) {
    clearTimeout(repeat)
    isPlaying = true
    const ended = () => {
      isPlaying = false
      if (times > 1) repeat = setTimeout(speak, pause, text, times - 1)
    }
    player.play(text).then(ended, ended)
  }

  return { speak }
}
