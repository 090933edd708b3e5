/*
 * Keeps one `Player` of the shared `player` at a time; a natural end, a failure and the leaving of
 * the page all pass through `stop`, which clears the state before it closes.
 */
import { onDeactivated, onScopeDispose, ref } from 'vue'
import { showFailure } from '@/api'
import { useBusEvent } from '@/composables/useBusEvent'
import type { Player } from '@/platform'
import type { ChatMessage } from '@/types/im'
import { withFileLogin } from '@/utils/fileLink'
import { player } from '@/utils/player'

/** Plays the voice messages of a chat, one at a time, as long as its page is on show. */
export function useVoicePlayer() {
  const playingId = ref<ChatMessage['id']>()
  let playing: Player | undefined

  async function play({ id, msg_content = '' }: ChatMessage) {
    const own = (playing = player.initPlayer({ url: withFileLogin(msg_content) }))
    playingId.value = id
    try {
      await own.play()
    } catch (error) {
      showFailure(error)
    } finally {
      // Another `play` may have replaced `playing` during the await; then this older call must not
      // stop the newer message.
      if (playing === own) stop()
    }
  }

  function stop() {
    if (!playing) return
    playing = playingId.value = undefined
    player.closePlayer()
  }

  useBusEvent('appPause', stop)
  onDeactivated(stop)
  onScopeDispose(stop)

  return { playingId, play, stop }
}
