import { watch } from 'vue'
import { isCovered } from '@/utils/toast'

const waysOut = '[aria-label="返回"], [aria-label="关闭"], .qvr-tabbar'
const masks = '#app > .loading, #app > .waiting'

/** The outline of a way out, unless something else than the loading mask lies over it. */
function outline(way: Element) {
  const { x, y, width, height } = way.getBoundingClientRect()
  const there = document.elementsFromPoint(x + width / 2, y + height / 2)
  const top = there.find((each) => !each.closest(masks))
  return top && way.contains(top) ? `M${x} ${y}h${width}v${height}h${-width}` : ''
}

function cutHoles() {
  const holes = [...document.querySelectorAll(waysOut)].map(outline)
  const clipPath = `path(evenodd,"M0 0h9999v9999h-9999${holes.join('')}")`
  for (const mask of document.querySelectorAll<HTMLElement>(masks)) mask.style.clipPath = clipPath
}

/**
 * A request may never be answered. So the loading mask gets holes where the back icon, a close icon or the tab bar is.
 * `ShellHosts.vue` doesn't do this itself, because the first page has to wait for its code.
 */
export function keepWaysOpen() {
  watch(
    isCovered,
    (isOpen, _former, onCleanup) => {
      if (!isOpen) return
      cutHoles()
      // The page or sheet may still be moving in.
      const timer = setInterval(cutHoles, 100)
      onCleanup(() => clearInterval(timer))
    },
    { flush: 'post', immediate: true },
  )
}
