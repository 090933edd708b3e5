/*
 * Checks which taps get through when the things under a finger change between taps. The screen is
 * a model: `rows` says what lies at a height, `now` is the clock, and `drawFrame` draws a frame.
 * `tap` plays the events of a finger in their order, and `onClick` collects the texts of the
 * clicks that reach the body. The rule is installed once and so remembers taps from one test to
 * the next.
 */
import { createApp, nextTick, type Component } from 'vue'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import CategoryRow from '@/components/kit/CategoryRow.vue'
import DropBar from '@/components/kit/DropBar.vue'
import RadioGroup from '@/components/kit/RadioGroup.vue'
import SheetOptions from '@/components/rider/RadioGroup.vue'
import { eventBus } from '@/utils/eventBus'
import { addLayer } from '@/utils/layers'
import { keepTapsToTheirOwn } from './taps'

/** The elements on the screen, from the top; each is 30 pixels high. */
let rows: Element[]
/**
 * In milliseconds. Both `performance.now` and the time stamps of the events follow it, and only
 * the tests move it.
 */
let now = 0
/**
 * The callback that was last handed to `requestAnimationFrame`. It runs only when a test calls it,
 * so a test decides what has been drawn.
 */
let drawFrame: FrameRequestCallback = () => {}
const onClick = vi.fn()

beforeAll(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  window.requestAnimationFrame = (run) => ((drawFrame = run), 1)
  document.elementFromPoint = (_x, y) => rows[Math.floor(y / 30)] ?? document.body
  keepTapsToTheirOwn()
  document.body.addEventListener('click', ({ target }) => onClick((target as Element).textContent))
})
beforeEach(() => {
  // Puts the last tap of the previous test so far back that it no longer counts.
  now += 10_000
  onClick.mockClear()
  document.body.innerHTML =
    '<button>加小费</button><button>取消配送</button><p>收货地址</p><button>一键下单</button>'
  // A copy, so that `moveUp` changes what lies under the finger without touching the document.
  rows = [...document.body.children]
})

function send(type: string, y: number, pointerType = 'touch', target = document.elementFromPoint(0, y)!) {
  const event = new PointerEvent(type, { bubbles: true, pointerType, clientX: 100, clientY: y })
  // An event's own time stamp is read-only and comes from the real clock, so it is covered with
  // the test's.
  Object.defineProperty(event, 'timeStamp', { value: now })
  target.dispatchEvent(event)
}
/**
 * `pause` runs from the end of the last tap to the touch, and the finger stays down for 50 ms
 * more. So `tap(10, 550)` in a loop taps every 600 ms. `meanwhile` runs while the finger is down.
 */
function tap(y: number, pause = 200, meanwhile = () => {}) {
  // What the last tap has changed is drawn shortly after it.
  drawFrame(now + 10)
  now += pause
  send('pointerdown', y)
  meanwhile()
  now += 50
  send('pointerup', y)
  send('click', y)
}
const taken = () => onClick.mock.calls.flat()
/** Removes the first row, and the others move up. */
const moveUp = () => void rows.shift()

test('what was there takes every tap, neighbours too', () => {
  for (const y of [10, 10, 40, 10]) tap(y)
  expect(taken()).toEqual(['加小费', '加小费', '取消配送', '加小费'])
})

test.each([
  ['the finger has not paused', 200, ['加小费']],
  ['it has', 900, ['加小费', '取消配送']],
])('what moved under the finger: %s', (_name, pause, expected) => {
  tap(10)
  moveUp()
  tap(10, pause)
  expect(taken()).toEqual(expected)
})

// For a button a long pause isn't enough: it must have been on show for a while, too. With an age
// of 100, the row moves up 1100 ms after the last tap and is touched 100 ms later.
test.each([
  ['a button that came 0.1 s ago takes none', 'type="button"', 100, '0'],
  ['one that came 0.45 s ago does', 'type="button"', 450, '01'],
  ['a tab always does', 'role="tab"', 100, '01'],
])('a tap 1.2 s after the last one: %s', (_name, kind, age, expected) => {
  document.body.innerHTML = `<button ${kind}>0</button><button ${kind}>1</button>`
  rows = [...document.body.children]
  tap(10)
  now += 1200 - age
  moveUp()
  tap(10, age)
  expect(taken().join('')).toBe(expected)
})

test('what a busy phone has not even drawn takes no taps', () => {
  tap(10)
  now += 1200
  moveUp()
  // Sent by hand, because `tap` would draw a frame first.
  send('pointerdown', 10)
  send('pointerup', 10)
  send('click', 10)
  expect(taken()).toEqual(['加小费'])
})

test('a row that has moved is on show while a layer still keeps taps from it', () => {
  document.body.innerHTML = '<button>0</button><div class="settling"><button>1</button></div>'
  const [first, layer] = document.body.children
  const row = layer!.firstElementChild!
  // The topmost element is the layer, but the row is found beneath it. So the row is on show from
  // the frame at 700 ms, which is 600 ms before the touch.
  document.elementsFromPoint = () => [layer!, row]
  rows = [first!]
  tap(10)
  now += 700
  rows = [layer!]
  drawFrame(now)
  now += 500
  rows = [row]
  tap(10, 100)
  expect(taken()).toEqual(['0', '1'])
})

// The sheet is still leaving when the button is first drawn, 550 ms before the touch, and is
// removed 250 ms before it. On a page the shorter time counts, in a dialog the longer.
test.each([
  ['what a sheet uncovers counts from when the sheet has gone', 'page', ['同意']],
  ['a question that opens as a sheet closes counts from when it came', 'dialog', ['同意', '确认']],
])('%s', (_name, place, expected) => {
  document.body.innerHTML = `<button>同意</button><div class="${place}"><button>确认</button></div>
    <div class="popup-leave-active"><i class="mask"></i></div>`
  rows = [...document.querySelectorAll('button')]
  tap(10)
  now += 900
  moveUp()
  drawFrame(now)
  now += 300
  drawFrame(now)
  document.querySelector('.popup-leave-active')!.remove()
  tap(10, 250)
  expect(taken()).toEqual(expected)
})

// The bar holds the button, so a frame that finds the bar counts for the button as well: 550 ms
// before the touch. After the sheet, the button has been there for only 100 ms.
test.each([
  ['has settled', '.bar', ['确认', '配送下单']],
  ['was covered until now', '.sheet', ['确认']],
])('a button that %s', (_name, before, expected) => {
  document.body.innerHTML =
    '<div class="sheet"><button>确认</button></div><div class="bar"><button class="settle">配送下单</button></div>'
  const find = (selector: string) => [document.querySelector(selector)!]
  rows = find('.sheet button')
  tap(10)
  now += 700
  rows = find(before)
  drawFrame(now)
  now += 450
  rows = find('.settle')
  tap(10, 100)
  expect(taken()).toEqual(expected)
})

test('a button that becomes active counts as one that comes', () => {
  const [button] = rows as HTMLButtonElement[]
  button!.disabled = true
  tap(10)
  // Drops whatever the tap on the disabled button has left.
  onClick.mockClear()
  now += 1000
  button!.disabled = false
  tap(10, 200)
  expect(taken()).toEqual([])
  tap(10, 900)
  expect(taken()).toEqual(['加小费'])
})

// The finger slips by 12 pixels within the row. That still counts as a tap, so the row that moves
// up is protected from the next one.
test('a finger that slips as it taps has tapped all the same', () => {
  send('pointerdown', 10)
  send('pointermove', 22)
  send('pointerup', 22)
  send('click', 22)
  moveUp()
  tap(10)
  expect(taken()).toEqual(['加小费'])
})

// Each digit is the state after one tap, with pauses of 200, 200, 450 and 900 ms. The switch
// ignores the second and third tap. The other two ignore only the second, so the third turns them
// off and the fourth on again.
test.each([
  ['switch', 'aria-checked', '1110'],
  ['checkbox', 'aria-checked', '1101'],
  ['button', 'aria-expanded', '1101'],
])('a %s with %s is turned once, unless the finger has seen it', (role, state, states) => {
  const [button] = rows
  button!.setAttribute('role', role)
  const isOn = () => button!.getAttribute(state) === 'true'
  button!.addEventListener('click', () => button!.setAttribute(state, String(!isOn())))
  const shown = [200, 200, 450, 900].map((pause) => (tap(10, pause), Number(isOn())))
  expect(shown.join('')).toBe(states)
})

// The taps are 20 pixels apart but fall on two rows. The second row was changed by the first tap,
// not by one of its own, so it obeys at once.
test('what one tap has turned on beside it can be turned off at once', () => {
  const [all, row] = rows
  all!.addEventListener('click', () => row!.setAttribute('aria-checked', 'true'))
  for (const y of [20, 40]) tap(y)
  expect(taken()).toEqual(['加小费', '取消配送'])
})

test('impatient taps wait for a pause, however many they are; a finger that was elsewhere means what it taps', () => {
  tap(10)
  moveUp()
  // Over two seconds pass in all, yet none gets through: a tap that is held back starts the wait
  // again.
  for (let times = 0; times < 5; times++) tap(10, 400)
  expect(taken()).toEqual(['加小费'])
  // With the first row gone, this is the third of those left, 65 pixels away from the other taps.
  tap(75)
  tap(10, 400)
  expect(taken()).toEqual(['加小费', '一键下单', '取消配送'])
})

test.each([
  ['an option that came 0.5 s ago is taken', 'data-harmless', 500, '01'],
  ['one that came 0.1 s ago is not', 'data-harmless', 100, '0'],
  ['nor is what may send something', 'type="button"', 500, '0'],
])('beside the place of the last tap, %s', (_name, kind, age, expected) => {
  document.body.innerHTML = `<button>0</button><p></p><button ${kind}>1</button>`
  const [first, ...others] = document.body.children
  // The paragraph fills the first place, so the new button lies at 35, just across the edge from
  // the tap at 25.
  rows = [first!]
  tap(25)
  now += 600 - age
  rows = others
  tap(35, age)
  expect(taken().join('')).toBe(expected)
})

// Each tap that is taken brings the next element under the finger. One that is held back moves
// nothing, so the taken ones are the first of the six, with none left out. `pause` is the whole
// time between taps, hence the 50 ms less in the call.
test.each([
  ['role="tab"', 300, 3],
  ['aria-expanded="false"', 450, 6],
  ['data-harmless', 600, 6],
  ['type="button"', 600, 1],
  ['role="checkbox"', 600, 1],
])('what comes under a tapping finger: %s every %i ms takes %i of six taps', (kind, pause, expected) => {
  document.body.innerHTML = Array.from({ length: 6 }, (_, at) => `<button ${kind}>${at}</button>`).join('')
  rows = [...document.body.children]
  for (const row of rows) row.addEventListener('click', moveUp)
  for (let times = 0; times < 6; times++) tap(10, pause - 50)
  expect(taken()).toEqual(['0', '1', '2', '3', '4', '5'].slice(0, expected))
})

// Uses the real widgets, so it fails if one of them loses the marks by which its taps are told
// from those of a risky button.
test.each<[string, Component, object, string]>([
  ['a category that unfolds', CategoryRow, { name: '蛋糕', isOpen: false }, 'p'],
  ['a choice', DropBar, { groups: [{ key: 'shop', options: [{ name: '全部', value: 0 }] }] }, 'li button'],
  ['an option', RadioGroup, { options: [{ text: '个人', value: 1 }] }, 'button'],
  ['an option in a sheet', SheetOptions, { popData: { options: [{ title: '距离加价', value: 1 }] } }, 'p'],
])(
  '%s that comes under a tapping finger takes each tap once it has been seen',
  async (_, widget, props, tapped) => {
    const roots = [1, 2, 3].map(() => document.body.appendChild(document.createElement('div')))
    for (const root of roots) {
      createApp(widget, { ...props }).mount(root)
      // Opens what has to be unfolded first. `mockClear` then drops these clicks.
      root.querySelector('button')?.click()
    }
    await nextTick()
    onClick.mockClear()
    rows = roots.map((root) => root.querySelector(tapped)!)
    for (const row of rows) row.addEventListener('click', moveUp)
    for (let times = 0; times < 3; times++) tap(10, 550)
    expect(taken()).toHaveLength(3)
  },
)

// Only in the last case was the bar there before the first tap with no layer closing over it, so
// it takes the second tap 600 ms later. In the others it counts as new and takes only the tap
// after a longer pause.
test.each([
  ['a sheet over it has closed', true, true, '0'],
  ['a page without it has gone', false, false, '0'],
  ['a mask over it has gone', true, false, '01'],
])('the tab bar takes the next tap of a rhythm: %s', (_name, isThere, isSheet, expected) => {
  document.body.innerHTML = `<button>0</button><nav data-harmless><button>1</button></nav>`
  const [button, nav] = document.body.children
  nav!.classList.toggle('qvr-tabbar', isThere)
  const close = isSheet ? addLayer({ leave() {} }) : () => {}
  rows = [button!]
  button!.addEventListener('click', () => {
    close()
    nav!.classList.add('qvr-tabbar')
    rows = [nav!.firstElementChild!]
  })
  for (let times = 0; times < 2; times++) tap(10, 550)
  expect(taken().join('')).toBe(expected)
  tap(10, 900)
  expect(taken().at(-1)).toBe('1')
})

// The finger went down on the first row, but the click lands on the second.
test('a button that came under the finger before it was lifted was not meant', () => {
  tap(10, 200, moveUp)
  expect(taken()).toEqual([])
})

// The row that has moved up takes the next tap after only 200 ms, which it would not do without
// the drag or the key in between.
test.each([
  ['dragging', () => (send('pointerdown', 10), send('pointermove', 60), send('pointercancel', 60))],
  ['typing', () => document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }))],
])('%s ends the series', (_name, act) => {
  tap(10)
  moveUp()
  act()
  tap(10)
  expect(taken()).toEqual(['加小费', '取消配送'])
})

// A plain mouse event has no `pointerType`, so the finger's click is known by its `detail` of 1. A
// click made by code has 0 and passes.
test('the rule holds where clicks don’t name their pointer, and leaves those of code and labels alone', () => {
  tap(10)
  moveUp()
  now += 200
  send('pointerdown', 10)
  send('pointerup', 10)
  const click = (detail: number) =>
    new MouseEvent('click', { bubbles: true, clientX: 100, clientY: 10, detail })
  rows[0]!.dispatchEvent(click(1))
  expect(taken()).toEqual(['加小费'])
  rows[0]!.dispatchEvent(click(0))
  expect(taken()).toEqual(['加小费', '取消配送'])
})

test('a label passes its tap on to its input', () => {
  rows[0]!.outerHTML = '<label>上传图片<input type="file" hidden /></label>'
  // Setting `outerHTML` puts a new element in the document, so the row must be looked up again.
  const label = (rows[0] = document.querySelector('label')!)
  const onInput = vi.fn()
  label.control!.addEventListener('click', onInput)
  now += 200
  send('pointerdown', 10)
  send('pointerup', 10)
  // The finger touched the label, but this click goes to the input. The difference must not be
  // taken for something that moved.
  send('click', 10, 'touch', label.control!)
  expect(onInput).toHaveBeenCalledOnce()
})

test('taps that follow each other quickly select no text, but in what can be typed', () => {
  document.body.insertAdjacentHTML('beforeend', '<textarea></textarea>')
  // `dispatchEvent` returns false if a listener has prevented the default, which for `mousedown`
  // is to select text or to focus. `detail` is the number of clicks in a row.
  const isKept = (target: Element, detail: number) =>
    target.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true, detail }))
  tap(75)
  const [, , text] = rows
  expect([isKept(text!, 1), isKept(text!, 3)]).toEqual([true, false])
  expect(isKept(document.querySelector('textarea')!, 2)).toBe(true)
})

test('a field that came under the tapping finger opens the keyboard only to who has seen it', () => {
  const field = document.createElement('input')
  const press = (pause: number) => {
    now += pause
    send('pointerdown', 10)
    return field.dispatchEvent(
      new MouseEvent('mousedown', { bubbles: true, cancelable: true, clientX: 100, clientY: 10 }),
    )
  }
  tap(10)
  rows[0]!.replaceWith(field)
  rows[0] = field
  // The first press is refused and so gives the field no focus. The finger is lifted before the
  // second one, 450 ms later, which is let through.
  expect([press(200), (send('pointerup', 10), press(450))]).toEqual([false, true])
})

test('mouse and code are exempt', () => {
  tap(10)
  moveUp()
  send('click', 10, 'mouse')
  ;(rows[0] as HTMLElement).click()
  expect(taken()).toEqual(['加小费', '取消配送', '取消配送'])
})

// Here neither a distance between the taps nor the role of a tab helps: all three places are held
// back until the finger has paused.
test.each([
  ['goes', ['webviewEnded']],
  ['goes, and a line below the next page with it,', ['webviewEnded', 'footMoved']],
] as const)('whoever taps as a web page %s does not mean what it covered', (_name, events) => {
  rows[1]!.setAttribute('role', 'tab')
  for (const event of events) eventBus.$emit(event)
  for (const y of [50, 10, 100]) tap(y)
  expect(taken()).toEqual([])
  tap(10, 900)
  expect(taken()).toEqual(['加小费'])
})

// A line on its own is milder than a page that goes: the tab at 50 takes its tap after 100 ms, and
// only the button at 100 has to wait.
test('whoever taps just as a line comes below the page may have meant what stood there', () => {
  rows[1]!.setAttribute('role', 'tab')
  eventBus.$emit('footMoved')
  for (const y of [50, 100]) tap(y, 100)
  expect(taken()).toEqual(['取消配送'])
  tap(100, 900)
  expect(taken()).toEqual(['取消配送', '一键下单'])
})
