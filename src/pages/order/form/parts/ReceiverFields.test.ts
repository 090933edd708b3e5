/*
 * Mounts the receiver's fields in a real document, drives the inputs with hand-made events, and
 * checks the order's record, the shown text and the cursor. The form opens with 13800138000 and
 * the extension 12, so an expected "12" means that the extension was kept and an empty one that it
 * was dropped. The record can be read right after an event, while the input's text is read only
 * after Vue has had time to update the page.
 */
import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { $toast, toast } from '@/utils/toast'
import ReceiverFields from './ReceiverFields.vue'

/**
 * Setting `value` from code fires no event, so the input event is sent by hand. `text` is the
 * whole new content of the field, not the added key.
 */
const type = (input: HTMLInputElement, text: string) => {
  input.value = text
  input.dispatchEvent(new Event('input'))
}
/**
 * A paste event made by a script inserts nothing by itself: what arrives in the field or the
 * record is the component's own work. `getData` gives the same text for whatever format is asked.
 */
function paste(input: HTMLInputElement, text: string) {
  const clipboardData = { getData: () => text }
  input.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }))
}

/**
 * Each call has its own Pinia, so no record leaks from one case into the next. The record is
 * filled before mounting, as with a loaded order, and the box is put into the document because an
 * input outside it can't take the focus.
 */
function open() {
  const box = document.createElement('div')
  const app = createApp(ReceiverFields).use(createPinia())
  // The store is needed outside a component here; `runWithContext` makes it come from this app's
  // Pinia.
  const { getForm: form } = app.runWithContext(() => useOrderFormStore())
  Object.assign(form, { phone: '13800138000', phone_ext: '12' })
  document.body.replaceChildren(box)
  app.mount(box)
  const input = box.querySelector<HTMLInputElement>('[aria-label=手机号]')!
  input.focus()
  return { form, input }
}

/** The order's record after its phone number was changed. */
function afterChange(change: (input: HTMLInputElement) => void) {
  const { form, input } = open()
  change(input)
  return form
}

// Going back to nine digits and ending on 13800138001 counts as a correction and keeps 12. Going
// down to a single digit, or getting another whole number in one step, counts as a new number.
test.each<[string, (input: HTMLInputElement) => void, string]>([
  ['is put right', (input) => ['138001380', '13800138001'].forEach((text) => type(input, text)), '12'],
  ['is typed over', (input) => ['1', '13'].forEach((text) => type(input, text)), ''],
  ['is replaced by the keyboard', (input) => type(input, '13900139000'), ''],
  ['is emptied', (input) => type(input, ''), ''],
  ['is pasted over', (input) => paste(input, '139 0013 9000'), ''],
])('an extension belongs to its number, which %s', (_what, change, extension) => {
  expect(afterChange(change).phone_ext).toBe(extension)
})

test.each([
  ['pasted', paste],
  ['put there by the keyboard', type],
])('a number that is %s arrives whole, with its extension', (_how, put) => {
  // In the first text "转" separates the extension 34. The second is a landline number without an
  // extension, so the former 12 must go as well.
  const after = (text: string) => afterChange((input) => put(input, text))
  expect(after('139 0013 9000转34')).toMatchObject({ phone: '13900139000', phone_ext: '34' })
  expect(after('0571-8888 1234')).toMatchObject({ phone: '057188881234', phone_ext: '' })
})

test.each([
  ['pasted', paste, '文华苑3幢502室'],
  ['put there by the keyboard', type, '文华苑'],
  ['typed with a digit too many', type, '138001380001'],
])('what is %s, but is no number, changes nothing and says so', async (_how, put, text) => {
  // A message left by an earlier case would let this one pass without a new one.
  $toast.close()
  const { form, input } = open()
  put(input, text)
  await nextTick()
  await nextTick()
  // The record and the input are both checked: the refused text must not stay visible over an
  // unchanged number.
  expect(form).toMatchObject({ phone: '13800138000', phone_ext: '12' })
  expect([input.value, toast.value?.text]).toEqual(['13800138000', '请检查手机号格式'])
})

test('the cursor stays where a digit too many was typed', async () => {
  const { input } = open()
  input.value = '138005138000'
  // The 5 was typed after "13800", which puts the cursor at 6. Once that digit is taken out again,
  // the cursor belongs at 5 and not at the end of the text.
  input.setSelectionRange(6, 6)
  input.dispatchEvent(new Event('input'))
  await vi.waitFor(() => expect([input.value, input.selectionStart]).toEqual(['13800138000', 5]))
})

// "|" marks the cursor. The field keeps the dash or blank that the user sees, while the record
// gets digits alone: "0571-8888234" is stored as 05718888234.
test.each([
  ['0571-88881234', '0571-8888|234', '05718888234'],
  ['13800138000', '138 |00138000', '13800138000'],
])('where %o becomes %o the next key goes in', async (loaded, typed, phone) => {
  const { form, input } = open()
  form.phone = loaded
  await nextTick()
  const cursor = typed.indexOf('|')
  input.value = typed.replace('|', '')
  input.setSelectionRange(cursor, cursor)
  input.dispatchEvent(new Event('input'))
  // Several ticks pass, so that a late update which rewrites the text or moves the cursor would be
  // noticed.
  for (let turn = 0; turn < 3; turn++) await nextTick()
  expect([input.value, input.selectionStart]).toEqual([typed.replace('|', ''), cursor])
  expect(form).toMatchObject({ phone, phone_ext: '12' })
})

test('a number pasted over itself is no longer selected', async () => {
  const { input } = open()
  input.select()
  paste(input, '138 0013 8000')
  await nextTick()
  await nextTick()
  // 11 is the end of the number without its blanks; equal start and end mean that the next key
  // replaces nothing.
  expect([input.selectionStart, input.selectionEnd]).toEqual([11, 11])
})

test('a number typed with its extension stands without it once the field is left', async () => {
  const { form, input } = open()
  // The extension grows key by key behind "_", with an update after each step, as in real typing.
  for (const text of ['13900139000', '13900139000_', '13900139000_3', '13900139000_34']) {
    type(input, text)
    await nextTick()
  }
  input.dispatchEvent(new Event('blur'))
  await nextTick()
  expect(input.value).toBe('13900139000')
  expect(form).toMatchObject({ phone: '13900139000', phone_ext: '34' })
})

test.each([
  ['0086 13900139000', 0],
  ['13900139000_34', 3],
])('of %o, typed key by key and without the last %i, the number alone remains', async (keys, deleted) => {
  const { form, input } = open()
  type(input, '')
  // "⌫" stands for a deletion. Each key builds on what the component has left in the input, so a
  // rewrite halfway would show in the result. The three deletions take away 4, 3 and "_", and the
  // extension must end up empty.
  for (const key of [...keys, ...Array<string>(deleted).fill('⌫')]) {
    await nextTick()
    type(input, key === '⌫' ? input.value.slice(0, -1) : input.value + key)
  }
  expect(form).toMatchObject({ phone: '13900139000', phone_ext: '' })
})

test('a masked number is typed over digit by digit', () => {
  const { form, input } = open()
  form.phone = '138****8000'
  // The masked number is first shortened and lengthened at its end, then replaced by plain digits;
  // the stars must not come back.
  for (const text of ['138****800', '138****8001', '138', '1380']) type(input, text)
  expect(form.phone).toBe('1380')
})

test('a number that comes from the service stays as it is', async () => {
  const { form } = open()
  const given = { phone: '0571-88881234', phone_extend: '139****9000,12' }
  // Dash, comma and stars must survive the update after loading. A masked number that was tidied
  // up would no longer be recognised when the order is saved.
  for (const numbers of [given, { ...given, phone_extend: '13900139000,12' }]) {
    Object.assign(form, numbers)
    await nextTick()
    expect(form).toMatchObject(numbers)
  }
})

test.each([13900139000, null])('%s in place of a text can be shown and typed over', async (phone_extend) => {
  const { form, input } = open()
  Object.assign(form, { phone_extend })
  await nextTick()
  // `open` returns only the phone input. The search in the whole document is unambiguous, as
  // `open` has replaced the body's former content.
  const booker = input.ownerDocument.querySelector<HTMLInputElement>('[aria-label=预定人]')!
  expect(booker.value).toBe(String(phone_extend ?? ''))
  type(booker, '13800138000')
  expect(form.phone_extend).toBe('13800138000')
})
