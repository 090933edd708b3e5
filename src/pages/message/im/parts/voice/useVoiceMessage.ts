import { onScopeDispose, ref, shallowRef } from 'vue'
import { showFailure } from '@/api'
import { useBusEvent } from '@/composables/useBusEvent'
import { useLayer } from '@/composables/useLayer'
import { API_IM } from '@/config/settings'
import { useAppStore } from '@/store/modules/app'
import { Recorder } from '@/utils/recorder'
import { $toast } from '@/utils/toast'
import { sendAgain } from '../sendAgain'

/** Recordings shorter than this, in seconds, aren't sent. */
const SHORTEST = 0.8

/**
 * Records while the finger is down. After that the message is sent, even if the user leaves the chat. `send`
 * gets the address of the uploaded recording; `name` is the customer's name.
 */
export function useVoiceMessage(
  send: (url: string) => void,
  name: () => string | undefined = () => undefined,
) {
  /** Each press has a recorder of its own, because the former recording may still be uploading. */
  const held = shallowRef<Recorder>()
  const isCancelling = ref(false)
  /** Number of recordings that are being uploaded. */
  const uploads = ref(0)

  async function press() {
    const recorder = (held.value = new Recorder())
    isCancelling.value = false
    try {
      // Recording can also fail, or end by itself.
      const { file, duration } = await recorder.startRecord().finally(() => {
        if (held.value === recorder) held.value = undefined
      })
      if (duration < SHORTEST) return $toast('说话时间太短！')
      const url = `${API_IM}/upload/media/?duration=${duration}`
      uploads.value++
      const { data } = await sendAgain(() => useAppStore().upload({ url, file, has_compressor: true }), {
        to: name(),
      }).finally(() => uploads.value--)
      send(data!.url!)
    } catch (error) {
      showFailure(error)
    }
  }

  function release() {
    if (isCancelling.value) return drop()
    held.value?.stopRecord()
    held.value = undefined
  }

  function drop() {
    held.value?.resetRecord()
    held.value = undefined
  }

  useLayer(() => !!held.value, drop)
  useBusEvent('appPause', drop)
  onScopeDispose(drop)

  return { held, isCancelling, uploads, press, release, drop }
}
