/*
 * Checks when an order may be changed again after a change, a refusal or a lost answer. The module
 * keeps its state between tests, so each test uses order ids of its own. `ordersAsked` takes a
 * snapshot when it is called, and the function it returns stands for the list arriving on the
 * screen.
 */
import { expect, test, vi } from 'vitest'
import { dialogs, endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { changeOrder, goOnWith, orderNames, ordersAsked, submitChange } from './changeOrder'

test('the warning about a lost answer names an order as staff do', async () => {
  orderNames.set('6', '手工订单#145')
  await expect(changeOrder('6', () => Promise.reject({ message: '网络开小差' }))).rejects.toBe('close')
  expect(dialogs[0]!.message).toContain('请先核对手工订单#145，')
  endDialogs()
})

test('a changed order takes no further change until a list that was asked for afterwards is on show', async () => {
  const send = vi.fn(async () => {})
  const isTold = vi.fn()
  eventBus.$on('resetOrder', isTold)
  // Taken before any change, so this snapshot is empty and frees nothing when it is called below.
  const before = ordersAsked(false)
  // The second call finds the order held by the first and resolves with false without sending.
  expect(await Promise.all([changeOrder('1', send), changeOrder('1', send)])).toEqual([true, false])
  expect(isTold.mock.calls).toEqual([[{ id: '1' }]])
  before()
  expect(await changeOrder('1', send)).toBe(false)
  expect(isTold, 'the list is asked for again').toHaveBeenCalledTimes(2)
  expect(await changeOrder('e1', send)).toBe(true)

  // Each snapshot covers one back end: showing the list of the "e" orders frees `e1` and leaves
  // `1` blocked.
  const [main, eleme] = [ordersAsked(false), ordersAsked(true)]
  eleme()
  expect(await changeOrder('1', send)).toBe(false)
  expect(await changeOrder('e1', send)).toBe(true)
  main()
  expect(await changeOrder('1', send)).toBe(true)
  // This list was requested before the latest change, so it can't show that.
  main()
  // The last change gave `1` a new symbol, which no longer matches the one in the snapshot.
  expect(await changeOrder('1', send)).toBe(false)
  expect(send).toHaveBeenCalledTimes(4)
})

test.each([
  ['without a line', { message: '网络开小差' }],
  ['a gateway lost it', { message: '服务暂时不可用', response: { status: 504 } }],
  ['cancelled', {}],
])('what had no answer may have been done: only a list can tell (%s)', async (_how, failure) => {
  const lost = () => Promise.reject(failure)
  await expect(changeOrder('3', lost)).rejects.toBe('close')
  expect(await changeOrder('3', async () => true)).toBe(false)
  ordersAsked(false)()
  expect(await changeOrder('3', async () => true)).toBe(true)
  // The three cases share this id, and the successful change above has blocked it again.
  goOnWith('3')
})

test('what was refused can be tried again at once, and the next step of a tap needs no list', async () => {
  // An `errno`, a `code` or a status of 403 counts as an answer, unlike the 504 above. The error
  // passes through unchanged and the order isn't marked, so the same id works in each round.
  for (const refusal of [{ errno: 5011 }, { code: 400 }, { response: { status: 403 } }]) {
    await expect(changeOrder('2', () => Promise.reject(refusal))).rejects.toEqual(refusal)
  }
  expect(await changeOrder('2', async () => false)).toBe(false)
  expect(await changeOrder('2', async () => true)).toBe(true)
  goOnWith('2')
  expect(await changeOrder('2', async () => true)).toBe(true)
})

test('what was filled in is not dropped without a word, and several orders are changed only together', async () => {
  let answer!: (reply: string) => void
  // The reply is held back, which keeps both orders locked until `answer` is called.
  const first = submitChange(['4', 'e5'], () => new Promise<string>((resolve) => (answer = resolve)))
  const send = vi.fn(async () => 'sent')
  const wait = { message: '订单正在更新，请稍后再试' }
  await expect(submitChange('e5', send)).rejects.toEqual(wait)
  answer('paid')
  expect(await first).toBe('paid')
  ordersAsked(false)()
  // The list has freed `4` but not `e5`, and one blocked order is enough to stop the pair.
  await expect(submitChange(['4', 'e5'], send)).rejects.toEqual(wait)
  expect(await submitChange('4', send)).toBe('sent')
  expect(send).toHaveBeenCalledOnce()
})
