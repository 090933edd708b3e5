import { $api, showFailure } from '@/api'
import { followed } from '@/composables/listChanges'
import type { Failure } from '@/types/reply'
import { onThisPage } from '@/utils/layers'
import { player } from '@/utils/player'
import { $toast, underMask } from '@/utils/toast'
import { readLabel, type BoxLabel } from './boxLabel'
import { watchCodes } from './newCodes'

export const labelTips = '对准底部标签的二维码'

const bind = (label: BoxLabel) => followed(() => $api.call('/hardware/boxBind/', { ...label }))

/**
 * Binds scan boxes (扫码盒子) to the merchant when their labels are scanned. `restart` reads the next code. `onBound`
 * doesn't run if the user has left the page.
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
    const isHere = onThisPage()
    const failure = await underMask(() => bind(label)).then(
      () => undefined,
      (reason: Failure) => reason,
    )
    if (failure) showFailure(failure)
    if (!isHere()) return
    if (!failure) return onBound()
    // Also spoken, because the user is looking at the label.
    if (failure.message) await player.play(failure.message).catch(() => {})
    restart()
  }

  return { take }
}
