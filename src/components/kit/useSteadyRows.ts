import {
  computed,
  nextTick,
  onActivated,
  onBeforeUnmount,
  onDeactivated,
  onMounted,
  ref,
  shallowRef,
  toRaw,
  watch,
} from 'vue'
import { rowKeys } from '@/components/kit/rowKeys'
import { moveRange, rowAt, type RowRange } from './rowRange'

/**
 * Rows that fill a screen. All other rows are drawn one by one, so that drawing them never holds up a tap or a swipe.
 */
const FIRST = 3
/** The most rows drawn at once. The rest of the screen follows separately, so that neither takes long. */
const AT_ONCE = 4
const FIRST_PAUSE = 200
const PAUSE = 20
/**
 * Rows kept ready before and after the visible ones, for a fast swipe. Order cards are high and slow to draw,
 * so there are fewer of them.
 */
const AHEAD = 18
const AHEAD_HIGH = 8
/** Assumed height of a row in pixels, until it has been measured. */
const GUESS = 280
/** While a finger is on the list, changes wait until it leaves, but no longer than this many milliseconds. */
const TOUCH = 3000
/**
 * Changes also wait this long after the finger has left or the list has stopped: the click of a tap comes a moment
 * later.
 */
const AFTER = 120
/** Milliseconds for which rows that have moved take no taps: a finger on its way would hit the wrong row. */
const SETTLE = 400

interface Row {
  id: number | string
}

interface Host {
  /** How many rows fill a screen; only needed if the rows are smaller than order cards. */
  first: number
  /** The rows are lines of a form. Only the user changes them, so they move at once, and go on taking taps. */
  isForm: boolean
  shown(): void
  look(first: string, last: string): void
}

/**
 * Decides which rows of a long, changing list to draw: only those near the visible ones, with empty space for the
 * others. The row that the user looks at stays in its place, and nothing moves under a finger. `box` is the scrolling
 * element; each row in it has the class `scroll-row`. The `notice` above the rows also waits for the finger before it
 * appears or disappears. `host.shown` is called when the latest rows are on the screen, `host.look` with the ids of the
 * visible ones.
 */
export function useSteadyRows<T extends Row>(
  rows: () => T[],
  notice: () => string,
  box: () => HTMLElement | undefined,
  host: Partial<Host> = {},
) {
  const { first: fill = FIRST, isForm = false } = host
  const few = Math.min(fill, AT_ONCE)
  const ahead = host.first ? AHEAD : AHEAD_HIGH
  const list = shallowRef<T[]>([])
  /**
   * The keys of the rows; ids alone won't do, because an order can be in a list twice. Ids never change, so `toRaw`
   * spares Vue from tracking thousands of them.
   */
  const keys = computed(() => rowKeys(toRaw(list.value)))
  const shownNotice = ref('')
  const range = shallowRef<RowRange>({ from: 0, to: few })
  const shown = computed(() => list.value.slice(range.value.from, range.value.to))
  const shownKeys = computed(() => keys.value.slice(range.value.from, range.value.to))
  const isSettling = ref(false)
  const heights = new Map<string, number>()
  let typical = GUESS
  let quietAt = 0
  /** The page is in the page cache (`KeepAlive`), where elements have no position: changes wait until it returns. */
  let isAway = false
  let waiting: ReturnType<typeof setTimeout> | undefined
  let settling: ReturnType<typeof setTimeout> | undefined
  let moving: ReturnType<typeof setTimeout> | undefined

  const heightOf = (key: string) => heights.get(key) ?? typical
  const space = (from: number, to?: number) =>
    keys.value.slice(from, to).reduce((sum, key) => sum + heightOf(key), 0)
  const above = computed(() => space(0, range.value.from))
  const below = computed(() => space(range.value.to))

  /** The visible rows with their position on the screen. Also stores the heights of all drawn rows. */
  function look() {
    const sight = new Map<string, number>()
    const element = box()
    // In the page cache elements have no height.
    if (!element?.clientHeight) return sight
    const { top, bottom } = element.getBoundingClientRect()
    for (const [index, drawn] of element.querySelectorAll('.scroll-row').entries()) {
      const key = shownKeys.value[index]
      if (!key) break
      const row = drawn.getBoundingClientRect()
      heights.set(key, row.height)
      if (row.bottom > top && row.top < bottom) sight.set(key, row.top)
    }
    if (shown.value.length) typical = space(range.value.from, range.value.to) / shown.value.length
    return sight
  }

  /** How many pixels each of these rows has moved since `before` was measured. */
  function shiftsOf(before: Map<string, number>) {
    const drawn = box()?.querySelectorAll('.scroll-row')
    return [...before].flatMap(([key, top]) => {
      const row = drawn?.[shownKeys.value.indexOf(key)]
      return row ? [row.getBoundingClientRect().top - top] : []
    })
  }

  /**
   * The last known scroll position. If it has changed, the list is still scrolling by itself, and a correction would
   * stop that.
   */
  let stoodAt = 0
  function scrollOn(element: HTMLElement, shift = 0) {
    if (shift) element.scrollTop += shift
    stoodAt = element.scrollTop
  }

  /** Draws one more row, or after a fast swipe the rows at the new position. */
  async function move() {
    moving = undefined
    const element = box()
    if (!element?.clientHeight || !list.value.length) return
    const { from, to } = range.value
    const isStill = element.scrollTop === stoodAt
    scrollOn(element)
    const sight = look()
    const [first, ...others] = sight.keys()
    if (first) {
      const start = keys.value.indexOf(first)
      const end = start + others.length
      host.look?.(String(list.value[start]!.id), String(list.value[end]!.id))
      const next = moveRange(range.value, { from: start, to: end + 1 }, list.value.length, ahead)
      range.value = to < fill ? { from, to: fill } : next
    } else {
      const top =
        element.querySelector('.rows')!.getBoundingClientRect().top - element.getBoundingClientRect().top
      const start = Math.max(rowAt(-top, keys.value.map(heightOf)) - 1, 0)
      range.value = { from: start, to: Math.min(start + fill + 1, list.value.length) }
    }
    if (range.value.from === from && range.value.to === to) return
    moveSoon()
    const isGuessed = keys.value.slice(0, from).some((key) => !heights.has(key))
    if (!isGuessed || !isStill) return
    // The new rows above now have their true height. Not every browser keeps the rows below in their place.
    await nextTick()
    scrollOn(element, shiftsOf(sight)[0])
  }

  const moveSoon = () => void (moving ??= setTimeout(move, range.value.to === fill ? FIRST_PAUSE : PAUSE))

  function settle() {
    isSettling.value = true
    clearTimeout(settling)
    settling = setTimeout(() => (isSettling.value = false), SETTLE)
  }

  /**
   * Top of the list on the screen. When something above it comes or goes, such as a notice, the whole list moves and
   * takes no taps for a moment. This isn't needed if a keyboard or the tab bar only takes height from the list, or if
   * the list returns from the page cache.
   */
  let place: number | undefined
  const resize = new ResizeObserver(([{ target }]) => {
    const former = place
    place = target.clientHeight ? target.getBoundingClientRect().top : undefined
    if (former !== undefined && place !== undefined && Math.abs(place - former) > 1) settle()
  })

  /** Shows a changed list, and keeps the row that the user looks at in its place. */
  async function replace(next: T[]) {
    const before = look()
    const isAtTop = !box()?.scrollTop
    const former = keys.value
    const near = [...before.keys(), ...shownKeys.value]
    list.value = next
    const anchor = isAtTop ? undefined : near.find((key) => keys.value.includes(key))
    const { from, to } = range.value
    const shift = anchor ? keys.value.indexOf(anchor) - former.indexOf(anchor) : 0
    shownNotice.value = notice()
    range.value = {
      from: Math.max(anchor ? from + shift : 0, 0),
      to: Math.max(Math.min(to + shift, next.length), few),
    }
    await nextTick()
    host.shown?.()

    const shifts = shiftsOf(before)
    const rest = isAtTop ? 0 : (shifts[0] ?? 0)
    if (rest) scrollOn(box()!, rest)
    moveSoon()
    if (shifts.length === before.size && shifts.every((each) => Math.abs(each - rest) < 2)) return
    settle()
  }

  function update() {
    clearTimeout(waiting)
    if (isAway) return
    const next = rows()
    const isLonger = shownNotice.value === notice() && list.value.every((row, index) => row === next[index])
    const isExpected = isForm || isLonger
    const wait = quietAt - performance.now()
    if (!isExpected && next.length && wait > 0) {
      waiting = setTimeout(update, Math.min(wait, AFTER))
      // New rows at the end move nothing, so they needn't wait for the finger.
      const added = next.slice(list.value.length)
      const known = new Set(list.value.map(({ id }) => id))
      if (added.length && !added.some(({ id }) => known.has(id))) {
        list.value = [...list.value, ...added]
        moveSoon()
      }
    } else if (isExpected) {
      list.value = next
      moveSoon()
      host.shown?.()
    } else {
      void replace(next)
    }
  }

  function onMove({ type }: Event) {
    const isFinger = type === 'touchstart' || type === 'touchmove'
    quietAt = Math.max(performance.now() + (isFinger ? TOUCH : AFTER), type === 'scroll' ? quietAt : 0)
    if (type === 'scroll') moveSoon()
  }

  watch([rows, notice], update, { immediate: true })
  onMounted(() => {
    resize.observe(box()!)
    for (const event of ['touchstart', 'touchmove', 'touchend', 'touchcancel', 'scroll']) {
      box()!.addEventListener(event, onMove, { passive: true })
    }
  })
  onDeactivated(() => (isAway = true))
  onActivated(() => {
    if (!isAway) return
    isAway = false
    update()
  })
  onBeforeUnmount(() => {
    resize.disconnect()
    for (const timer of [waiting, settling, moving]) clearTimeout(timer)
  })

  return { shown, shownKeys, shownNotice, above, below, isSettling }
}
