import { useLink } from '@/composables/useLink'
import { siteBaseUrl } from '@/config/settings'
import { useInitStore } from '@/store/modules/init'
import { level } from '@/styles/tokens'
import type { MapPlace } from '@/types/map'
import type { ChosenPlace } from '@/types/orderForm'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/** Where the map opens, in the map platform's coordinates; see `pointOf` and `mapFields` of `useMap`. */
export interface StartPlace {
  longitude?: number | string
  latitude?: number | string
  /** Code of the city whose earlier customers are offered. */
  code?: number | string
  [field: string]: unknown
}

/** Lets the user choose a place on the map: `const place = await mapAddressSelector({ address })`. */
export function useMapAddress() {
  const init = useInitStore()
  const { openLink } = useLink()

  async function findPlatform() {
    if (init.getMapConfig.platform) return
    await whileHere(underMask(() => init.initSetting(true)).catch(() => {}))
    if (init.getMapConfig.platform) return
    $toast('网络开小差')
    throw 'close'
  }

  /** With `hasHistory` the result can also be an earlier customer. Only customers have a `phone`. */
  function mapAddressSelector(options: { address?: StartPlace; hasHistory: true }): Promise<ChosenPlace>
  function mapAddressSelector(options?: { address?: StartPlace; hasHistory?: false }): Promise<MapPlace>
  async function mapAddressSelector({
    address = {},
    hasHistory = false,
  }: { address?: StartPlace; hasHistory?: boolean } = {}) {
    await findPlatform()
    return openSheet<ChosenPlace>((sheet) => ({
      component: () => import('./MyAddress.vue'),
      options: { addressInfo: address, hasHistory },
      events: {
        select: sheet.answer,
        close: () => sheet.close(),
        // The help opens in the browser page (`/webview`), which covers the map until it is left.
        getMore: () => openLink(`${siteBaseUrl}/help/page/?id=162`),
      },
      position: 'right',
      showHeader: false,
      zIndex: level.sheet,
    }))
  }

  return { mapAddressSelector }
}
