/*
 * A bare component joins `useRecognition` and `useClipboard` over a real store, while the clock,
 * the pasted text and the answers of `$api.call` are faked. A test sets `clipboard` and the
 * answer, then opens the form or resumes the app and lets the settling second pass. What happened
 * is read from the open dialogs, the toast, the record in the store and the texts sent for
 * recognition. The variables below are shared: `open` assigns the store, the app and the
 * recognition anew.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { platform } from '@/platform'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { dialogs, endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { addLayer } from '@/utils/layers'
import { endPopups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { CHECK } from './receiver'
import { useClipboard } from './useClipboard'
import { useRecognition } from './useRecognition'

const whole = { name: '张三', phone: '13800138000_12', address: '文华苑7幢' }
const call = vi.spyOn($api, 'call')
/**
 * Only recognition requests count. `take` may also ask for places through the same spy, so the
 * plain number of calls would say too much.
 */
const texts = () =>
  call.mock.calls.flatMap(([path, fields]) => (path === '/order/nlpAddress/' ? [fields] : []))
let clipboard = ''
let form: ReturnType<typeof useOrderFormStore>
let app: ReturnType<typeof createApp>
let recognition: ReturnType<typeof useRecognition>

/**
 * The composables register lifecycle hooks and watchers, so they need the setup of a mounted
 * component. The 1000 ms match `SETTLED`, and the async variant also lets the promises behind the
 * timer run, so the first check is through when this returns.
 */
async function open() {
  const setup = () => {
    form = useOrderFormStore()
    recognition = useRecognition(
      () => '330100',
      () => {},
    )
    useClipboard(recognition)
    return () => null
  }
  app = createApp({ setup }).use(createPinia())
  app.mount(document.createElement('div'))
  await vi.advanceTimersByTimeAsync(1000)
}

const comeBack = () => {
  eventBus.$emit('appResume')
  return vi.advanceTimersByTimeAsync(1000)
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  document.body.innerHTML = '<div id="app"></div>'
  // The variable is read at each paste, so a test can copy something else between two visits.
  vi.spyOn(platform.system, 'paste').mockImplementation(async () => clipboard)
  call.mockReset()
  call.mockResolvedValue({ data: whole })
  clipboard = '张三 13800138000转12\n文华苑 7幢'
})

// Unmounting comes while the clock is still faked: it ends the scope, which clears the pending
// clipboard timer.
afterEach(() => {
  app.unmount()
  endPopups()
  endDialogs()
  vi.useRealTimers()
})

test('a copied receiver is offered once, and used on demand only', async () => {
  await open()
  // The space and the line break of the copied text are gone before it is sent.
  expect(texts()).toEqual([{ text: '张三13800138000转12文华苑7幢', city: '330100' }])
  expect([dialogs.length, form.getForm.phone]).toEqual([1, ''])
  dialogs[0]!.buttons[0]!.tap()
  // The same text is still in the clipboard. It equals the remembered one, so `check` stops before
  // `ask` and the number of requests stays 1.
  await comeBack()
  expect([dialogs.length, form.getForm.phone, texts().length]).toEqual([0, '', 1])

  clipboard = '李四'
  call.mockResolvedValue({ data: { ...whole, name: '李四' } })
  await comeBack()
  dialogs[0]!.buttons[1]!.tap()
  await vi.advanceTimersByTimeAsync(0)
  expect(form.getForm).toMatchObject({ real_name: '李四', phone: '13800138000', phone_ext: '12' })
})

test('the goods of an order that may exist do not go to the next customer unawares', async () => {
  clipboard = ''
  await open()
  Object.assign(form.getForm, { real_name: '李四', goods: [{ name: '蛋糕' }] })
  // The failure carries no message, so it remains open whether the order was stored.
  await form.create(() => Promise.reject({})).catch(() => {})
  await recognition.take({ name: '李四', phone: '13900139000' })
  expect(dialogs).toEqual([])
  async function takeOther(answer: string) {
    // Declining makes `take` reject. The catch turns that into a plain value, so both answers can
    // be awaited alike.
    const taken = recognition.take({ name: '张三', phone: '13800138000' }).catch((how) => how)
    await vi.advanceTimersByTimeAsync(0)
    expect(dialogs[0]!.title).toContain('李四')
    dialogs[0]!.buttons.find(({ text }) => text === answer)!.tap()
    await taken
  }
  await takeOther('继续填写')
  expect(form.getForm).toMatchObject({ real_name: '李四', goods: [{ name: '蛋糕' }] })
  await takeOther('重新填写')
  expect(form.getForm).toMatchObject({ real_name: '张三', phone: '13800138000', goods: [] })
})

test('a copied number fills an empty form, but not without a word', async () => {
  // Without name and address the receiver isn't worth a dialog: `check` goes straight to
  // `fillGaps`, and the filled phone triggers the toast.
  call.mockResolvedValue({ data: { phone: '13800138000' } })
  await open()
  expect([form.getForm.phone, toast.value?.text]).toEqual(['13800138000', CHECK])
})

test('it waits until nothing lies over the form', async () => {
  const leave = addLayer({ leave() {} })
  await open()
  expect(texts()).toHaveLength(0)
  leave()
  // No further second is needed: the check has been due since the timer fired, and the watcher
  // runs as soon as the layer is gone.
  await vi.advanceTimersByTimeAsync(0)
  expect(texts()).toHaveLength(1)
})

test('it waits while the order before is still being saved', async () => {
  clipboard = ''
  await open()
  clipboard = '张三'
  let answer = () => {}
  void form.save(() => new Promise<void>((resolve) => (answer = resolve)))
  await comeBack()
  expect(texts()).toHaveLength(0)
  answer()
  await vi.advanceTimersByTimeAsync(0)
  expect(texts()).toHaveLength(1)
})

test('an answer about an order that was given up, or overtaken by a newer text, is dropped', async () => {
  clipboard = ''
  await open()
  const late = () => new Promise<never>((done) => setTimeout(() => done({ data: whole } as never), 50))
  call.mockImplementation(late)
  // Both requests are under way together. The second raises `newest` to 2, so the answer to
  // request 1 is dropped with 'close', which `catch(String)` makes comparable.
  const [older, newer] = [recognition.ask('a'), recognition.ask('b')].map((asked) => asked.catch(String))
  await vi.advanceTimersByTimeAsync(50)
  expect([await older, await newer]).toEqual(['close', whole])

  const given = recognition.ask('c').catch(String)
  // Request 'c' is still the newest, but the store now holds another record. So its answer is
  // dropped, and `isRecognising` is nevertheless switched off.
  form.resetForm()
  await vi.advanceTimersByTimeAsync(50)
  expect([await given, recognition.isRecognising.value]).toEqual(['close', false])
})

test('the next customer is offered only with his own order', async () => {
  await open()
  dialogs[0]!.buttons[0]!.tap()
  clipboard = '李四'
  call.mockResolvedValue({ data: { ...whole, name: '李四' } })
  Object.assign(form.getForm, { real_name: '周小满', phone: '13900139000' })
  // With `kept` set and a different name in the record, the receiver is recognised but not
  // offered. The unchanged text must come up again after the reset, although each text is
  // otherwise handled once.
  form.kept = 'unsaved'
  await comeBack()
  expect(dialogs).toHaveLength(0)
  form.resetForm()
  await comeBack()
  expect(dialogs).toHaveLength(1)
})
