import { onScopeDispose, watch } from 'vue'
import { addLayer } from '@/utils/layers'

/** For a menu or guide that a component draws over its page: the phone's back key closes it, and so does another page. */
export function useLayer(isOpen: () => boolean, close: () => void, zIndex?: number) {
  let remove = () => {}
  watch(
    isOpen,
    (now) => {
      remove()
      remove = now ? addLayer({ leave: close, zIndex }) : () => {}
    },
    { immediate: true },
  )
  onScopeDispose(() => remove())
}
