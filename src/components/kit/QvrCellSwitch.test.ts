/*
 * Taps the switch of a mounted settings row and checks who saves the change. The setting store's
 * two actions are replaced by mocks, so each test decides whether a save succeeds. Questions to
 * the user are read from the shared `dialogs` list and answered by tapping their buttons.
 */
import { createApp, h, nextTick } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSettingStore } from '@/store/modules/setting'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import QvrCellSwitch from './QvrCellSwitch.vue'

const submit = vi.fn()
const reload = vi.fn(async () => ({}))

/** Draws a settings row and taps its switch. */
async function tapped(props: Record<string, unknown>) {
  const events: unknown[][] = []
  const root = document.createElement('div')
  const log =
    (name: string) =>
    (...args: unknown[]) =>
      events.push([name, ...args])
  const listeners = { onChange: log('change'), onSettingSubmit: log('settingSubmit') }
  createApp(() => h(QvrCellSwitch, { title: '设置', ...props, ...listeners })).mount(root)
  const button = root.querySelector('button')!
  button.click()
  await nextTick()
  return { events, isOn: () => button.getAttribute('aria-checked') === 'true' }
}
/**
 * Button 0 declines and button 1 confirms. This reads the first open dialog, so it must follow the
 * tap that asks.
 */
const answer = (index: number) => dialogs[0]!.buttons[index]!.tap()

beforeEach(() => {
  setActivePinia(createPinia())
  submit.mockReset().mockResolvedValue({})
  reload.mockClear()
  // The list is shared by all tests and is emptied in place; a dialog left over would otherwise be
  // the one that `answer` taps.
  dialogs.length = 0
  Object.assign(useSettingStore(), { settingSubmit: submit, getSetting: reload })
})

// The saved value is the opposite of the current one and a number, even if the value came as text:
// '1' becomes 0. The field also decides the `type` that is sent.
test.each([
  { field: 'voice', value: 0, saved: { type: 'setting', field: 'voice', val: 1 } },
  { field: 'open_tips', value: '1', saved: { type: 'manage', field: 'open_tips', val: 0 } },
])('saves $field at once and reloads the settings', async ({ saved, ...props }) => {
  const { events } = await tapped(props)
  await vi.waitFor(() => expect(events).toEqual([['settingSubmit', saved]]))
  expect(submit).toHaveBeenCalledExactlyOnceWith(saved)
  expect(reload).toHaveBeenCalledExactlyOnceWith(true)
})

test('a refused change goes back and says why', async () => {
  submit.mockRejectedValue({ errno: 0, message: '没有权限' })
  const { events, isOn } = await tapped({ field: 'voice', value: 0 })
  await vi.waitFor(() => expect(isOn()).toBe(false))
  expect(toast.value?.text).toBe('没有权限')
  // The `settingSubmit` event stands for a finished save, so a refused one emits nothing.
  expect(events).toEqual([])
})

test('two fields are saved by the page', async () => {
  const print = await tapped({ field: 'is_print', value: 0 })
  const photo = await tapped({ field: 'uploadDonePhoto', value: 1 })
  // For `is_print` the event carries only the new value, while `uploadDonePhoto` puts the field's
  // name before it.
  expect([print.events, photo.events]).toEqual([[['change', 1]], [['change', 'uploadDonePhoto', 0]]])
  expect(submit).not.toHaveBeenCalled()
})

test('asks before paid messages are switched on, and before what `confirmTips` names is switched off', async () => {
  const sms = await tapped({ field: 'auto_send_remind_sms', value: 0 })
  answer(0)
  await vi.waitFor(() => expect(sms.isOn()).toBe(false))

  const reply = await tapped({ field: 'reply', value: 1, confirmTips: '关闭后需手动回复催单' })
  // The declined question about text messages has left the list by now, so index 0 is the new one.
  expect(dialogs[0]!.title).toBe('关闭后需手动回复催单, 确认么?')
  // While the question is open the switch still shows the old state, and nothing has been sent.
  expect(reply.isOn()).toBe(true)
  expect(submit).not.toHaveBeenCalled()
  answer(1)
  await nextTick()
  expect(submit).toHaveBeenCalledExactlyOnceWith({ type: 'setting', field: 'reply', val: 0 })
})
