import { eventBus } from '@/utils/eventBus'
import { hasLayers } from '@/utils/layers'

const controls =
  'a, button, input, label, [role="button"], [role="tab"], [role="option"], [role="menuitem"], [role="checkbox"], [role="radio"], [role="switch"]'

/**
 * Controls that only show something else, or change a form that isn't saved yet. All others may send, pay, call or
 * delete, or select who is called. Harmless controls are known by role, state or class, or by `data-harmless`.
 */
const harmless = `[role="tab"], [aria-expanded], [role="toolbar"] *, .side-tabs *, .drop-list *,
  .van-picker-column *, [data-harmless], [data-harmless] *`

/**
 * The tab bar leads away from the page. So it is harmless only to a finger that began to tap with the bar in sight: not
 * to one that still taps "确认" when the sheet or page with that button has gone.
 */
const tabBar = '.qvr-tabbar'

/** Notices take no taps at first (`settle`). By the time that they do, they have been on show long enough. */
const notice = '.tips-bar, .tips-bar *, .popup-notify-top *'

/**
 * A page that is sliding in, and the one that it replaces. A tap there would hit a button that is just
 * passing, or one of the old page, which is finished.
 */
const passingPage = '[class*="fadeInRight-"], [class*="fadeInLeft-"], [class*="slideInUp-"]'

/** A sheet that slides out lets taps through already, but still covers all but questions. */
const leavingSheet = '.popup-leave-active > .mask'

/** The element that a tap is meant for: the control around the tapped point, or else what is there. */
const thingOf = (target: EventTarget | null) =>
  target instanceof Element
    ? (target.closest(controls) ?? target.closest('svg')?.parentElement ?? target)
    : null

/**
 * What is on show at a place. Rows that have just moved (`SteadyRows`) lie under a layer that takes taps for them, but
 * the user sees them already.
 */
function shownAt({ x, y }: Place) {
  const top = document.elementFromPoint(x, y)
  return thingOf(top?.matches('.settling') ? document.elementsFromPoint(x, y)[1]! : top)
}

/** A tap on a label also counts as a tap on its input. */
const isMeant = (known: Element | null, thing: Element | null) =>
  known === thing || (known instanceof HTMLLabelElement && known.control === thing)

const on = '[aria-checked="true"], [aria-pressed="true"], [aria-expanded="true"]'
const inactive = ':disabled, [aria-disabled="true"]'

/**
 * The state of a control, as a text. If it is switched on, ticked or open, a second tap would undo that; if it was
 * inactive, nobody has seen yet what it does now.
 */
const stateOf = (thing: Element | null) => `${thing?.matches(on)} ${thing?.matches(inactive)}`

/** A second tap at the same place can miss the first one by this many pixels. */
const REACH = 40
/** The area around a tap is checked at points this many pixels apart. Narrower elements can't be tapped anyway. */
const STEP = 10
const NEAR = 12
/** After a pause this long, in milliseconds, the user has seen what the finger taps, unless it has only just come. */
const PAUSE = 800
/**
 * Nobody can see something new and tap it in less time than this, in milliseconds. It is enough for taps that
 * do no harm, such as one that opens the keyboard. Practised staff are hardly slower, so a longer time costs them taps.
 */
const GLANCE = 400
/** The service can answer late. So the place of a tap is watched for this long, in milliseconds, for what comes there. */
const WATCH = 3000
/**
 * A touch longer than this, in milliseconds, is a press and not a tap. One that moves further
 * than `SLIP` pixels is a drag.
 */
const HOLD = 500
const SLIP = 10

interface Place {
  x: number
  y: number
}

/** A place that the finger taps repeatedly, with what was there at the first tap. */
interface Spot extends Place {
  tapped: Element | null
  state: string
  hadTabBar: boolean
  things: (Place & { thing: Element | null })[]
}

const distance = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y)
const placeOf = ({ clientX: x, clientY: y }: MouseEvent): Place => ({ x, y })

/** Returns a function that tells whether the event has happened within the last `time` milliseconds. */
function lately(event: 'webviewEnded' | 'footMoved', time: number) {
  let happenedAt = -Infinity
  eventBus.$on(event, () => (happenedAt = performance.now()))
  return () => performance.now() - happenedAt < time
}

const around = Array.from({ length: (2 * REACH) / STEP + 1 }, (_, step) => step * STEP - REACH)

function look({ x, y }: Place) {
  const places = around.flatMap((dx) => around.map((dy) => ({ x: x + dx, y: y + dy })))
  return places
    .filter((place) => distance(place, { x, y }) <= REACH)
    .map((place) => ({ ...place, thing: thingOf(document.elementFromPoint(place.x, place.y)) }))
}

/**
 * Blocks taps on anything that wasn't there when the finger began to tap at this place. What has appeared,
 * moved there or been uncovered since then takes no taps until the finger has paused, and it has been on show for a
 * moment (`GLANCE`). For harmless controls either is enough. Elements are compared by identity and state. Mouse and
 * keyboard are not affected.
 */
export function keepTapsToTheirOwn() {
  let spots: Spot[] = []
  let tappedAt = 0
  /** Milliseconds between the last tap and this touch. */
  let paused = 0
  let isFinger = false
  /** This series of taps is over, and the next tap starts a new one. */
  let isOver = false
  let down: (Place & { at: number }) | undefined
  /** The element at the place of the latest tap, and since when it has been there in this state. */
  let under = { x: 0, y: 0, thing: null as Element | null, state: '', since: 0 }
  let frame = 0
  /**
   * Taps on a web page in the browser page (`/webview`) can't be seen here. If that page has just closed, a
   * tap may have been meant for it.
   */
  const isUncovered = lately('webviewEnded', PAUSE)
  /**
   * The line at the bottom (`TipsBar`) has just appeared or gone, which moves the page's buttons and the end of a list.
   */
  const hasMoved = lately('footMoved', GLANCE)

  const spotsNear = (place: Place) => spots.filter((spot) => distance(spot, place) <= REACH)

  /** Checks in every frame which element is at this place. */
  function watch({ x, y }: Place, at: number) {
    const thing = shownAt({ x, y })
    const state = stateOf(thing)
    // What settles is on show already, but the taps still go to what holds it.
    const hasSettled = thing?.closest('.settle') && under.thing?.contains(thing)
    const isCovered = !thing?.closest('.dialog') && document.querySelector(leavingSheet)
    const isSame = (thing === under.thing || hasSettled) && state === under.state && !isCovered
    under = { x, y, thing, state, since: isSame ? under.since : at }
    cancelAnimationFrame(frame)
    if (down || at - tappedAt < WATCH) frame = requestAnimationFrame((next) => watch({ x, y }, next))
  }

  function begin(event: PointerEvent) {
    isFinger = event.pointerType === 'touch'
    if (!isFinger) return
    const { timeStamp: at } = event
    const place = placeOf(event)
    const tapped = thingOf(event.target)
    paused = at - tappedAt
    // On a busy phone, something may have come since the last frame.
    watch(under, at)
    const { since } = under
    const isHarmless = tapped?.matches(harmless)
    const isUnread = paused < WATCH && at - since < GLANCE && !isHarmless && !tapped?.matches(notice)
    // If the finger has tapped somewhere else in between, it has come back on purpose.
    if (isOver || (paused > PAUSE && !isUnread) || !spotsNear(place).length) spots = []
    isOver = false
    down = { ...place, at }
    watch(place, at)
    // Only the place of the last tap was watched. If nothing has changed there, the user has seen what lies beside it.
    if (isHarmless && spots.length) under.since = since
    // Further taps at the same place are compared with what was there at the first tap.
    if (spots.some((spot) => distance(spot, place) < SLIP)) return
    const isUnseen = isUncovered() || (hasMoved() && !isHarmless)
    spots.push({
      ...place,
      tapped,
      state: stateOf(tapped),
      hadTabBar: !hasLayers() && !!document.querySelector(tabBar),
      things: isUnseen ? [] : look(place),
    })
  }

  function move(event: PointerEvent) {
    if (down && distance(down, placeOf(event)) > SLIP) isOver = true
  }

  function lift(event: PointerEvent) {
    if (!down) return
    if (event.type === 'pointercancel' || event.timeStamp - down.at > HOLD) isOver = true
    tappedAt = event.timeStamp
    down = undefined
  }

  /**
   * Whether to block a tap: its target wasn't there when the finger began to tap, and is not a harmless
   * control that the user has seen.
   */
  function isStray(event: MouseEvent) {
    const place = placeOf(event)
    const thing = thingOf(event.target)
    if (thing?.closest(passingPage)) return true
    const isSeen =
      isMeant(under.thing, thing) && under.state === stateOf(thing) && event.timeStamp - under.since >= GLANCE
    const near = spotsNear(place)
    const isHarmless =
      thing?.matches(harmless) && (!thing.closest(tabBar) || near.every(({ hadTabBar }) => hadTabBar))
    if (isSeen && isHarmless) return false
    // A tick may be undone as soon as the user has seen it, but a switch saves at once.
    const canTurn = isSeen && !thing?.matches('[role="switch"]')
    const wasThere = ({ tapped, state, things }: Spot) =>
      (tapped !== thing || state === stateOf(thing) || canTurn) &&
      things.some((known) => isMeant(known.thing, thing) && distance(known, place) <= NEAR)
    return !near.every(wasThere)
  }

  function click(event: MouseEvent) {
    // Some web views, above all on iPhones, don't set `pointerType` for clicks. Clicks made by code have no `detail`.
    const { pointerType = isFinger && event.detail ? 'touch' : '' } = event as PointerEvent
    if (pointerType !== 'touch') return
    // The browser takes it for a tap, so a finger that has slipped or rested a little has tapped all the same.
    isOver = false
    if (!isStray(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  /**
   * Quick taps would select the text around them, and open the keyboard for a field that has just
   * appeared. This prevents both.
   */
  function press(event: MouseEvent) {
    if (!isFinger) return
    const isText = (event.target as Element).matches('input, textarea, [contenteditable]')
    if (isText ? paused < GLANCE && isStray(event) : event.detail > 1) event.preventDefault()
  }

  const listen = <E extends Event>(type: string, run: (event: E) => void, passive = true) =>
    document.addEventListener(type, run as (event: Event) => void, { capture: true, passive })
  listen('pointerdown', begin)
  listen('pointermove', move)
  listen('pointerup', lift)
  listen('pointercancel', lift)
  listen('mousedown', press, false)
  for (const type of ['click', 'dblclick']) listen(type, click, false)
  for (const type of ['keydown', 'beforeinput']) listen(type, () => (isOver = true))
}
