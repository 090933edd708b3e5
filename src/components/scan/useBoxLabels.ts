import { $api, showFailure } from '@/api'
import type { Failure } from '@/types/reply'
import { eventBus } from '@/utils/eventBus'
import { whileHere } from '@/utils/layers'
import { player } from '@/utils/player'
import { $toast, underMask } from '@/utils/toast'
import { readLabel, type BoxLabel } from './boxLabel'

export const labelTips = '对准底部标签的二维码'

/** A label that stays in front of the camera is looked at again after so many milliseconds. */
const PAUSE = 500
/** One that was read again counts as new so long after its last read. */
const FORGET = 10_000

async function bind(label: BoxLabel) {
  await $api.call('/hardware/boxBind/', { ...label })
  eventBus.$emit('devicesChanged')
}

/**
 * Binds the scan boxes whose labels a scanner reads. The code that was read last is left alone while it stays in view:
 * what was refused would be refused again. `restart` reads the next code; `onBound` runs unless the user has left.
 */
export function useBoxLabels({ restart, onBound }: { restart: () => void; onBound: () => void }) {
  let last = ''
  let forgetting: ReturnType<typeof setTimeout> | undefined

  async function take(code: string) {
    if (code === last) {
      clearTimeout(forgetting)
      forgetting = setTimeout(() => (last = ''), FORGET)
      setTimeout(restart, PAUSE)
      return
    }
    last = code
    const label = readLabel(code)
    if (!label) {
      $toast(labelTips)
      return restart()
    }
    const request = underMask(() => bind(label)).then(
      () => undefined,
      (reason: Failure) => reason,
    )
    const failure = await whileHere(request)
    if (!failure) return onBound()
    showFailure(failure)
    // Spoken too: the eyes are on the label.
    if (failure.message) await player.play(failure.message).catch(() => {})
    restart()
  }

  return { take }
}
