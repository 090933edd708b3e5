/*
 * Sends touch events to the mounted swiper and compares the events it emits, with their order and
 * distances.
 */
import { createApp, h } from 'vue'
import { expect, test } from 'vitest'
import MySwiper from './MySwiper.vue'

const names = ['SlideDown', 'SlideUp', 'SlideLeft', 'SlideRight', 'SlideEnd']

/** The events that a finger causes when it moves by `x` and `y` pixels. */
function swipe(x: number, y: number) {
  const told: string[] = []
  const root = document.createElement('div')
  const listen = (name: string) => [`on${name}`, (distance: number) => told.push(`${name} ${distance}`)]
  createApp({ render: () => h(MySwiper, Object.fromEntries(names.map(listen))) }).mount(root)
  // A plain event is enough here, given the `changedTouches` with the finger's position.
  const touch = (type: string, pageX: number, pageY: number) =>
    root.firstElementChild!.dispatchEvent(
      Object.assign(new Event(type), { changedTouches: [{ pageX, pageY }] }),
    )
  touch('touchstart', 100, 100)
  touch('touchmove', 100 + x, 100 + y)
  touch('touchend', 100 + x, 100 + y)
  return told
}

// The distance is start minus end, vertically: from 100 to 300 gives -200. Sideways swipes report
// it too, so 80 to the left with 20 down gives -20, and no `SlideEnd`.
test.each([
  ['down', 30, 200, ['SlideDown -200', 'SlideEnd -200']],
  ['up', 0, -60, ['SlideUp 60', 'SlideEnd 60']],
  ['left', -80, 20, ['SlideDown -20', 'SlideLeft -20']],
  ['right', 80, -20, ['SlideUp 20', 'SlideRight 20']],
  ['nowhere', 0, 0, ['SlideUp 0', 'SlideEnd 0']],
])('a finger that moves %s', (_name, x, y, told) => expect(swipe(x, y)).toEqual(told))
