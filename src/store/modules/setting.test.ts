/*
 * Runs the stores that save settings against a mocked `$api.call`, where each test decides when
 * and how the service answers. The first tests cover the settings store: what a save changes, and
 * which of several overlapping replies counts. The last one puts three stores through the same
 * lost save, each reached through its entry in `savers`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { service } from '@/utils/service'
import { useImStore } from './im'
import { useSettingStore } from './setting'
import { useStockStore } from './stock'

const call = vi.spyOn($api, 'call')

beforeEach(() => {
  // A new Pinia gives each test empty stores, and the reset drops answers and call counts left by
  // the test before.
  setActivePinia(createPinia())
  call.mockReset()
})

test('a saved key holds at once, a refused one never', async () => {
  const settings = useSettingStore()
  settings.setSetting({ show_sn: 0, simple_show: 0 })
  call.mockResolvedValueOnce({ errno: 1, data: 7 }).mockRejectedValueOnce({ errno: 0, message: '没有权限' })
  await settings.settingSubmit({ type: 'setting', field: 'show_sn', val: 1 })
  const refused = settings.settingSubmit({ type: 'setting', field: 'simple_show', val: 1 })
  await expect(refused).rejects.toMatchObject({ message: '没有权限' })
  expect(settings.setting).toMatchObject({ show_sn: 1, simple_show: 0 })
  // The reply's data, 7, is kept as the time stamp with which `checkSettingUpdate` later compares
  // the service's own.
  expect(service.getSettingUpdateTime()).toEqual({ time: 7 })
})

test('a late answer takes back nothing, and the phone keeps its own switch', async () => {
  const settings = useSettingStore()
  settings.setSetting({ show_sn: 0, show_order_filter: 1 })
  // Collects one answering function per request, in the order of asking, so that the test can
  // answer them in another order.
  const answers: ((show_sn: number) => void)[] = []
  call.mockImplementation(
    () => new Promise((resolve) => answers.push((show_sn) => resolve({ errno: 1, data: { show_sn } }))),
  )
  const loads = [settings.getSetting(true), settings.getSetting(true)]
  // The second request has turn 2 and is answered first, so `taken` becomes 2. The first has turn
  // 1, which isn't above 2, and its `show_sn: 0` is dropped.
  answers[1]!(1)
  await loads[1]
  answers[0]!(0)
  await loads[0]
  // Neither reply has `show_order_filter`; `setSetting` fills it in from the record it stored on
  // the phone before.
  expect(settings.setting).toEqual({ show_sn: 1, show_order_filter: 1 })
})

test('an answer from before a save does not take that back', async () => {
  const settings = useSettingStore()
  settings.setSetting({ show_sn: 0, simple_show: 0 })
  let answer = (_record: object) => {}
  call.mockReturnValueOnce(new Promise((resolve) => (answer = (data) => resolve({ errno: 1, data }))))
  const load = settings.getSetting(true)
  call.mockResolvedValueOnce({ errno: 1, data: 7 })
  await settings.settingSubmit({ type: 'setting', field: 'show_sn', val: 1 })
  // The save raised `saved` after the load had begun, so the load drops its reply and asks once
  // more. This is that third call, and the old 0 must not have reached the record by then.
  call.mockImplementationOnce(async () => {
    expect(settings.setting.show_sn, 'until the next answer').toBe(1)
    return { errno: 1, data: { show_sn: 1, simple_show: 1 } }
  })
  answer({ show_sn: 0, simple_show: 1 })
  await load
  expect(settings.setting).toMatchObject({ show_sn: 1, simple_show: 1 })
})

/** Which stores save settings, and what they show after that. */
const savers: Record<string, () => { save: () => Promise<unknown>; shown: () => unknown }> = {
  setting() {
    const settings = useSettingStore()
    const change = { type: 'setting', field: 'auto_delivery', val: 1 }
    return { save: () => settings.settingSubmit(change), shown: () => settings.setting.auto_delivery }
  },
  im() {
    const im = useImStore()
    return { save: () => im.saveSetting('auto_reply', 1), shown: () => im.setting.auto_reply }
  },
  stock() {
    const stock = useStockStore()
    const change = { field: 'goods_sync_mode', val: '1' }
    return { save: () => stock.settingSubmit(change), shown: () => stock.initSetting.goods_sync_mode }
  },
}

test.each(Object.keys(savers))(
  'a save whose answer got lost shows what the service has made of it, once the line is back: %s',
  async (store) => {
    const { save, shown } = savers[store]!()
    // Stays in force for every call, so the load that follows the failed save fails too.
    call.mockRejectedValue({ message: '网络开小差' })
    await expect(save()).rejects.toEqual({ message: '网络开小差' })
    // Call 1 is the save, call 2 the first attempt to find out what became of it.
    await vi.waitFor(() => expect(call).toHaveBeenCalledTimes(2))
    expect(shown()).toBeFalsy()
    // One reply serves all three stores, as each reads its value from another place in it: the top
    // level, `setting` or `data`.
    const data = { auto_delivery: 1, setting: { auto_reply: 1 }, data: { goods_sync_mode: 1 } }
    call.mockResolvedValue({ errno: 1, data })
    // Sets off the next attempt, which now gets an answer.
    window.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(shown()).toBe(1))
  },
)
