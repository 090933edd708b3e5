import { ref, watch, type ShallowRef } from 'vue'

/** Whether the map has most of the page: pulled down from its top the page makes way, pushed up it comes back. */
export function useMapSize(map: Readonly<ShallowRef<HTMLElement | null>>, isFullFirst: boolean) {
  const isFull = ref(isFullFirst)
  const page = () => map.value!.parentElement!
  const isAtTop = () => page().scrollTop <= 0
  // By its grip the map also grows when its upper part is out of sight.
  watch(isFull, () => page().scrollTo(0, 0))
  /** Whoever only scrolls back to the top doesn't ask for the map. */
  let beganAtTop = true

  return {
    isFull,
    touch: () => void (beganAtTop = isAtTop()),
    itemSlideDown(distance: number) {
      if (beganAtTop && isAtTop() && Math.abs(distance) > 150) isFull.value = true
    },
    itemSlideUp(distance: number) {
      if (isAtTop() && Math.abs(distance) > 50) isFull.value = false
    },
  }
}
