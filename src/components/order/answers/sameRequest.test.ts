/*
 * Tests whether an answer to a cancel or refund request may still go out after a fresh look at the
 * order. Only `$api.call` is replaced, so the real `changeOrder` and `submitChange` run around
 * `isSameRequest`, and the result shows in the toast, the dialogs and `isChanging`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import { changeOrder, isChanging, submitChange } from '../changeOrder'
import { isSameRequest, type SeenRequest } from './sameRequest'

const call = vi.spyOn($api, 'call')
const seen: SeenRequest = { cancel_status: 0, after_service_type: 2, source_cancel_id: 'r7' }

let made = 0
let id = ''
// `isChanging` remembers orders by id outside the tests, so each test takes a new id.
beforeEach(() => {
  id = `e${++made}`
  dialogs.length = 0
  toast.value = undefined
  call.mockReset()
})

test.each([
  ['the same', {}, true],
  ['the same as texts', { cancel_status: '0', after_service_type: '2' }, true],
  ['without an id', { source_cancel_id: '' }, true],
  ['without its kind and stage', { cancel_status: undefined, after_service_type: null }, true],
  ['at its next stage', { cancel_status: 20 }, false],
  ['of another kind', { after_service_type: 1 }, false],
  ['a new one', { source_cancel_id: 'r8' }, false],
])('a request that is now %s', async (_name, now, isSame) => {
  call.mockResolvedValue({ data: { id, ...seen, ...now } })
  expect(await isSameRequest(id, seen)).toBe(isSame)
  expect([isChanging(id), !!toast.value]).toEqual([!isSame, !isSame])
})

test.each([
  ['a refusal', { errno: 0, message: '订单不存在' }],
  ['a lost line', { message: '网络开小差' }],
])('after %s nothing is sent, nobody is warned, and it can be tried again', async (_name, failure) => {
  for (const change of [changeOrder, submitChange]) {
    // A copy is thrown because `isSameRequest` writes `isUnsent` onto the failure that it catches;
    // the object in the table would carry that mark into the second round.
    call.mockRejectedValueOnce({ ...failure })
    const send = vi.fn()
    const sending = change(id, async () => (await isSameRequest(id, seen)) && send())
    await expect(sending).rejects.toMatchObject(failure)
    expect([send.mock.calls, [...dialogs], isChanging(id)]).toEqual([[], [], false])
  }
})
