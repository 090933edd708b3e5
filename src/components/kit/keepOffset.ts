import { onActivated, type Ref } from 'vue'
import { debounce } from '@/utils/timing'

const rowsIn = (box: HTMLElement) => [...box.querySelectorAll<HTMLElement>('.scroll-row')]
const offsetIn = (box: HTMLElement, row: HTMLElement) =>
  row.getBoundingClientRect().top - box.getBoundingClientRect().top

/**
 * Brings a box back to where it was scrolled when its page returns from the page cache. Meanwhile the box
 * has lost its offset, and its rows the heights that were seen. Gives the function to call on each scroll.
 */
export function useKeptOffset(box: Readonly<Ref<HTMLElement | null>>) {
  let top = 0
  /** The uppermost row in view, and where it stands. */
  let first: { row: HTMLElement; offset: number } | undefined

  const noteRow = debounce(() => {
    if (!box.value?.clientHeight) return
    const row = rowsIn(box.value).find((each) => offsetIn(box.value!, each) + each.offsetHeight > 0)
    first = row && { row, offset: offsetIn(box.value, row) }
  }, 100)

  onActivated(() => {
    const element = box.value
    // The page can come back for something else, and with another box.
    if (!element) return
    element.scrollTop = top
    if (!first?.row.isConnected) return
    const rows = rowsIn(element)
    const at = rows.indexOf(first.row)
    // Laid out now, the rows around it don't move it when the browser gets to them.
    const near = rows.slice(Math.max(at - 40, 0), at + 20)
    const show = (value: string) => near.forEach(({ style }) => (style.contentVisibility = value))
    show('visible')
    element.scrollTop += offsetIn(element, first.row) - first.offset
    requestAnimationFrame(() => requestAnimationFrame(() => show('')))
  })

  let height = 0
  // After the frame the box is laid out; asked on the way, it would have to be once more.
  return debounce(() => {
    // While it slides away with its page it still comes to rest.
    if (!box.value) return
    const { clientHeight, scrollTop } = box.value
    // Bars come and go with pages: at its end that moves the box, and nobody has scrolled.
    const isResized = !!height && clientHeight !== height
    height = clientHeight
    if (isResized) return
    top = scrollTop
    first = undefined
    noteRow()
  }, 0)
}
