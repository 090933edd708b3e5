import { onActivated, type Ref } from 'vue'
import { debounce } from '@/utils/timing'

const rowsIn = (box: HTMLElement) => [...box.querySelectorAll<HTMLElement>('.scroll-row')]
const offsetIn = (box: HTMLElement, row: HTMLElement) =>
  row.getBoundingClientRect().top - box.getBoundingClientRect().top

/**
 * Scrolls a box back to its old position when its page returns from the page cache (`KeepAlive`). In the cache the box
 * loses its position, and its rows lose their measured heights. Returns the function to call on each scroll.
 */
export function useKeptOffset(box: Readonly<Ref<HTMLElement | null>>) {
  let top = 0
  /** The topmost visible row, and its distance from the top of the box in pixels. */
  let first: { row: HTMLElement; offset: number } | undefined

  const noteRow = debounce(() => {
    if (!box.value?.clientHeight) return
    const row = rowsIn(box.value).find((each) => offsetIn(box.value!, each) + each.offsetHeight > 0)
    first = row && { row, offset: offsetIn(box.value, row) }
  }, 100)

  onActivated(() => {
    const element = box.value
    // The page can return with other content and without this box.
    if (!element) return
    element.scrollTop = top
    if (!first?.row.isConnected) return
    const rows = rowsIn(element)
    const at = rows.indexOf(first.row)
    // Rows near the first visible one are laid out now. If the browser did it later, that row would move.
    const near = rows.slice(Math.max(at - 40, 0), at + 20)
    const show = (value: string) => near.forEach(({ style }) => (style.contentVisibility = value))
    show('visible')
    element.scrollTop += offsetIn(element, first.row) - first.offset
    requestAnimationFrame(() => requestAnimationFrame(() => show('')))
  })

  let height = 0
  // Runs after the frame, when the layout is ready; asking for sizes earlier would cause a second layout.
  return debounce(() => {
    // The box can still be scrolling to a stop while its page slides away.
    if (!box.value) return
    const { clientHeight, scrollTop } = box.value
    // When a bar comes or goes, a box that is scrolled to its end moves, although nobody has scrolled: the position
    // isn't stored then.
    const isResized = !!height && clientHeight !== height
    height = clientHeight
    if (isResized) return
    top = scrollTop
    first = undefined
    noteRow()
  }, 0)
}
