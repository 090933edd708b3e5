import { onMerchantEnd } from '@/store/merchant'
import { player, type Speech } from '@/utils/player'

const pause = 1000

/** Speaks notices aloud, one at a time. A notice that arrives while another one is playing is dropped. */
export function createSpeaker(isSilent: () => boolean) {
  let current: Speech | undefined
  let repeat: ReturnType<typeof setTimeout> | undefined

  function speak(text = '', times = 1) {
    if (text && times >= 1 && !current && !isSilent()) play(text, times)
  }

  function play(text: string, times: number) {
    clearTimeout(repeat)
    const speech = player.newPlay(text)
    current = speech
    const ended = () => {
      if (current !== speech) return
      current = undefined
      if (times > 1) repeat = setTimeout(speak, pause, text, times - 1)
    }
    speech.ended.then(ended, ended)
  }

  onMerchantEnd(() => {
    clearTimeout(repeat)
    current?.stop()
    current = undefined
  })

  return { speak }
}
