/*
 * Checks how `pageInput` hands values to `usePageInput`: through memory, found by a key in the
 * history entry, or else as texts from the address. The router uses the hash history because the
 * key has to stand in the browser's `history.state`, which a memory history wouldn't write.
 */
import { createApp } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createRouter, createWebHashHistory, type Router } from 'vue-router'
import { isOn, pageInput, usePageInput } from './pageInput'

let router: Router
/**
 * `runWithContext` makes the router's injections available without mounting a page. No matched
 * route is injected, so the input is read again after every navigation.
 */
const input = () => createApp({}).use(router).runWithContext(usePageInput).value

beforeEach(async () => {
  const routes = ['/detail', '/webview', '/my'].map((path) => ({ path, name: path.slice(1), component: {} }))
  router = createRouter({ history: createWebHashHistory(), routes })
  await router.push('/my')
})

test('a page gets its values as they were given; what is text also stands in the address', async () => {
  const order = { id: 'e12', goods: [] }
  await router.push(pageInput('detail', { id: 12, isNew: false, tag: undefined, order }))
  expect(router.currentRoute.value.fullPath).toBe('/detail?id=12&isNew=false')
  expect(input()).toEqual({ id: 12, isNew: false, order })
  // `toBe` shows that the page gets the very same record, not a copy.
  expect((input() as { order: object }).order).toBe(order)
})

test('hidden values stay out of the address', async () => {
  await router.push(pageInput('/webview', { url: 'https://a.example/?token=1' }, { hidden: true }))
  expect(router.currentRoute.value.fullPath).toBe('/webview')
  expect(input()).toEqual({ url: 'https://a.example/?token=1' })
})

test('after a reload the texts are left', async () => {
  await router.push(pageInput('detail', { id: 12, isNew: false, order: {} }))
  // Imitates a reload: the inputs are still in memory, but no input has this key, so only the
  // address is left.
  history.replaceState({ ...history.state, pageInput: 'of the run before' }, '')
  expect(input()).toEqual({ id: '12', isNew: 'false' })
})

test('a step back between pages of the same address brings the former record', async () => {
  const [first, second] = [{ note: 'first' }, { note: 'second' }]
  await router.push(pageInput('detail', { id: 12, order: first }))
  await router.push('/my')
  // Replacing "/my" puts both detail entries next to each other, so that one step back changes the
  // record but not the address.
  await router.replace(pageInput('detail', { id: 12, order: second }))
  const shown = createApp({})
    .use(router)
    .runWithContext(usePageInput<{ order: object }>)
  expect(shown.value.order).toBe(second)
  router.back()
  await vi.waitFor(() => expect(shown.value.order).toBe(first))
})

test('an input belongs to the page that it was made for', async () => {
  await router.push(pageInput('detail', { id: 12 }))
  await router.replace('/my?x=1')
  expect(input()).toEqual({ x: '1' })
  await router.push(pageInput('detail', { id: 12 }))
  // The page is the same this time, so only the query, 13 against 12, tells that the stored input
  // isn't meant for it.
  await router.replace('/detail?id=13')
  expect(input()).toEqual({ id: '13' })
})

test.each([
  [true, true],
  ['true', true],
  [1, true],
  ['1', true],
  [false, false],
  ['false', false],
  ['0', false],
  [undefined, false],
])('the flag %o is on: %s', (flag, answer) => {
  expect(isOn(flag)).toBe(answer)
})
