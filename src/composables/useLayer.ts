import { onScopeDispose, watch } from 'vue'
import { addLayer } from '@/utils/layers'

/**
 * For a menu or guide that a component draws over its page: the phone's back key closes it, and so does opening another
 * page. With `isOnShow`, which is false while the layer's page is behind another one, it stays open and waits with its
 * page.
 */
export function useLayer(
  isOpen: () => boolean,
  close: () => void,
  zIndex?: number,
  isOnShow?: () => boolean,
) {
  let remove = () => {}
  watch(
    isOpen,
    (now) => {
      remove()
      remove = now ? addLayer({ leave: close, zIndex, isOnShow }) : () => {}
    },
    { immediate: true },
  )
  onScopeDispose(() => remove())
}
