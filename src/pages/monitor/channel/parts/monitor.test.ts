/*
 * Tests the monitor page in two halves. The first mounts a single watched order and reads the step
 * offered in its footer, which depends on the order's fields, the watched flag and the account.
 * The second runs `useMonitor` without a component and decides by hand when each count arrives, to
 * show that numbers of a former kind are dropped. Each test starts with a new store and a reset
 * spy.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, effectScope, h } from 'vue'
import { routerKey, type Router } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { readOrder } from '@/components/order/list/orderPages'
import { useAccountStore } from '@/store/modules/account'
import type { Order } from '@/types/order'
import { useMonitor } from './useMonitor'
import WatchedOrder from './WatchedOrder.vue'

const call = vi.spyOn($api, 'call')
/**
 * A timer runs after the promise callbacks that are already queued, so replies have reached the
 * refs by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  setActivePinia(createPinia())
  call.mockReset()
})

/**
 * Gives the text of the footer, or undefined if the order has no footer because no step is
 * offered.
 */
function stepFor(flag: string, fields: object) {
  const root = document.createElement('div')
  const order = readOrder({ id: '7', sn: '1', delivery: {}, cancel: {}, ...fields } as unknown as Order)
  createApp(() => h(WatchedOrder, { order, flag }))
    .provide(routerKey, { push() {} } as unknown as Router)
    .mount(root)
  return root.querySelector('footer.card-bar')?.textContent.trim()
}

const byHand = { logistic_tag: 'oneself' }
const pending = { status: 'delivery', meal_status: 'PENDING', monitor_status: 'PENDING' }

test.each<[flag: string, order: object, step?: string]>([
  ['callback', { status: 'confirm' }, '配送下单'],
  ['callback', { ...pending }, undefined],
  ['callback', { status: 'delivering', delivery: byHand }, '完成配送'],
  ['callback', { status: 'delivering', delivery: { logistic_tag: 'dada' } }, undefined],
  ['meal', pending, '上报出餐'],
  ['media', { ...pending, meal_status: 'DONE' }, '立即返图'],
  ['media', { status: 'confirm', meal_status: 1, monitor_status: 'DONE' }, undefined],
])('what helps an order watched for %s: %o', (flag, order, step) => {
  // Without account details no dispatch is offered, as the next test shows with its new store.
  useAccountStore().accountDetailData = { type: 1 }
  expect(stepFor(flag, order)).toBe(step)
})

test('who may not dispatch is not offered to', () => {
  expect(stepFor('callback', { status: 'confirm' })).toBeUndefined()
})

test('no number of one kind stands under another, however late it comes', async () => {
  const answers: Record<string, (number: number) => Promise<unknown>> = {}
  call.mockImplementation((path, fields) => {
    // The kinds may fail: `askKinds` turns this into an empty list, and the statuses still load.
    if (path === '/monitor/tabs/') return Promise.reject({})
    const { flag } = fields as { flag: string }
    return new Promise((resolve) => {
      // Kept by flag, so a later request for the same kind replaces the earlier answer function.
      answers[flag] = (number) => {
        resolve({ data: { count: [{ status: 0, name: '未达标', number }] } })
        return settle()
      }
    })
  })
  const scope = effectScope()
  const { statuses, selectKind, refreshCounts } = scope.run(useMonitor)!
  const shown = () => statuses.value.map(({ number }) => number)
  await answers.callback!(3)
  expect(shown()).toEqual([3])
  // The first list of shops comes right after the numbers on the tabs, and doesn't load them again.
  const asked = call.mock.calls.length
  // The first call only clears `isFresh`, hence the unchanged number of requests.
  refreshCounts()
  expect(call).toHaveBeenCalledTimes(asked)

  refreshCounts()
  selectKind({ flag: 'meal', title: '出餐上报' })
  refreshCounts()
  // Choosing "meal" has raised `newest` past this request, so its 4 is ignored and the status
  // stays without a number until 5 comes.
  await answers.callback!(4)
  expect(shown()).toEqual([undefined])
  await answers.meal!(5)
  expect(shown()).toEqual([5])
  scope.stop()
})
