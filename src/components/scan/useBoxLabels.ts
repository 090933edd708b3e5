import { $api, showFailure } from '@/api'
import { followed } from '@/composables/listChanges'
import type { Failure } from '@/types/reply'
import { whileHere } from '@/utils/layers'
import { player } from '@/utils/player'
import { $toast, underMask } from '@/utils/toast'
import { readLabel, type BoxLabel } from './boxLabel'
import { watchCodes } from './newCodes'

export const labelTips = '对准底部标签的二维码'

const bind = (label: BoxLabel) => followed(() => $api.call('/hardware/boxBind/', { ...label }))

/**
 * Binds the scan boxes whose labels a scanner reads. `restart` reads the next code; `onBound` runs unless the user has
 * left.
 */
export function useBoxLabels({ restart, onBound }: { restart: () => void; onBound: () => void }) {
  const isNew = watchCodes(restart)

  async function take(code: string) {
    if (!isNew(code)) return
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
