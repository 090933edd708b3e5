/*
 * Tests how the settings for riders are shown, chosen and saved, from the text of a value to
 * `useRiderSettings` on a fake `$api`. `enter` runs the composable in a small app of its own; a
 * second `enter` stands for coming back to the page. Where timing matters, a test keeps the
 * `resolve` of a reply in `answer` and calls it when the moment has come.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { RiderSettingRow } from '@/types/rider'
import { popups } from '@/utils/popup'
import SettingCell from './SettingCell.vue'
import { valueText } from './settingRows'
import { useRiderSettings } from './useRiderSettings'

// No router is installed in these tests, and none is needed, since no row here has the type
// 'page'.
vi.mock('vue-router')

/**
 * Options come in two forms, `value` with `title` and `id` with `name`, and both must be
 * understood.
 */
const row: RiderSettingRow = {
  type: 'select',
  field: 'work_mode',
  title: '上下岗',
  options: [{ value: 0, title: '不区分' }, { id: 1, name: '需上岗' }, { value: '' }],
  res_suffix: '分钟',
}

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  setActivePinia(createPinia())
})

/** Opens the page. */
function enter() {
  let page!: ReturnType<typeof useRiderSettings>
  // The component's setup keeps the result in `page` and returns a render function that draws
  // nothing.
  createApp({ setup: () => ((page = useRiderSettings()), () => null) }).mount(document.createElement('div'))
  return page
}

// Values are compared as text, so '0' finds the option with the number 0. No option has 15, so it
// reads with its unit.
test.each([
  ['0', '不区分'],
  [1, '需上岗'],
  [15, '15分钟'],
  [undefined, ''],
])('the value %o reads "%s"', (value, text) => expect(valueText(row, value)).toBe(text))

test.each([
  ['the marked value without a tap', { work_mode: 0 }, undefined, [0]],
  ['what was tapped, by its id', { work_mode: 0 }, { id: 1 }, [1]],
  ['nothing where no value is known', {}, undefined, []],
])('confirmed is %s', async (_kind, data, tapped, saved) => {
  // The spy is shared by the cases; without the reset, `sent` would also count saves of the case
  // before.
  const call = vi.spyOn($api, 'call').mockReset().mockResolvedValue({ data })
  const { groups, open } = enter()
  // `open` reads the stored value at once, so the settings must have loaded first.
  await vi.waitUntil(() => groups.data)
  const asked = open(row).catch(() => {})
  const { options, events } = popups.at(-1)!.options
  if (tapped) events!.select!(tapped as never)
  options!.buttons![1]!.cb!()
  await asked
  const sent = call.mock.calls.filter(([url]) => url === '/rider/settingSubmit/').map(([, fields]) => fields)
  expect(sent).toEqual(saved.map((val) => ({ field: 'work_mode', val })))
})

test('a refused switch goes back to what was last saved', async () => {
  const save = vi.fn(async () => {}).mockRejectedValueOnce({ message: '没有权限' })
  const root = document.createElement('div')
  createApp(() => h(SettingCell, { row: { ...row, type: 'switch' }, value: 1, save })).mount(root)
  const button = root.querySelector<HTMLElement>('[role=switch]')!
  const state = () => button.getAttribute('aria-checked')
  button.click()
  await nextTick()
  // The switch shows the new state before the service has answered, and turns back when the
  // refusal comes.
  expect(state()).toBe('false')
  await vi.waitFor(() => expect(state()).toBe('true'))
  expect(save).toHaveBeenCalledWith(expect.anything(), 0)
})

test('a switch that was still being saved when its page was left stands as it was set', async () => {
  const stored = { is_holiday: 0 }
  let answer = () => {}
  vi.spyOn($api, 'call').mockImplementation(async (url) => {
    if (url === '/rider/setting/') return { data: { ...stored } }
    if (url !== '/rider/settingSubmit/') return { data: [] }
    await new Promise<void>((resolve) => (answer = resolve))
    // Changes only after `answer`, so the second page first reads the old 0.
    stored.is_holiday = 1
    return {}
  })
  const { save } = enter()
  const holiday: RiderSettingRow = { ...row, type: 'switch', field: 'is_holiday' }
  const root = document.createElement('div')
  createApp(() => h(SettingCell, { row: holiday, value: 0, save })).mount(root)
  root.querySelector<HTMLElement>('[role=switch]')!.click()
  // The first page's change is still on its way. This page has a `setting` of its own and learns
  // of the change by loading again.
  const { setting, groups } = enter()
  await vi.waitUntil(() => groups.data)
  expect(setting.value).toEqual({ is_holiday: 0 })
  await new Promise((resolve) => setTimeout(resolve))
  answer()
  await vi.waitFor(() => expect(setting.value).toEqual({ is_holiday: 1 }))
})

test('the settings load again with the line, but take back nothing that was saved meanwhile', async () => {
  let answer = (_setting: object) => {}
  vi.spyOn($api, 'call').mockImplementation(async (url) =>
    url === '/rider/setting/' ? { data: await new Promise((resolve) => (answer = resolve)) } : { data: [] },
  )
  const { save, setting } = enter()
  answer({ is_holiday: 0 })
  await vi.waitFor(() => expect(setting.value).toEqual({ is_holiday: 0 }))
  // Starts another load, and the save on the next line overtakes it.
  window.dispatchEvent(new Event('online'))
  await save({ ...row, field: 'is_holiday' }, 1)
  // This reply is from before the save. `renew` sees that `setting` was replaced meanwhile, drops
  // the whole reply, `work_mode` too, and asks again.
  answer({ is_holiday: 0, work_mode: 1 })
  await new Promise((resolve) => setTimeout(resolve))
  expect(setting.value).toEqual({ is_holiday: 1 })
  // `answer` now belongs to the repeated request, whose reply is taken.
  answer({ is_holiday: 1, work_mode: 1 })
  await vi.waitFor(() => expect(setting.value).toEqual({ is_holiday: 1, work_mode: 1 }))
})
