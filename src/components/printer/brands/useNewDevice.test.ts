/*
 * Plays a user who adds a printer: picks a brand, answers the dialog, then reads a code, types the
 * numbers or leaves the scanner. Popups, dialogs, toast and router do their real work, while the
 * service's answer and the camera permission are set by the tests. Before each test the shared
 * state is reset and the brand list is opened on '/printer', so the popups still open and the
 * address tell how the attempt ended.
 */
import { createApp } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { Config } from '@/config'
import { platform } from '@/platform'
import type { PrinterBrand } from '@/types/printer'
import { dialogs } from '@/utils/dialog'
import { endPopups, popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { useNewDevice } from './useNewDevice'

const call = vi.spyOn($api, 'call')
const routes = ['printer', 'labelDetail'].map((name) => ({ path: `/${name}`, name, component: {} }))
const router = createRouter({ history: createMemoryHistory(), routes })

const open = () => popups.filter(({ isEnded }) => !isEnded)
/** Sends an event from the content of the topmost popup. */
const report = (event: string, ...values: unknown[]) =>
  open().at(-1)!.options.events![event]!(...(values as never[]))
const tap = (text: string) => dialogs[0]!.buttons.find((button) => button.text === text)!.tap()

const scanned: PrinterBrand = { value: 'xpyun', name: '芯烨云', is_scan: 1 }
const form = '/labelDetail?platform=xpyun&platform_name=芯烨云'
const numbers = { machine_code: '700', machine_sign: 'k7' }

beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  endPopups()
  dialogs.length = 0
  toast.value = undefined
  Config.device.isIOS = false
  setActivePinia(createPinia())
  call.mockReset().mockResolvedValue({ data: numbers })
  await router.push('/printer')
  const app = createApp({}).use(router)
  // `useRouter` injects from an app, so the composable runs in the context of one that is never
  // mounted.
  app.runWithContext(() => useNewDevice({ page: 'labelDetail' })).openBrands({})
})
afterAll(() => vi.dynamicImportSettled())

test.each([
  ['its code is read', () => report('marked', 'sn=700', 'qr'), `${form}&machine_code=700&machine_sign=k7`],
  ['its numbers are typed', () => report('manual'), form],
  ['the scanner is left', () => report('close'), '/printer'],
])('when %s', async (_what, end, address) => {
  // Events go to the topmost popup: the brands here, and the scanner once two popups are open.
  report('selected', scanned)
  tap('开始扫码')
  await vi.waitFor(() => expect(open()).toHaveLength(2))
  expect(open()[1]!.options.options).toMatchObject({ tips: '对准芯烨云侧边或底部标签的二维码' })
  end()
  // The brands close after the navigation to the form was awaited, so once no popup is open the
  // address is final.
  await vi.waitFor(() => expect(open()).toHaveLength(0))
  expect(decodeURI(router.currentRoute.value.fullPath)).toBe(address)
})

test('a code that the service can’t read opens no form, and says why', async () => {
  // This failure is neither 'manual' nor 'cancel', so it passes through `addPrinter` before the
  // form is opened, is shown, and the brands close.
  call.mockRejectedValue({ errno: 0, message: '未识别到打印机编号' })
  report('selected', scanned)
  tap('开始扫码')
  await vi.waitFor(() => expect(open()).toHaveLength(2))
  report('marked', '?', 'qr')
  await vi.waitFor(() => expect(open()).toHaveLength(0))
  expect(toast.value?.text).toBe('未识别到打印机编号')
  expect(router.currentRoute.value.path).toBe('/printer')
})

test('a brand whose printers carry no code opens the form at once', async () => {
  // With `is_scan` at 0 the dialog's button reads '添加', and the form's address carries no machine
  // numbers.
  report('selected', { ...scanned, is_scan: 0 })
  tap('添加')
  await vi.waitFor(() => expect(open()).toHaveLength(0))
  expect(decodeURI(router.currentRoute.value.fullPath)).toBe(form)
})

test('the brands stay while the camera is barred', async () => {
  Config.device.isIOS = true
  vi.spyOn(platform.system, 'permission').mockResolvedValue('denied')
  report('selected', scanned)
  tap('开始扫码')
  await vi.waitFor(() => expect(dialogs[0]?.message).toContain('无法获取相机权限'))
  // Lets waiting promise callbacks run first. Without this the check could pass just before the
  // brands were closed.
  await new Promise((resolve) => setTimeout(resolve))
  expect(open()).toHaveLength(1)
})
