/*
 * Tests `storedRecord` against a shop record that changes while its form is open. `open` loads the
 * form, `colleague` changes what the next `read` gives, and `save` runs the real save with a fake
 * request. That request answers with the fields it was given, so the value a save resolves to
 * shows what was sent. The tests edit `form` and the record in turn, then compare that value or
 * count the calls of `read` and `sent`.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { isUnanswered } from '@/api'
import { dialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { isLoading } from '@/utils/toast'
import { storedRecord } from './storedRecord'

interface Shop {
  name: string
  phone: string
  city: string
  street: string
  days: number[]
  rate?: number
}

/** A form over a record that a colleague can change. */
async function open(
  first: Partial<Shop> = { name: '文三路店', phone: '1', city: '杭州', street: '文三路', days: [1] },
) {
  let now = first
  const read = vi.fn(async () => now)
  const form = reactive<Shop>({ name: '', phone: '', city: '', street: '', days: [] })
  // `city` and `street` form one group: a user who changes either of them keeps both, so an
  // address can't be mixed from two edits.
  const stored = storedRecord(() => form, read, [['city', 'street']])
  await stored.load()
  const sent = vi.fn(async (shop: Shop) => shop)
  const save = (where?: string) =>
    stored.save(
      () => {
        // This check runs on the form as it is at that moment, so it sees the user's fields first
        // and the colleague's on the second run.
        if (!form.phone) throw { message: '请输入手机号码' }
        return { ...form }
      },
      sent,
      where,
    )
  // `colleague` puts a new object in `now`, and `read` looks at `now` when it is called, so the
  // change shows at the next read only.
  return { form, read, sent, save, colleague: (change: Partial<Shop>) => (now = { ...now, ...change }) }
}

test('a save changes only what its user has changed', async () => {
  const { form, save, colleague } = await open()
  form.name = '文一路店'
  form.street = '文一路'
  form.days.push(2)
  colleague({ name: '武林店', phone: '2', city: '宁波', street: '中山路', days: [3], rate: 5 })
  // Name and days are the user's, phone and rate the colleague's. The city stays 杭州 although only
  // the street was edited, and `rate`, which the form lacks, is sent back as read.
  const saved = { name: '文一路店', phone: '2', city: '杭州', street: '文一路', days: [1, 2], rate: 5 }
  expect(await save()).toEqual(saved)
  // What was saved is no longer the user's change.
  colleague({ ...saved, days: [] })
  expect(await save()).toEqual({ ...saved, days: [] })
})

test('5 and "5" are the same: text fields and pickers hand numbers back as texts', async () => {
  const { form, save, colleague } = await open()
  // The loaded value is `[1]`. If `['1']` counted as an edit, it would win over the colleague's
  // `[2]`.
  form.days = ['1'] as never
  colleague({ days: [2] })
  expect(await save()).toMatchObject({ days: [2] })
})

test('what the service no longer sends is as in the empty form', async () => {
  const { form, save } = await open({ phone: '1' })
  form.days.push(2)
  // Days were never sent, so they are compared with the empty form's `[]`. Adding 2 and then
  // emptying the list leaves no change.
  form.days = []
  expect(await save()).toEqual({ name: '', phone: '1', city: '', street: '', days: [] })
})

test('a change whose answer was lost stays the user’s, even if he takes it back', async () => {
  const { form, sent, save, colleague } = await open()
  form.name = '文一路店'
  sent.mockRejectedValueOnce({ message: '网络开小差' })
  await expect(save()).rejects.toBeTruthy()
  // This plays the case in which the lost request did work. The name is then back to what was
  // first loaded, so a comparison with that value alone would send 文一路店.
  colleague({ name: '文一路店' })
  form.name = '文三路店'
  expect(await save()).toMatchObject({ name: '文三路店' })
})

test('nothing is sent if the record can’t be read, or if something is wrong', async () => {
  const { form, read, sent, save, colleague } = await open()
  read.mockRejectedValueOnce({ message: '网络开小差' })
  expect(isUnanswered(await save().catch((failure) => failure))).toBe(false)
  form.phone = ''
  expect(isUnanswered(await save().catch((failure) => failure))).toBe(false)
  // One read is from `load`, one from the save that failed. The save with an empty phone is
  // refused before it reads.
  expect(read).toHaveBeenCalledTimes(2)
  form.phone = '1'
  form.name = '文一路店'
  // The form has a phone, so the first check passes. The colleague's empty phone then replaces it,
  // and the second check refuses.
  colleague({ phone: '' })
  await expect(save()).rejects.toMatchObject({ message: '请输入手机号码' })
  expect(sent).not.toHaveBeenCalled()
  // The refused change was never sent, so it is gone once the user takes it back.
  Object.assign(form, { name: '文三路店', phone: '1' })
  colleague({ name: '武林店' })
  expect(await save()).toMatchObject({ name: '武林店', phone: '1' })
})

test('a save covers its form, but no other page; a new record that may exist by now is told', async () => {
  const { form, sent, save } = await open()
  form.name = '文一路店'
  const saving = save()
  expect(isLoading.value).toBe(true)
  await saving
  expect(isLoading.value).toBe(false)

  changePage({ key: 'orders', isBrowser: false })
  const later = save('门店列表')
  expect(isLoading.value).toBe(false)
  await later
  sent.mockRejectedValueOnce({ message: '网络开小差' })
  // Not awaited, because `sendOrWarn` waits for the warning before it rejects, and nobody answers
  // that dialog here.
  void save('门店列表').catch(() => {})
  await vi.waitFor(() => expect(dialogs.at(-1)?.message).toContain('门店列表'))
})
