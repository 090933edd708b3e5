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

/** Rows that fill a screen. Once they are there the others follow one by one, so that none holds up the finger. */
const FIRST = 3
/** Drawn in one go. What else fills the screen follows in another, so that neither takes long. */
const AT_ONCE = 4
const FIRST_PAUSE = 200
const PAUSE = 20
/** Before and after those in sight so many are ready for a hard stroke: of orders fewer, which are high and take long. */
const AHEAD = 18
const AHEAD_HIGH = 8
/** Pixels, until a row has been measured. */
const GUESS = 280
/** A finger that rests longer than this, in milliseconds, holds nothing back. */
const TOUCH = 3000
/** After the finger has left or the list has stopped: the tap itself comes late. */
const AFTER = 120
/** How long rows that have moved take no taps: a finger on its way would hit another one. */
const SETTLE = 500

interface Row {
  id: number | string
}

interface Host {
  /** How many rows fill a screen, where they are lower than orders. */
  first: number
  shown(): void
  look(first: string, last: string): void
}

/**
 * The rows to draw of a long list that changes while it is read: only those near what is in sight, with space for
 * the others. What the user looks at stays where it is, and nothing moves under a finger. `box` scrolls the rows,
 * each in an element of the class `scroll-row`. A `notice` above them comes and goes with the same care. The host hears
 * when the rows that were given last are on show, and which are in sight.
 */
export function useSteadyRows<T extends Row>(
  rows: () => T[],
  notice: () => string,
  box: () => HTMLElement | undefined,
  host: Partial<Host> = {},
) {
  const { first: fill = FIRST } = host
  const few = Math.min(fill, AT_ONCE)
  const ahead = host.first ? AHEAD : AHEAD_HIGH
  const list = shallowRef<T[]>([])
  /** An order can stand in a list twice. Ids never change: nothing has to follow those of thousands. */
  const keys = computed(() => rowKeys(toRaw(list.value)))
  const shownNotice = ref('')
  const range = shallowRef<RowRange>({ from: 0, to: few })
  const shown = computed(() => list.value.slice(range.value.from, range.value.to))
  const shownKeys = computed(() => keys.value.slice(range.value.from, range.value.to))
  const isSettling = ref(false)
  const heights = new Map<string, number>()
  let typical = GUESS
  let quietAt = 0
  /** Its page is in the page cache, where nothing has a place: news wait until it is back. */
  let isAway = false
  let waiting: ReturnType<typeof setTimeout> | undefined
  let settling: ReturnType<typeof setTimeout> | undefined
  let moving: ReturnType<typeof setTimeout> | undefined

  const heightOf = (key: string) => heights.get(key) ?? typical
  const space = (from: number, to?: number) =>
    keys.value.slice(from, to).reduce((sum, key) => sum + heightOf(key), 0)
  const above = computed(() => space(0, range.value.from))
  const below = computed(() => space(range.value.to))

  /** The drawn rows in sight, with their place on the screen. Notes how high all of them are. */
  function look() {
    const sight = new Map<string, number>()
    const element = box()
    // In the page cache nothing has a height.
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

  /** How far each of these rows has been moved since. */
  function shiftsOf(before: Map<string, number>) {
    const drawn = box()?.querySelectorAll('.scroll-row')
    return [...before].flatMap(([key, top]) => {
      const row = drawn?.[shownKeys.value.indexOf(key)]
      return row ? [row.getBoundingClientRect().top - top] : []
    })
  }

  /** Where the list stood last. If it stands elsewhere it still rolls, which a correction would stop. */
  let stoodAt = 0
  function scrollOn(element: HTMLElement, shift = 0) {
    if (shift) element.scrollTop += shift
    stoodAt = element.scrollTop
  }

  /** Draws one more row, or those where the user has got to in one stroke. */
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
    // What is drawn above gets its true height. Not every browser keeps the others in their place.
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
   * What comes or goes above the list, such as a notice, moves all of it. A keyboard or the tab bar only makes it lower,
   * and a list that comes back from the page cache hasn't been seen where it stood.
   */
  let place: number | undefined
  const resize = new ResizeObserver(([{ target }]) => {
    const former = place
    place = target.clientHeight ? target.getBoundingClientRect().top : undefined
    if (former !== undefined && place !== undefined && Math.abs(place - former) > 1) settle()
  })

  /** Shows another list with the row that the user looks at in its place. */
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
    const wait = quietAt - performance.now()
    if (!isLonger && next.length && wait > 0) {
      waiting = setTimeout(update, Math.min(wait, AFTER))
      // What only follows moves nothing: the finger goes on.
      const added = next.slice(list.value.length)
      const known = new Set(list.value.map(({ id }) => id))
      if (added.length && !added.some(({ id }) => known.has(id))) {
        list.value = [...list.value, ...added]
        moveSoon()
      }
    } else if (isLonger) {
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
