import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, test } from 'vitest'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { toast } from '@/utils/toast'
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
  ['pasted', paste],
  ['put there by the keyboard', type],
])('a number that is %s arrives whole, with its extension', (_how, put) => {
  const after = (text: string) => afterChange((input) => put(input, text))
  expect(after('139 0013 9000转34')).toMatchObject({ phone: '13900139000', phone_ext: '34' })
  expect(after('0571-8888 1234')).toMatchObject({ phone: '057188881234', phone_ext: '' })
})

test('what is pasted, but is no number, changes nothing and says so', () => {
  const form = afterChange((input) => paste(input, '文华苑3幢502室'))
  expect(form).toMatchObject({ phone: '13800138000', phone_ext: '12' })
  expect(toast.value?.text).toBe('请检查手机号格式')
})
