/*
 * Mounts the tabs of flagged riders and holds back the replies, to check what is asked and whose
 * names are shown. `answers` keeps a resolver for each call in the order of the calls, so a test
 * can let them arrive in another order.
 */
import { createApp, h, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { routerKey, type Router } from 'vue-router'
import { $api } from '@/api'
import FlaggedRiders from './FlaggedRiders.vue'

test('each tap asks anew; riders never stand under another tab', async () => {
  const answers: ((names: string[]) => void)[] = []
  const call = vi.spyOn($api, 'call').mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push((names) => resolve({ data: names.map((name, id) => ({ id, name })) } as never))
      }),
  )
  const root = document.createElement('div')
  const flags = [
    { name: '空闲', val: 1, flag: 'free' },
    { name: '配送中', val: 2, flag: 'busy' },
  ]
  createApp(() => h(FlaggedRiders, { flags }))
    .provide(routerKey, {} as Router)
    .mount(root)
  const tabs = root.querySelectorAll<HTMLElement>('[role=tab]')
  const settled = () => new Promise((resolve) => setTimeout(resolve))
  const names = () => [...root.querySelectorAll('.title p')].map(({ textContent }) => textContent)

  expect(tabs[0]!.textContent).toBe('空闲(1)')
  answers[0]!(['小王'])
  await settled()
  // The same tab again: a second question goes out, while the names on show stay.
  tabs[0]!.click()
  await nextTick()
  expect(names()).toEqual(['小王'])
  tabs[1]!.click()
  await nextTick()
  expect(names()).toEqual([])
  answers[2]!(['小李'])
  // The older question is answered after the newer one, and 小王 must not appear under the second
  // tab.
  answers[1]!(['小王'])
  await settled()
  expect(names()).toEqual(['小李'])
  const asked = call.mock.calls.map(([, fields]) => (fields as { flag: string }).flag)
  expect(asked).toEqual(['free', 'free', 'busy'])
})
