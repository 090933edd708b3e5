/*
 * Checks how one order is loaded and kept up to date while the test holds back the service's
 * answers. Each mocked call adds an entry to `replies`, in the order of the requests, and the test
 * answers or refuses it when it likes. Timers are faked, so nothing that waits for one moves on
 * until `settle` advances the clock by 30 ms. Each test has its own effect scope, stopped
 * afterwards.
 */
import { effectScope, nextTick, type EffectScope } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { isChanging, orderChanged } from '@/components/order/changeOrder'
import { eventBus } from '@/utils/eventBus'
import { $toast, toast } from '@/utils/toast'
import { useOrderDetail } from './useOrderDetail'

const call = vi.spyOn($api, 'call')
const replies: { answer: (sn: string) => void; refuse: (failure: object) => void }[] = []
const record = (sn: string) => ({ id: 'e7', sn, group_list: { e8: { id: 'e8' } } })
let scope: EffectScope

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  $toast.close()
  replies.length = 0
  call.mockReset().mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        replies.push({ answer: (sn) => resolve({ data: record(sn) }), refuse: reject })
      }),
  )
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

const open = () => scope.run(() => useOrderDetail({ orderId: 'e7' }))!
const settle = () => vi.advanceTimersByTimeAsync(30)

test('news bring the order up to date, though each overtakes the answer to the last', async () => {
  const detail = open()
  replies[0]!.answer('1')
  await settle()
  for (let news = 0; news < 3; news++) {
    eventBus.$emit('refreshOrder', 'edit')
    await settle()
  }
  // The later request is answered first. The answer "2" to the earlier one lands last and must not
  // replace "3".
  replies[2]!.answer('3')
  replies[1]!.answer('2')
  await settle()
  expect(detail.order!.sn).toBe('3')
})

test('it hears of its own order and of those in it', async () => {
  open()
  // Neither "7" nor "e9" is this order, and "created" doesn't concern it, so the opening request
  // stays the only one. Later e7, its member e8 and an event without an order each cause a reload:
  // 1 + 3 = 4.
  for (const id of ['7', 'e9']) eventBus.$emit('resetOrder', { id })
  eventBus.$emit('refreshOrder', 'created')
  await settle()
  expect(replies).toHaveLength(1)
  replies[0]!.answer('1')
  await settle()
  for (const order of [{ id: 'e7' }, { id: 'e8' }, undefined]) {
    eventBus.$emit('resetOrder', order)
    await settle()
  }
  expect(replies).toHaveLength(4)
})

test('a change of the order waits until the page shows it', async () => {
  open()
  orderChanged('e7')
  // This request went out before the change, so its answer can't show it and the order still
  // counts as changing. Only the second answer ends that.
  replies[0]!.answer('before the change')
  await settle()
  expect(isChanging('e7')).toBe(true)
  replies[1]!.answer('after')
  await settle()
  await nextTick()
  expect(isChanging('e7')).toBe(false)
})

test('a refused order says why, and comes when it is asked for again', async () => {
  const detail = open()
  replies[0]!.refuse({ errno: 0, message: '订单不存在' })
  await settle()
  expect([detail.order, detail.problem]).toEqual([undefined, '订单不存在'])
  const isReady = detail.ready()
  await settle()
  replies[1]!.answer('1')
  expect(await isReady).toBe(true)
  expect([detail.order!.sn, detail.problem]).toEqual(['1', ''])
})

test('without a line the order stays; that is said once, and to whoever asks', async () => {
  const detail = open()
  replies[0]!.answer('1')
  await settle()
  const ask = async (load: () => void) => {
    // Closing the toast first makes sure that the text returned stems from this attempt. The
    // second news fails silently, while `retry` is told again.
    $toast.close()
    load()
    await settle()
    replies.at(-1)!.refuse({ message: '网络开小差' })
    await settle()
    return toast.value?.text
  }
  const news = () => eventBus.$emit('refreshOrder', 'edit')
  expect([await ask(news), await ask(news), await ask(() => void detail.retry())]).toEqual([
    '网络开小差',
    undefined,
    '网络开小差',
  ])
  expect(detail.order!.sn).toBe('1')
})
