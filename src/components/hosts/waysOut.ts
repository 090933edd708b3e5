import { ref, watch } from 'vue'
import { isCovered } from '@/utils/toast'

const waysOut = '[aria-label="返回"], [aria-label="关闭"], .qvr-tabbar'

/** The outline of a way out, unless something else than the loading mask lies over it. */
function outline(way: Element) {
  const { x, y, width, height } = way.getBoundingClientRect()
  const there = document.elementsFromPoint(x + width / 2, y + height / 2)
  const top = there.find((each) => !each.closest('.loading, .waiting'))
  return top && way.contains(top) ? `M${x} ${y}h${width}v${height}h${-width}` : ''
}

/**
 * A request may never be answered. So the loading mask has holes where the back icon, a close icon or the tab bar is.
 * This gives its `clip-path`.
 */
export function useWaysOut() {
  const clipPath = ref('')
  function cut() {
    const holes = [...document.querySelectorAll(waysOut)].map(outline)
    clipPath.value = `path(evenodd,"M0 0h9999v9999h-9999${holes.join('')}")`
  }
  watch(
    isCovered,
    (isOpen, _former, onCleanup) => {
      if (!isOpen) return
      cut()
      // The page or sheet may still be moving in.
      const timer = setInterval(cut, 100)
      onCleanup(() => clearInterval(timer))
    },
    { flush: 'post' },
  )
  return clipPath
}
