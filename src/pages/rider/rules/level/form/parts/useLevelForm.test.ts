/*
 * Runs `useLevelForm` outside a component, with the router, the way back and the page's input
 * mocked, and `$api.call` spied on. Each test waits for the record to load, then edits `form` and
 * calls `save`, or checks that a missing record leaves no data. Calls, toasts and `back` show the
 * outcome.
 */
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { toast } from '@/utils/toast'
import { useLevelForm } from './useLevelForm'

/**
 * `vi.mock` calls are moved above the imports, so a variable that their factories use must be
 * hoisted too.
 */
const back = vi.hoisted(() => vi.fn())
vi.mock('vue-router')
vi.mock('@/composables/useBack', () => ({ useBack: () => back, holdBackWhile: () => {} }))
vi.mock('@/composables/pageInput', () => ({
  usePageInput: () => ({ value: { level_id: '3', level_name: '金牌' } }),
}))

test('a level is saved as whole numbers, once something has changed and nothing is missing', async () => {
  const stored = { level: 'v3', number: 100, percent: 90, total: 5 }
  const call = vi.spyOn($api, 'call').mockResolvedValue({ data: stored })
  const { title, rule, form, save } = useLevelForm()
  expect(title).toBe('金牌等级设置')
  await vi.waitUntil(() => rule.data)

  // The text '90' is parsed to 90 and equals the stored number, so it is no change. The empty text
  // parses to NaN and is reported as missing.
  for (const [percent, said] of [
    ['90', '设置没有发现新的修改'],
    ['', '请填写准时到达率'],
  ]) {
    form.value.percent = percent!
    await save()
    expect(toast.value?.text).toBe(said)
  }
  // The one call is the load: both saves ended before anything was sent.
  expect(call).toHaveBeenCalledOnce()

  form.value.percent = '95.5'
  await save()
  // `parseInt` cuts '95.5' to 95; it doesn't round up.
  expect(call.mock.lastCall).toEqual(['/rider/levelSubmit/', { ...stored, percent: 95 }])
  expect(back).toHaveBeenCalledOnce()
})

test('a correction back to the old value is sent if the save before it got no answer', async () => {
  const stored = { level: 'v3', number: 100, percent: 90, total: 5 }
  const call = vi.spyOn($api, 'call').mockResolvedValue({ data: stored })
  const { rule, form, save } = useLevelForm()
  await vi.waitUntil(() => rule.data)
  form.value.total = '8'
  // A save first fetches the record again, which takes the first answer; the submit gets the
  // rejection.
  call.mockResolvedValueOnce({ data: stored }).mockRejectedValueOnce({ message: '网络开小差' })
  await save()
  form.value.total = '5'
  await save()
  // Total 5 equals the loaded record, so only the note about the lost save makes it count as
  // changed.
  expect(call.mock.lastCall).toEqual(['/rider/levelSubmit/', stored])
  expect(toast.value?.text).toBe('保存成功')
})

test("without a record there is no form, which would save a level that is nobody's", async () => {
  vi.spyOn($api, 'call').mockResolvedValue({ data: [] })
  const { rule } = useLevelForm()
  await vi.waitUntil(() => rule.isFailed)
  expect([rule.data, toast.value?.text]).toEqual([undefined, '等级不存在'])
})
