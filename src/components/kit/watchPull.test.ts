/*
 * Checks that views which follow a finger cope with being left in the middle of a touch. `mount`
 * shows a view that can be taken away through `isShown`, either into the page cache or into a
 * transition that never ends. The tests begin a pull, hide the view and let the same finger go on,
 * since touch events still reach an element whose view has gone.
 */
import { createApp, h, KeepAlive, nextTick, ref, Transition, type Component } from 'vue'
import { expect, test, vi } from 'vitest'
import IndexList from './IndexList.vue'
import PullRefresh from './PullRefresh.vue'
import ScrollView from './ScrollView.vue'
import SwipePages from './SwipePages.vue'

/**
 * A plain event with the fields of touch and pointer events added. It has to be cancelable,
 * because `watchPull` lets go of a finger whose first move can't be prevented.
 */
const touch = (type: string, clientY: number) =>
  Object.assign(new Event(type, { cancelable: true, bubbles: true }), {
    touches: [{ clientX: 0, clientY }],
    buttons: 1,
    clientY,
  })
const reload = vi.fn(async () => {})

/**
 * `onLeave` takes a `done` that it never calls, so without `isKept` the hidden view stays in the
 * document for the rest of the test.
 */
function mount(component: Component, props: object, isKept = false) {
  const isShown = ref(true)
  const shown = () => (isShown.value ? h(component, props) : undefined)
  // A page that leaves stays in the document until its transition ends.
  const leaving = { css: false, onLeave: (_page: Element, _done: () => void) => {} }
  const root = document.createElement('div')
  createApp(() => (isKept ? h(KeepAlive, shown) : h(Transition, leaving, shown))).mount(root)
  const box = root.firstElementChild!
  const send = (...events: Event[]) => {
    for (const event of events) box.dispatchEvent(event)
  }
  return { isShown, root, box, send }
}

test.each<[string, Component, object]>([
  ['a list', ScrollView, { onPullingDown: reload, onPullingUp: reload }],
  ['a box to refresh', PullRefresh, { next: reload }],
  ['tabs', SwipePages, { tabs: [{ key: 1, title: '待确认' }] }],
  ['names at the edge', IndexList, { groups: [{ name: 'A', items: [] }] }],
])('a finger may go on when its view leaves: %s', async (_name, component, props) => {
  const { isShown, root, box, send } = mount(component, props)
  send(touch('touchstart', 10), touch('touchmove', 90))
  isShown.value = false
  await nextTick()
  // Makes sure that the old element is really still there; otherwise the events below would prove
  // nothing.
  expect(root.contains(box)).toBe(true)
  // The views listen on different elements, so every one of them gets the events. The finger ends
  // 140 pixels below its start, yet nothing may reload.
  for (const element of [box, ...box.querySelectorAll('*')]) {
    for (const type of ['touchmove', 'pointermove', 'scroll', 'touchend'])
      element.dispatchEvent(touch(type, 150))
  }
  expect(reload).not.toHaveBeenCalled()
})

test('a list that was left while it was pulled stands in its place when its page returns', async () => {
  const { isShown, box, send } = mount(ScrollView, { onPullingDown: reload }, true)
  const content = box.querySelector<HTMLElement>('.content')!
  send(touch('touchstart', 10), touch('touchmove', 30))
  // The pull by 20 pixels has to show first, or the empty transform at the end would mean nothing.
  expect(content.style.transform).not.toBe('')
  isShown.value = false
  await nextTick()
  // These events arrive while the page is cached and must not leave the content shifted.
  send(touch('touchmove', 40), touch('touchend', 40))
  isShown.value = true
  await nextTick()
  expect(content.style.transform).toBe('')
})
