/*
 * Checks how popups and dialogs close: by the back key through `leaveTop`, and by a change of page
 * through `changePage`; and how `whileHere` rejects answers that come too late. The open layers
 * and the present page are module state that the tests share, so each test begins on the page
 * `orders` and ends by closing dialogs and popups. Layers opened with `note` write their name into
 * `left` when they close, which shows the order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $confirmNew, $createDialog, dialogs, endDialogs, warnOfUnanswered } from './dialog'
import { changePage, isBeneath, leaveTop, whileHere } from './layers'
import { endPopups, openSheet, Popup, popups } from './popup'
import { wait } from './timing'
import { isLoading, ownMask } from './toast'

const content = { render: () => null }
let left: string[]
const note = (name: string) => () => void left.push(name)
const open = (name: string, options = {}) =>
  Popup.new({ component: content, onClosed: note(name), ...options }).show()
const goTo = (key: string, isBrowser = false) => changePage({ key, isBrowser })

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div><div id="page-popup"></div>'
  left = []
  goTo('orders')
})
afterEach(() => {
  endDialogs()
  endPopups()
})

test('the back key closes what lies on top, one thing at a time', () => {
  open('popup')
  $createDialog({ onClose: note('question'), onCancel: note('left button') }).show()
  open('low popup', { zIndex: 90 })
  open('banner', { position: 'notify-top' })
  // The low popup opened later than the first one, but its 90 puts it underneath. The key doesn't
  // close the banner, so the loop ends with it still open.
  while (leaveTop());
  expect(left).toEqual(['question', 'popup', 'low popup'])
})

test('what must be answered holds the key, and what lies beneath it', async () => {
  open('popup')
  const answer = $confirmNew({ title: '删除？' }).catch((how) => how)
  // True although nothing closed: the question uses up the key, so the page stays too.
  expect(leaveTop()).toBe(true)
  expect([left, dialogs.length]).toEqual([[], 1])
  dialogs[0]!.buttons[0]!.tap()
  await expect(answer).resolves.toBe('cancel')
  leaveTop()
  open('forced update', { closeOnBack: false })
  expect(leaveTop()).toBe(true)
  expect(left).toEqual(['popup'])
})

test('a content may step back inside itself, and a half-filled one may stay', async () => {
  open('page', { beforeClose: () => Promise.reject() })
  leaveTop()
  await Promise.resolve()
  expect(left).toEqual([])
  open('steps')
  // The first press finds 1 and steps back; the second finds 0, gets false and closes the popup.
  let steps = 1
  popups.at(-1)!.content = { stepBack: () => steps-- > 0 }
  leaveTop()
  expect(left).toEqual([])
  leaveTop()
  expect(left).toEqual(['steps'])
})

test('another page ends what lay over the former one, but not what belongs to the shell', async () => {
  const sheet = openSheet(() => ({ component: content })).catch((how) => how)
  $createDialog({ onClose: note('question') }).show()
  open('update', { stays: true })
  // It lies inside the page's own element and goes with that, so `changePage` doesn't close it.
  open('binding', { id: 'page-popup' })
  const answer = $confirmNew({ title: '撤回订单？' }).catch((how) => how)
  void $confirmNew({ type: 'alert', title: '提示' })
  void $confirmNew({ title: '忽略全部消息？', stays: true })
  void warnOfUnanswered('订单列表', () => {})
  goTo('my')
  await expect(sheet).resolves.toBe('close')
  await expect(answer).resolves.toBe('close')
  expect(left).toEqual(['question'])
  expect(dialogs.map(({ title }) => title)).toEqual(['提示', '忽略全部消息？', '操作可能已生效'])
})

test('an answer that comes after its page was left opens nothing', async () => {
  await expect(whileHere(Promise.resolve('goods'))).resolves.toBe('goods')
  const late = whileHere(Promise.resolve('goods'))
  goTo('my')
  await expect(late).rejects.toBe('close')
})

test('what was begun in a popup ends with it, but not with what the same tap closes or opens', async () => {
  const dispatch = Popup.new({ component: content })
  dispatch.show()
  open('update', { stays: true })
  const menu = Popup.new({ component: content })
  menu.show()
  const underMask = ownMask()
  const isCovering = () => underMask(async () => isLoading.value)
  // The popup that this depends on is picked in a microtask, after `menu.destroy()`: the menu is
  // gone by then and the sheet wasn't open at the call, so `dispatch` is left.
  const chosen = whileHere(wait(1))
  menu.destroy()
  const sheet = openSheet<void>(({ answer }) => ({ component: content, events: { answer } }))
  await Promise.resolve()
  ;(popups.at(-1)!.options.events!.answer as () => void)()
  await sheet
  await expect(chosen).resolves.toBeUndefined()
  await expect(isCovering()).resolves.toBe(true)

  const late = whileHere(wait(1))
  // Lets the microtask pick `dispatch` before it closes; otherwise no popup would be found and
  // `late` would resolve.
  await Promise.resolve()
  dispatch.destroy()
  await expect(late).rejects.toBe('close')
  await expect(isCovering()).resolves.toBe(false)
})

test('the browser page lies over all that was open before it', async () => {
  open('sheet')
  $createDialog({ onClose: note('question') }).show()
  void $confirmNew({ title: '删除？' }).then(note('deleted'))
  const [question, yesNo] = dialogs.map(({ layer }) => layer)
  // The open layers keep the key `orders` while the page is `agreement`, so they count as beneath
  // and `leaveTop` finds nothing to close. On the way back their key matches again, but the menu's
  // key `agreement` doesn't, so only the menu leaves.
  goTo('agreement', true)
  expect([question!, yesNo!].map(isBeneath)).toEqual([true, true])
  expect(leaveTop()).toBe(false)
  open('menu of the page')
  goTo('orders')
  expect(isBeneath(question!)).toBe(false)
  expect(left).toEqual(['menu of the page'])
  dialogs[1]!.buttons[1]!.tap()
  await Promise.resolve()
  leaveTop()
  expect(left).toEqual(['menu of the page', 'deleted', 'question'])
})

test('a popup of a page that lies behind another waits with it', () => {
  const place = document.getElementById('page-popup')!
  open('binding', { id: 'page-popup' })
  const page = place.parentElement!
  // `isStanding` looks for this part of a class name on the element and its ancestors: the popup
  // is still in the document, but the key passes it by.
  page.className = 'fadeInRight-leave-active'
  expect(leaveTop()).toBe(false)
  page.className = ''
  place.remove()
  expect(leaveTop()).toBe(false)
  page.append(place)
  expect(leaveTop()).toBe(true)
  expect(left).toEqual(['binding'])
})

vi.stubGlobal('reportError', vi.fn())
