/*
 * Runs the notice settings in a mounted component, with the sheet and the service mocked, and
 * looks at what reaches the service and what stays in the store. `setMinutes` plays one complete
 * choice of minutes with a new app and store; `saved` collects the accepted fields until the next
 * test clears it.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { GridChoice } from '@/components/kit/grids'
import { useSettingStore } from '@/store/modules/setting'
import { toast } from '@/utils/toast'
import { reminderRows, voiceRows } from './rows'
import { useNotifySetting } from './useNotifySetting'

/** What the user picks in the sheet with the minutes. */
let choose: (offered: GridChoice) => GridChoice
vi.mock('@/composables/pickers', () => ({
  openGridSelector: async ({ option }: { option: GridChoice }) => choose(option),
}))

/** The field that the service refuses to save. */
let refused = ''
const saved: Record<string, unknown> = {}
vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  // Loading the settings fails, so no answer can replace the values that `setMinutes` puts into
  // the store.
  if (path === '/setting/index/') throw {}
  const { type, field, val } = fields as Record<string, string>
  if (field === refused) throw { message: '没有权限' }
  saved[field!] = [type, val]
  return { data: 1 }
})

const time = 'subscribe_send_notify_time'
let settings: ReturnType<typeof useSettingStore>

async function setMinutes(field: string, chosen: GridChoice = {}) {
  choose = (offered) => ({ ...offered, ...chosen })
  let setting!: ReturnType<typeof useNotifySetting>
  // The composable is called within a component's setup, where Vue and Pinia can find the app. The
  // render function draws nothing.
  const page = { setup: () => ((setting = useNotifySetting()), () => null) }
  const app = createApp(page).use(createPinia())
  app.mount(document.createElement('div'))
  settings = useSettingStore()
  settings.setSetting({ [time]: 30, [`${time}_type`]: '1', delivery_timeout_confirm_time: 10 })
  await setting.chooseMinutes(field)
  return saved
}

beforeEach(() => {
  refused = ''
  toast.value = undefined
  for (const field of Object.keys(saved)) delete saved[field]
})

// An empty string is refused as well, since `Number('')` is 0.
test.each([0, '0', ''])('a reminder of %j minutes is refused, and nothing is sent', async (value) => {
  expect(await setMinutes(time, { value, typeVal: 2 })).toEqual({})
  expect(toast.value?.text).toBe('时间不能为0')
})

test('minutes are saved after the time that they count from', async () => {
  expect(await setMinutes(time)).toEqual({
    [`${time}_type`]: ['notify_setting', '1'],
    [time]: ['notify_setting', 30],
  })
  // Only reserved orders refuse an empty value. `toMatchObject` is needed because `saved` still
  // has the two fields of the first call.
  expect(await setMinutes('delivery_timeout_confirm_time', { value: '' })).toMatchObject({
    delivery_timeout_confirm_time: ['notify_setting', ''],
  })
})

test('a refusal keeps what was not saved', async () => {
  // The type goes out first, so its refusal must also keep the minutes from being sent.
  refused = `${time}_type`
  expect(await setMinutes(time, { value: 5, typeVal: 2 })).toEqual({})
  expect(toast.value?.text).toBe('没有权限')
  // Now the type is accepted and the minutes are refused. The title follows the new type 2 and
  // changes from 发单 to 期望送达, while the store keeps the old 30 minutes.
  refused = time
  expect(Object.keys(await setMinutes(time, { value: 5, typeVal: 2 }))).toEqual([`${time}_type`])
  const [row] = reminderRows(settings.setting)
  expect([row!.title, settings.setting[time]]).toEqual(['预约单期望送达前通知', 30])
})

// With 0 the rows stay as they are. With '1' or no value the row 'created' is dropped, and
// 'confirm' takes over its title.
test.each([
  [0, ['created 新订单', 'confirm 确认订单']],
  ['1', ['confirm 新订单', 'remind 用户催单']],
  [undefined, ['confirm 新订单', 'remind 用户催单']],
])('with automatic confirmation %j the events begin with %j', (auto_confirm, first) => {
  const rows = voiceRows({ auto_confirm }).map(({ field, title }) => `${field} ${title}`)
  expect(rows.slice(0, 2)).toEqual(first)
})
