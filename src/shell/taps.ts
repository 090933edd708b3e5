import { eventBus } from '@/utils/eventBus'

const controls =
  'a, button, input, label, [role="button"], [role="tab"], [role="option"], [role="menuitem"], [role="checkbox"], [role="radio"], [role="switch"]'

/**
 * What only shows something else or changes a form that isn't saved yet. Any other control may send, pay, call or delete,
 * or choose who is called. Roles and states tell it, a class, or `data-harmless` on widgets that have neither.
 */
const harmless = `[role="tab"], [aria-expanded], [role="toolbar"] *, .side-tabs *, .drop-list *,
  .van-picker-column *, [data-harmless], [data-harmless] *`

/**
 * A page that moves in, where whoever knows its buttons would hit the one that is just passing, or the former one, which
 * is done with.
 */
const passingPage = '[class*="fadeInRight-"], [class*="fadeInLeft-"], [class*="slideInUp-"]'

/** What a tap means: the control around the point, or the piece of the page itself. */
const thingOf = (target: EventTarget | null) =>
  target instanceof Element
    ? (target.closest(controls) ?? target.closest('svg')?.parentElement ?? target)
    : null

/** A label passes its taps on to its input. */
const isMeant = (known: Element | null, thing: Element | null) =>
  known === thing || (known instanceof HTMLLabelElement && known.control === thing)

/** A switch that has been turned would turn back, and so would a tick; a menu that has opened would close. */
const isOn = (thing: Element | null) =>
  !!thing?.matches('[aria-checked="true"], [aria-pressed="true"], [aria-expanded="true"]')

/** How far a second tap misses the first, in pixels. */
const REACH = 40
/** The places that are looked at around a tap stand so far apart; what is narrower can't be tapped anyway. */
const STEP = 10
const NEAR = 12
/** A finger that has paused so long, in milliseconds, has seen what it taps. */
const PAUSE = 800
/** Nobody sees something new and taps it any sooner. It will do for what harms nobody, as a keyboard in vain. */
const GLANCE = 400
/** One that stays down so long holds, and so far from where it came down it drags. */
const HOLD = 500
const SLIP = 10

interface Place {
  x: number
  y: number
}

/** A place where the finger taps again and again, with what was there before. */
interface Spot extends Place {
  tapped: Element | null
  wasOn: boolean
  things: (Place & { thing: Element | null })[]
}

const distance = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y)
const placeOf = ({ clientX: x, clientY: y }: MouseEvent): Place => ({ x, y })

/** Tells whether something has happened within the last so many milliseconds. */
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
 * A tap reaches only what was there when the finger began to tap at this place. What has appeared, moved there or
 * been uncovered since was not meant: it gets no taps until the finger has paused. What is harmless need only have
 * stood still under the finger for a glance, though that goes on tapping. Things are told apart by their element,
 * switches, ticks and menus also by their state. Mouse and keyboard are exempt.
 */
export function keepTapsToTheirOwn() {
  let spots: Spot[] = []
  let tappedAt = 0
  /** How long the finger had paused before it came down. */
  let paused = 0
  let isFinger = false
  /** Whatever comes next is another matter. */
  let isOver = false
  let down: (Place & { at: number }) | undefined
  /** What lies under the tapping finger, and since when. */
  let under = { thing: null as Element | null, isOn: false, since: 0 }
  let frame = 0
  /** Nobody tells of the taps on a web page: whoever taps when it has just gone may have meant that page. */
  const isUncovered = lately('webviewEnded', PAUSE)
  /** The page's buttons, or a list that is scrolled to its end, have just slipped under the finger. */
  const hasMoved = lately('footMoved', GLANCE)

  const spotsNear = (place: Place) => spots.filter((spot) => distance(spot, place) <= REACH)

  /** Follows what lies there, frame by frame, until the finger has paused. */
  function watch({ x, y }: Place, at: number) {
    const thing = thingOf(document.elementFromPoint(x, y))
    if (thing !== under.thing || isOn(thing) !== under.isOn) under = { thing, isOn: isOn(thing), since: at }
    cancelAnimationFrame(frame)
    if (down || at - tappedAt < PAUSE) frame = requestAnimationFrame((next) => watch({ x, y }, next))
  }

  function begin(event: PointerEvent) {
    isFinger = event.pointerType === 'touch'
    if (!isFinger) return
    const { timeStamp: at } = event
    const place = placeOf(event)
    paused = at - tappedAt
    // A finger that has been elsewhere comes back on purpose.
    if (isOver || paused > PAUSE || !spotsNear(place).length) spots = []
    isOver = false
    down = { ...place, at }
    watch(place, at)
    // Tapping the same place keeps what was there first.
    if (spots.some((spot) => distance(spot, place) < SLIP)) return
    const tapped = thingOf(event.target)
    const isUnseen = isUncovered() || (hasMoved() && !tapped?.matches(harmless))
    spots.push({ ...place, tapped, wasOn: isOn(tapped), things: isUnseen ? [] : look(place) })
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

  /** What the finger taps there was neither there when it began, nor is it harmless and has been seen. */
  function isStray(event: MouseEvent) {
    const place = placeOf(event)
    const thing = thingOf(event.target)
    if (thing?.closest(passingPage)) return true
    const isSeen =
      isMeant(under.thing, thing) && under.isOn === isOn(thing) && event.timeStamp - under.since >= GLANCE
    if (isSeen && thing?.matches(harmless)) return false
    // A tick may be turned back as soon as it has been seen; a switch saves at once.
    const canTurn = isSeen && !thing?.matches('[role="switch"]')
    const wasThere = ({ tapped, wasOn, things }: Spot) =>
      (tapped !== thing || wasOn === isOn(thing) || canTurn) &&
      things.some((known) => isMeant(known.thing, thing) && distance(known, place) <= NEAR)
    return !spotsNear(place).every(wasThere)
  }

  function click(event: MouseEvent) {
    // Some web views, those of iPhones above all, don't name the pointer. Clicks by code have no `detail`.
    const { pointerType = isFinger && event.detail ? 'touch' : '' } = event as PointerEvent
    if (pointerType !== 'touch' || !isStray(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  /**
   * A finger that taps again and again means no text, yet would select all that is around, and open the keyboard for a
   * field that has just appeared.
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
