/*
 * Shows a document while the DOMPurify module fails to load or never arrives. The component is
 * busy and empty at first, then falls back to the bare text.
 */
import { createApp, h } from 'vue'
import { routerKey, type Router } from 'vue-router'
import { afterEach, expect, test, vi } from 'vitest'

const text = '<p>第一条 同意<br>后使用</p>\n<style>p { color: red }</style><ul><li>第二条</li></ul>'

/** Shows a document with `RichText`; `cleaner` stands in for loading the DOMPurify library. */
async function show(cleaner: () => Promise<object>) {
  // The component must be imported afresh after the mock is set, or it would keep the cleaner of
  // the case before.
  vi.resetModules()
  vi.doMock('dompurify', cleaner)
  const { default: RichText } = await import('./RichText.vue')
  const root = document.createElement('div')
  vi.useFakeTimers()
  createApp(() => h(RichText, { text, document: true }))
    .provide(routerKey, {} as Router)
    .mount(root)
  return { root, isBusy: () => !!root.querySelector('[aria-busy=true]') }
}
afterEach(() => void vi.useRealTimers())

test.each([
  ['lost', () => Promise.reject(new Error('offline'))],
  ['under way for ever', () => new Promise<object>(() => {})],
])('with the cleaner %s the bare text shows, line by line', async (_how, cleaner) => {
  const { root, isBusy } = await show(cleaner)
  expect([isBusy(), root.textContent]).toEqual([true, ''])
  // The promise that never settles ends in the fallback only through a time limit, which these 3
  // seconds cover.
  await vi.advanceTimersByTimeAsync(3000)
  await vi.waitFor(() => expect(isBusy()).toBe(false))
  expect(root.textContent).toBe('第一条 同意\n后使用\n第二条')
})
