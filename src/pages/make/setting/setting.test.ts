/*
 * Tests the settings page as users work with it, mounted together with the hosts of its sheets and
 * dialogs. Only the two store actions that read and save settings are replaced. `setting` stands
 * for what the service has stored: a test that changes it after the page has loaded plays a
 * colleague, or a change that arrived although its answer didn't. The helpers tap through the
 * sheet of modes and the sheet of rules above it, and the tests then compare the requests that
 * `save` has recorded with what should have been sent.
 */
import { createApp, h, type App } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showFailure } from '@/api'
import ShellHosts from '@/components/hosts/ShellHosts.vue'
import { useMakeStore } from '@/store/modules/make'
import type { MakerSetting, MakerSettingChange } from '@/types/make'
import { dialogs } from '@/utils/dialog'
import { endPopups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import Setting from './index.vue'
// Imported here, because on a busy machine loading them takes longer than the tests wait.
import '@/components/hosts/DialogHost.vue'
import '@/components/hosts/PopupHost.vue'

let app: App
let setting: MakerSetting
const save = vi.fn(async (_change: MakerSettingChange) => {})
/**
 * Contains refused calls too, since a mock records a call before its promise settles.
 */
const saved = () => save.mock.calls.map(([change]) => change)

beforeEach(async () => {
  save.mockReset()
  // Amounts of mode 1 are in fen, so 250 is shown as 2.5 yuan; those of mode 2 are percentages.
  // Numbers and numeric strings are mixed on purpose of the comparisons, which have to work with
  // both.
  setting = {
    dispatch_type: '1',
    performance_type: 2,
    performance_rule_type: 1,
    data: {
      1: {
        1: [{ amount: 250, type: 11, level_id: 0 }],
        2: [
          { amount: 100, type: 12, level_id: 7, level_name: '学徒' },
          { amount: '300', type: 12, level_id: 8, level_name: '师傅' },
        ],
      },
      2: { 1: [{ amount: 5, type: 21, level_id: undefined }] },
    },
    is_upload_media: 1,
    upload_done_photo: 1,
    show_today_order: 2,
  }
  document.body.innerHTML = '<div id="app"></div><div id="root"></div>'
  const pinia = createPinia()
  setActivePinia(pinia)
  // The actions are replaced before the page is mounted, because it loads at once. `setting` is
  // read at each call, so a test can assign a new object to it and the next load returns that. The
  // copy is shallow: `data` and its rules stay shared.
  Object.assign(useMakeStore(), { makeGetSetting: async () => ({ ...setting }), makeSaveSetting: save })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  app = createApp(() => [h(Setting), h(ShellHosts)])
  app.config.errorHandler = showFailure
  app.use(pinia).use(router).mount('#root')
  // `row` throws until the settings are rendered, which makes `waitFor` try again.
  await vi.waitFor(() => row('接单模式'))
})
// Popups and dialogs are kept in modules, outside the app, so unmounting alone would leave them to
// the next test.
afterEach(() => {
  endPopups()
  dialogs.length = 0
  app.unmount()
})

/**
 * Finds the first match that contains the text, so a part of a label is enough. It throws instead
 * of returning nothing, which names the missing element and lets `waitFor` retry.
 */
const within = (box: ParentNode, selector: string, text: string) => {
  const found = [...box.querySelectorAll<HTMLElement>(selector)].find((one) =>
    one.textContent!.includes(text),
  )
  if (!found) throw new Error(`No ${selector} with "${text}"`)
  return found
}
const row = (title: string) => within(document.querySelector('main')!, '.qvr-cell', title)
const flip = (title: string) => row(title).querySelector<HTMLElement>('[role=switch]')!.click()
const isOn = (title: string) =>
  row(title).querySelector('[role=switch]')!.getAttribute('aria-checked') === 'true'
/** The sheet on top, once it has this title. */
const sheet = (title: string) =>
  vi.waitFor(() => {
    // A sheet that is closing stays in the document during its transition and would otherwise
    // still count as the top one.
    const top = [...document.querySelectorAll<HTMLElement>('.popup:not(.popup-leave-active)')].at(-1)!
    expect(top.querySelector('.title')!.textContent).toBe(title)
    return top
  })
const confirm = (box: HTMLElement) => within(box, 'footer button', '确认').click()

/**
 * The button for a mode's rules is inside the radio of that mode, so the mode's name finds both.
 * The sheet that opens has the same name as its title.
 */
function openRules(modes: HTMLElement, mode: string) {
  within(within(modes, '[role=radio]', mode), 'button', '去设置').click()
  return sheet(mode)
}

/** Types amounts into the fields, and returns what they contained before. */
async function typeAmounts(rules: HTMLElement, amounts: string[]) {
  const fields = await vi.waitFor(() => {
    const inputs = [...rules.querySelectorAll('input')]
    expect(inputs).toHaveLength(amounts.length)
    return inputs
  })
  // Has to be read before the loop below overwrites the fields.
  const shown = fields.map(({ value }) => value)
  amounts.forEach((amount, at) => {
    // Setting `value` from code fires no event, so the page learns of the new amount only by the
    // `input` event.
    fields[at]!.value = amount
    fields[at]!.dispatchEvent(new Event('input'))
  })
  return shown
}

/** Opens the rules of a mode from its sheet, types amounts and confirms them. */
async function typeRules(modes: HTMLElement, mode: string, amounts: string[], tab = '统一计费') {
  const rules = await openRules(modes, mode)
  within(rules, '[role=tab]', tab).click()
  const shown = await typeAmounts(rules, amounts)
  confirm(rules)
  // The sheet of modes is on top again only once the rules were accepted, so a refused amount
  // makes this wait fail.
  await sheet('绩效模式')
  return shown
}

test('amounts are yuan or percents by the mode that they belong to, whichever is chosen', async () => {
  row('绩效模式').click()
  const modes = await sheet('绩效模式')
  // The sheet opened with mode 2, yet the rules of mode 1 have to be read and written in yuan: 100
  // and 300 fen show as 1 and 3. On saving, 101.234 yuan are 10123.4 fen, rounded up to 10124, and
  // the empty field becomes 0.
  expect(await typeRules(modes, '按固定金额计费', ['101.234', ''], '按等级')).toEqual(['1', '3'])
  within(modes, '[role=radio]', '按固定金额计费').click()
  expect(await typeRules(modes, '按百分比计费', ['12'])).toEqual(['5'])
  confirm(modes)
  await vi.waitFor(() => expect(toast.value?.text).toBe('绩效模式设置成功'))
  expect(saved()).toEqual([
    {
      key: 'performance',
      val: 1,
      performance_info: [
        { val: 10_124, type: 12, level: 7 },
        { val: 0, type: 12, level: 8 },
        { val: 12, type: 21, level: null },
      ],
      rule_type: 2,
    },
  ])
})

test('whoever looks at confirmed rules again finds them, and saves nothing else', async () => {
  row('绩效模式').click()
  const modes = await sheet('绩效模式')
  within(modes, '[role=radio]', '按固定金额计费').click()
  // In floating point 0.07 * 100 is slightly more than 7, and rounding that up would give 8 fen.
  // The 7 expected below proves that the conversion is exact.
  await typeRules(modes, '按固定金额计费', ['0.07', '4'], '按等级')
  // Amounts that were typed but not confirmed are forgotten.
  const left = await openRules(modes, '按固定金额计费')
  await typeAmounts(left, ['9', '9'])
  within(left, 'footer button', '取消').click()
  await sheet('绩效模式')
  // No tab is tapped this time: the sheet has to open on the tab that was confirmed, or there
  // would be one field instead of two.
  const rules = await openRules(modes, '按固定金额计费')
  expect([...rules.querySelectorAll('input')].map(({ value }) => value)).toEqual(['0.07', '4'])
  confirm(rules)
  await sheet('绩效模式')
  confirm(modes)
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
  const performance_info = [
    { val: 7, type: 12, level: 7 },
    { val: 400, type: 12, level: 8 },
  ]
  expect(saved()).toEqual([{ key: 'performance', val: 1, performance_info, rule_type: 2 }])
})

// Confirmed rules belong to mode 1 in both cases. Mode 2 has none, but it is the mode the sheet
// opened with, so its stored rule type 1 is sent. Mode 1 takes rule type 2 from the rules
// confirmed on its "按等级" tab.
test.each([
  ['in force pays as before', '按百分比计费', 2, 1],
  ['chosen anew pays by its own rules', '按固定金额计费', 1, 2],
])('once rules of fixed amounts were changed, the mode %s', async (_, chosen, val, rule_type) => {
  row('绩效模式').click()
  const modes = await sheet('绩效模式')
  await typeRules(modes, '按固定金额计费', ['1', '3'], '按等级')
  within(modes, '[role=radio]', chosen).click()
  confirm(modes)
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
  expect(saved()).toMatchObject([{ val, performance_info: [{ val: 100 }, { val: 300 }], rule_type }])
})

test.each([
  ['按百分比计费', '7.5', '只能输入整数'],
  ['按百分比计费', '101', '绩效不能大于100%'],
  ['按固定金额计费', '-1', '绩效不能小于0'],
])('rules %s are not confirmed with %s', async (mode, amount, fault) => {
  row('绩效模式').click()
  const rules = await openRules(await sheet('绩效模式'), mode)
  await typeAmounts(rules, [amount])
  // Cleared so that a message from an earlier test can't pass for this one. The check runs inside
  // the click, so the new message is there without waiting.
  toast.value = undefined
  confirm(rules)
  expect(toast.value).toMatchObject({ text: fault })
  // The same element is still on top with the typed amount in it, so the user can correct it.
  expect(await sheet(mode)).toBe(rules)
  expect(rules.querySelector('input')!.value).toBe(amount)
})

test('a save that fails leaves what was confirmed, to be sent again', async () => {
  row('绩效模式').click()
  const modes = await sheet('绩效模式')
  await typeRules(modes, '按百分比计费', ['7'])
  save.mockRejectedValueOnce({ message: '没有权限' })
  confirm(modes)
  // Waits for the end of the loading state as well, so that the second tap comes after the first
  // attempt is over.
  await vi.waitFor(() => expect([toast.value?.text, isLoading.value]).toEqual(['没有权限', false]))
  expect(await sheet('绩效模式')).toBe(modes)
  confirm(modes)
  await vi.waitFor(() => expect(toast.value?.text).toBe('绩效模式设置成功'))
  const [first, again] = saved()
  expect(first).toMatchObject({ val: 2, performance_info: [{ val: 7 }], rule_type: 1 })
  // The confirmed rules outlive the failure, and the request is built again from them and from
  // freshly read settings, which are unchanged here.
  expect(again).toEqual(first)
})

test('pay that a colleague has changed while the sheet was open stays changed', async () => {
  row('绩效模式').click()
  const modes = await sheet('绩效模式')
  const rules = await openRules(modes, '按固定金额计费')
  within(rules, '[role=tab]', '按等级').click()
  // `typeAmounts` would type into both fields. Here the second must stay untouched, because only
  // untouched amounts are taken from what is stored by then.
  const [apprentice] = await vi.waitFor(() => {
    const inputs = [...rules.querySelectorAll('input')]
    expect(inputs).toHaveLength(2)
    return inputs
  })
  apprentice!.value = '2'
  apprentice!.dispatchEvent(new Event('input'))
  confirm(rules)
  await sheet('绩效模式')
  // Builds new rules instead of changing the old ones, which are shared with the settings that the
  // page has already loaded.
  const byLevel = setting.data![1]![2]!.map((rule) => ({ ...rule, amount: 900 }))
  const data = { ...setting.data, 1: { ...setting.data![1], 2: byLevel } }
  setting = { ...setting, performance_type: 1, performance_rule_type: 2, data }
  confirm(modes)
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
  // The typed 2 yuan win over the colleague's 900 fen, and the other level keeps the 900. Mode and
  // rule type are the colleague's as well, since the user chose neither.
  expect(saved()).toMatchObject([{ val: 1, performance_info: [{ val: 200 }, { val: 900 }], rule_type: 2 }])
})

// Tapping the mode counts as a choice even though it was in force already; without confirmed
// rules, rule type 0 is sent. In the second case nobody taps the mode, but confirming rule type 2
// where 1 was stored counts as a choice too.
test.each([
  ['chosen', '按百分比计费', undefined, 2, 0],
  ['given another rule type', '按百分比计费', '按等级', 2, 2],
])(
  'a mode that was %s here is saved, whatever a colleague has chosen',
  async (_, mode, tab, val, rule_type) => {
    // Gives mode 2 a rule by level, so that its "按等级" tab has the one field that `typeAmounts`
    // expects.
    setting.data![2]![2] = [{ amount: 4, type: 22, level_id: 7 }]
    row('绩效模式').click()
    const modes = await sheet('绩效模式')
    if (tab) await typeRules(modes, mode, ['6'], tab)
    else within(modes, '[role=radio]', mode).click()
    setting = { ...setting, performance_type: 1, performance_rule_type: 1 }
    confirm(modes)
    await vi.waitFor(() => expect(save).toHaveBeenCalled())
    expect(saved()).toMatchObject([{ val, rule_type }])
  },
)

test('a switch whose answer got lost shows what is stored, once the line is back', async () => {
  const lost = async () => {
    throw { message: '网络开小差' }
  }
  const make = useMakeStore()
  const load = make.makeGetSetting
  // Works on the mounted page because it calls the action through the store each time. Reading
  // fails like saving, so the page can't find out yet what was stored.
  make.makeGetSetting = lost
  save.mockImplementationOnce(lost)
  flip('仅展示今日配送订单')
  await vi.waitFor(() => expect([toast.value?.text, isLoading.value]).toEqual(['网络开小差', false]))
  expect(isOn('仅展示今日配送订单')).toBe(false)
  // The change had reached the service after all; only the `online` event below makes the page
  // read it.
  setting.show_today_order = 1
  make.makeGetSetting = load
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(isOn('仅展示今日配送订单')).toBe(true))
})

test('rules that were typed and left are not saved', async () => {
  row('绩效模式').click()
  const modes = await sheet('绩效模式')
  const rules = await openRules(modes, '按百分比计费')
  await typeAmounts(rules, ['50'])
  within(rules, 'footer button', '取消').click()
  await sheet('绩效模式')
  confirm(modes)
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
  // Confirming without a change still sends a request: the stored mode, no rules, and 0 because no
  // rules go with it.
  expect(saved()).toEqual([{ key: 'performance', val: 2, performance_info: [], rule_type: 0 }])
})

test('a switch that is refused goes back, and one that is saved follows the service', async () => {
  save.mockRejectedValueOnce({ message: '没有权限' })
  flip('仅展示今日配送订单')
  await vi.waitFor(() => expect(toast.value?.text).toBe('没有权限'))
  await vi.waitFor(() => expect(isOn('仅展示今日配送订单')).toBe(false))
  await vi.waitFor(() => expect(isLoading.value).toBe(false))

  // Stores the change like the service would, so the switch stays on when the settings are read
  // again.
  save.mockImplementation(async () => void (setting.show_today_order = 1))
  flip('仅展示今日配送订单')
  await vi.waitFor(() => expect(toast.value?.text).toBe('设置成功'))
  expect(isOn('仅展示今日配送订单')).toBe(true)
  expect(saved().at(-1)).toEqual({ key: 'showTodayOrder', val: 1 })
})

test('what was saved although its answer was lost is on show', async () => {
  // Stores the change and then fails. The failure resets the switch, so it can only be on because
  // the settings were read again.
  save.mockImplementation(async () => {
    setting.show_today_order = 1
    throw {}
  })
  flip('仅展示今日配送订单')
  await vi.waitFor(() => expect([save.mock.calls.length, isLoading.value]).toEqual([1, false]))
  expect(isOn('仅展示今日配送订单')).toBe(true)
})

test('without the photo report no photos are sent back', async () => {
  save.mockImplementation(async ({ key, val }) => {
    setting[key === 'uploadDonePhoto' ? 'upload_done_photo' : 'is_upload_media'] = val
  })
  flip('拍照上报')
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  // Nothing may be sent before the user has agreed in the dialog.
  expect(save).not.toHaveBeenCalled()
  dialogs[0]!.buttons[1]!.tap()
  await vi.waitFor(() =>
    expect([isOn('送前返图'), isOn('拍照上报'), isLoading.value]).toEqual([false, false, false]),
  )
  // One tap sends two changes, and the one for sending photos back comes first.
  expect(saved()).toEqual([
    { key: 'returnUploadMedia', val: 2 },
    { key: 'uploadDonePhoto', val: 2 },
  ])

  // With the photo report off, turning this on is refused on the spot: the message is there at
  // once and the number of requests stays at two.
  flip('送前返图')
  expect(toast.value?.text).toBe('使用送前返图需要开启【拍照上报】功能')
  expect(isOn('送前返图')).toBe(false)
  expect(save).toHaveBeenCalledTimes(2)
})
