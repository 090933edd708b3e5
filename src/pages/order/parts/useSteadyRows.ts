import { nextTick, onBeforeUnmount, onMounted, ref, shallowRef, watch } from 'vue'
import type { Order } from '@/types/order'

/** Cards that fill a screen. Once they are there the others follow one by one, so that none holds up the finger. */
const FIRST = 3
const FIRST_PAUSE = 200
const PAUSE = 20
/** A finger that rests longer than this, in milliseconds, holds nothing back. */
const TOUCH = 3000
/** After the finger has left or the list has stopped: the tap itself comes late. */
const AFTER = 120
/** How long rows that have moved take no taps: a finger on its way would hit another order. */
const SETTLE = 300

/**
 * The rows to draw of a list that changes while it is read: what the user looks at stays where it is, and nothing
 * moves under a finger. `box` scrolls them, each in an element of the class `scroll-row`.
 */
export function useSteadyRows(rows: () => Order[], box: () => HTMLElement | undefined) {
  const shown = shallowRef<Order[]>([])
  const isSettling = ref(false)
  let list: Order[] = []
  let amount = FIRST
  let quietAt = 0
  let waiting: ReturnType<typeof setTimeout>
  let settling: ReturnType<typeof setTimeout>
  let growing: ReturnType<typeof setTimeout>

  function onMove({ type }: Event) {
    const isFinger = type === 'touchstart' || type === 'touchmove'
    quietAt = Math.max(performance.now() + (isFinger ? TOUCH : AFTER), type === 'scroll' ? quietAt : 0)
  }

  function draw() {
    shown.value = list.slice(0, amount)
    clearTimeout(growing)
    if (amount >= list.length) return
    const pause = amount === FIRST ? FIRST_PAUSE : PAUSE
    growing = setTimeout(() => {
      amount++
      draw()
    }, pause)
  }

  /** Where the rows in sight stand. */
  function inSight() {
    const places = new Map<string, number>()
    const { top = 0, bottom = 0 } = box()?.getBoundingClientRect() ?? {}
    const elements = box()?.querySelectorAll('.scroll-row') ?? []
    for (const [index, element] of elements.entries()) {
      const row = element.getBoundingClientRect()
      if (row.top >= bottom) break
      if (row.bottom > top && shown.value[index]) places.set(shown.value[index].id, row.top)
    }
    return places
  }

  async function replace() {
    const before = inSight()
    draw()
    await nextTick()
    const elements = box()?.querySelectorAll('.scroll-row')
    const shifts = [...before].flatMap(([id, top]) => {
      const element = elements?.[shown.value.findIndex((order) => order.id === id)]
      return element ? [element.getBoundingClientRect().top - top] : []
    })
    const isAtTop = !box()?.scrollTop
    if (!isAtTop && shifts.length) box()!.scrollTop += shifts[0]!
    const rest = isAtTop ? 0 : (shifts[0] ?? 0)
    if (shifts.length === before.size && shifts.every((shift) => Math.abs(shift - rest) < 2)) return
    isSettling.value = true
    clearTimeout(settling)
    settling = setTimeout(() => (isSettling.value = false), SETTLE)
  }

  function update() {
    clearTimeout(waiting)
    const next = rows()
    const isLonger = list.every((order, index) => order === next[index])
    const wait = quietAt - performance.now()
    if (!isLonger && next.length && wait > 0) {
      waiting = setTimeout(update, Math.min(wait, AFTER))
      return
    }
    if (!next.length) amount = FIRST
    list = next
    if (isLonger) draw()
    else void replace()
  }

  watch(rows, update, { immediate: true })
  onMounted(() => {
    for (const event of ['touchstart', 'touchmove', 'touchend', 'touchcancel', 'scroll']) {
      box()!.addEventListener(event, onMove, { passive: true })
    }
  })
  onBeforeUnmount(() => {
    clearTimeout(waiting)
    clearTimeout(settling)
    clearTimeout(growing)
  })

  return { shown, isSettling }
}
