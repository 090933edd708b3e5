/*
 * Mounts the popup and dialog hosts in the test document and taps what they render, to check who
 * is told about an answer and what closes a box. Popups, dialogs and the loading mask are opened
 * through the utilities, and their lists live in modules outside the app. So each test starts with
 * a fresh page and router, and ends by clearing popups and dialogs. Hosts load and boxes leave
 * with a delay, hence the polling helpers.
 */
import { createApp, defineComponent, h, type App } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $confirmNew, $createDialog, dialogs } from '@/utils/dialog'
import { leaveTop } from '@/utils/layers'
import { endPopups, Popup, popups } from '@/utils/popup'
import { endLoading, underMask } from '@/utils/toast'
import ShellHosts from './ShellHosts.vue'
// Imported here because loading these on a busy machine takes longer than the tests wait.
import './DialogHost.vue'
import './PopupHost.vue'

let app: App
const seen = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
/** A closing box stays in the document until its transition ends. */
const isGone = (selector: string) => vi.waitFor(() => expect(seen(selector)).toEqual([]))
/**
 * Waits for exactly `count` matches, so a leftover box of an earlier step makes it fail as much as
 * a missing one.
 */
const appears = (selector: string, count = 1) =>
  vi.waitFor(() => {
    expect(seen(selector)).toHaveLength(count)
    return seen(selector)
  })

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div><div id="root"></div>'
  const routes = [{ path: '/', component: {} }]
  app = createApp(ShellHosts)
    .use(createPinia())
    .use(createRouter({ history: createMemoryHistory(), routes }))
  app.mount('#root')
})
afterEach(() => {
  endPopups()
  dialogs.length = 0
  app.unmount()
})

const Remark = defineComponent({
  props: { remark: String },
  emits: ['confirm', 'destroy'],
  setup: (props, { emit, expose }) => {
    const onConfirm = () => emit('confirm', props.remark)
    expose({ onConfirm })
    // Ends the popup first and confirms afterwards, so a click shows whether a late answer still
    // gets through.
    return () => h('button', { class: 'remark', onClick: () => (emit('destroy'), onConfirm()) }, props.remark)
  },
})

test('the content gets its props alone, is reachable, and is silent once its popup has ended', async () => {
  const confirm = vi.fn()
  const popup = Popup.new<{ onConfirm(): void }>({
    component: async () => ({ default: Remark }),
    options: { remark: '少放辣', buttons: [{ text: '确定' }] },
    events: { confirm },
  })
  expect(seen('.popup')).toEqual([])
  popup.show()
  const [remark] = await appears('.remark')
  expect(remark!.textContent).toBe('少放辣')
  // `Remark` doesn't declare `buttons`, so Vue would put it on the root element as an attribute if
  // the host passed it on.
  expect(remark!.hasAttribute('buttons')).toBe(false)
  popup.content!.onConfirm()
  expect(confirm).toHaveBeenCalledExactlyOnceWith('少放辣')
  remark!.click()
  expect(confirm).toHaveBeenCalledOnce()
  await isGone('.popup')
})

test.each([
  { tap: '.mask', closes: 1, given: { closeOnClickOverlay: true } },
  { tap: '.close', closes: 0, given: {} },
  { tap: '.close', closes: 1, given: { closeOnClickOverlay: true, beforeClose: async () => {} } },
  { tap: '.mask', closes: 0, given: { closeOnClickOverlay: true, beforeClose: () => Promise.reject() } },
])('a tap on $tap closes $closes popups, with $given', async ({ tap, closes, given }) => {
  const onClosed = vi.fn()
  Popup.new({ component: Remark, showHeader: true, showClose: true, onClosed, ...given }).show()
  const [tapped] = await appears(`.popup ${tap}`)
  tapped!.click()
  // A timer runs after pending promise callbacks, so `beforeClose` has settled. Without the wait,
  // the rows that expect 0 could pass too early.
  await new Promise((done) => setTimeout(done))
  expect(onClosed).toHaveBeenCalledTimes(closes)
})

test.each(['.mask', '.close', 'the back key'])('what is being sent holds its popup once: %s', async (way) => {
  let isHeld = true
  const Sending = defineComponent({
    setup: (_props, { expose }) => {
      // True on the first call and false from then on, as the call itself clears `isHeld`: the
      // first attempt to leave is stopped, the second succeeds.
      expose({ holds: () => isHeld && !(isHeld = false) })
      return () => h('p', { class: 'sending' })
    },
  })
  const popup = Popup.new({
    component: Sending,
    showHeader: true,
    showClose: true,
    closeOnClickOverlay: true,
  })
  popup.show()
  await appears('.sending')
  const leave = () => (way.startsWith('.') ? seen(`.popup ${way}`).at(-1)!.click() : leaveTop())
  leave()
  await new Promise((done) => setTimeout(done))
  expect(popups.at(-1)!.isEnded).toBe(false)
  leave()
  await isGone('.popup')
})

test('a question that opens under the loading mask lies above it', async () => {
  // Never settles, so the mask stays until `endLoading` at the end of the test.
  void underMask(() => new Promise(() => {}))
  await appears('.loading')
  $createDialog({ title: '确定退出？', zIndex: 500 }).show()
  const [dialog] = await appears('.dialog')
  expect(Number(seen('.loading')[0]!.style.zIndex)).toBeLessThan(Number(dialog!.style.zIndex))
  endLoading()
})

test('two questions lie over each other, each with its own answer', async () => {
  const first = vi.fn()
  // Both outcomes lead to `first`, so it would also notice an answer that was meant for the upper
  // question.
  const lower = $confirmNew({ title: '删除？' }).then(first, first)
  const upper = $confirmNew({ type: 'alert', message: '计价错误', confirmBtnText: '我知道了' })
  const [, alert] = await appears('.dialog', 2)
  expect(alert!.querySelectorAll('.btn')).toHaveLength(1)

  // A tap on the box's outer element, not on its button: without `maskClosable` both questions
  // stay.
  alert!.click()
  expect(dialogs).toHaveLength(2)
  alert!.querySelector<HTMLElement>('.btn')!.click()
  await expect(upper).resolves.toBeUndefined()
  expect(first).not.toHaveBeenCalled()

  const [cancel] = await appears('.dialog .btn-default')
  cancel!.click()
  await lower
  expect(first).toHaveBeenCalledExactlyOnceWith('cancel')
  await isGone('.dialog')
})

test('a dialog of a caller can be shown again; its icon and mask only close it', async () => {
  const calls: string[] = []
  const dialog = $createDialog({
    type: 'confirm',
    content: '取消配送？',
    showClose: true,
    maskClosable: true,
    onConfirm: () => calls.push('confirm'),
    onCancel: () => calls.push('cancel'),
    onClose: () => calls.push('close'),
  })
  for (const target of ['.btn-primary', '.btn-default', '.close', '.dialog']) {
    dialog.show()
    const [tapped] = await appears(target)
    tapped!.click()
    // The box must have left before the next round, or `appears` might still find the closing one.
    await isGone('.dialog')
  }
  expect(calls).toEqual(['confirm', 'cancel', 'close', 'close'])
})
