import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, test } from 'vitest'
import { useOrderFormStore } from '@/store/modules/orderForm'
import ReceiverFields from './ReceiverFields.vue'

const type = (input: HTMLInputElement, text: string) => {
  input.value = text
  input.dispatchEvent(new Event('input'))
}
function paste(input: HTMLInputElement, text: string) {
  const clipboardData = { getData: () => text }
  input.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }))
}

/** What the order holds after a change of its number. */
function afterChange(change: (input: HTMLInputElement) => void) {
  const box = document.createElement('div')
  const app = createApp(ReceiverFields).use(createPinia())
  const { getForm } = app.runWithContext(() => useOrderFormStore())
  Object.assign(getForm, { phone: '13800138000', phone_ext: '12' })
  app.mount(box)
  change(box.querySelector<HTMLInputElement>('[aria-label=手机号]')!)
  app.unmount()
  return getForm
}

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
  [' 139 0013 9000 ', '13900139000'],
  ['+86 139-0013-9000', '13900139000'],
  ['13900139000转12', '13900139000'],
])('"%s" is pasted as a number to call', (text, phone) => {
  expect(afterChange((input) => paste(input, text)).phone).toBe(phone)
})
