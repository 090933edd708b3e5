import type { Directive } from 'vue'
import { scrollBoxOf, watchEnd } from './watchEnd'

type Start<A extends unknown[]> = (
  element: HTMLElement,
  run: (...args: A) => void,
  signal: AbortSignal,
  arg?: string,
) => void

/**
 * Makes a directive with a handler as its value. `start` adds the listeners; its signal removes them
 * together with the element.
 */
function handler<A extends unknown[]>(start: Start<A>): Directive<HTMLElement, (...args: A) => void> {
  const active = new WeakMap<HTMLElement, { run: (...args: A) => void; end: AbortController }>()
  return {
    mounted(element, { value, arg }) {
      const state = { run: value, end: new AbortController() }
      active.set(element, state)
      start(element, (...args) => state.run(...args), state.end.signal, arg)
    },
    updated: (element, { value }) => void (active.get(element)!.run = value),
    unmounted: (element) => active.get(element)?.end.abort(),
  }
}

/**
 * Calls its handler again and again while the user scrolls near the end of the element: load only when no
 * request is running. With `type="2"` the element itself scrolls, otherwise the box around it.
 */
export const vLoadMore = handler((element, run, signal) => {
  const isBox = element.getAttribute('type') === '2'
  const content = isBox ? (element.firstElementChild as HTMLElement) : element
  watchEnd(isBox ? element : scrollBoxOf(element), content, run, signal)
})

function afterHold(
  element: HTMLElement,
  time: number,
  events: Record<'start' | 'end', string[]>,
  run: (event: Event) => void,
  signal: AbortSignal,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => {
    clearTimeout(timer)
    timer = undefined
  }
  const start = (event: Event) => void (timer ??= setTimeout(() => run(event), time))
  for (const name of events.start) element.addEventListener(name, start, { passive: true, signal })
  for (const name of events.end) element.addEventListener(name, stop, { passive: true, signal })
  signal.addEventListener('abort', stop)
}

/** Calls its handler after a press of one second, with the event that started the press. */
export const vLongPress = handler<[Event]>((element, run, signal) =>
  afterHold(
    element,
    1000,
    { start: ['mousedown', 'touchstart'], end: ['click', 'mouseout', 'touchend', 'touchcancel'] },
    run,
    signal,
  ),
)

function direction(right: number, up: number) {
  if (Math.abs(right) < 2 && Math.abs(up) < 2) return
  const angle = (Math.atan2(up, right) * 180) / Math.PI
  if (angle >= -45 && angle < 45) return 'right'
  if (angle >= 45 && angle < 135) return 'up'
  return angle >= -135 && angle < -45 ? 'down' : 'left'
}

/** `v-touch:left`, `:right`, `:up` and `:down` react to a swipe, `v-touch:press` to a finger that rests for 0.5 s. */
export const vTouch = handler((element, run, signal, arg) => {
  if (arg === 'press') {
    return afterHold(
      element,
      500,
      { start: ['touchstart'], end: ['touchmove', 'touchend', 'touchcancel'] },
      () => run(),
      signal,
    )
  }
  let start: Touch
  element.addEventListener('touchstart', ({ touches }) => void (start = touches[0]), {
    passive: true,
    signal,
  })
  element.addEventListener(
    'touchend',
    ({ changedTouches: [end] }) => {
      if (direction(end.pageX - start.pageX, start.pageY - end.pageY) === arg) run()
    },
    { signal },
  )
})

/** Focuses the element when it is added to the page, unless the value is false. */
export const vFocus: Directive<HTMLElement, boolean | undefined> = {
  mounted: (element, { value = true }) => void (value && element.focus({ preventScroll: true })),
}
