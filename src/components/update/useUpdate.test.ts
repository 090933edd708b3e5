import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/config'
import { PlatformError, platform } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { useUpdate } from './useUpdate'

const own = `${location.origin}/demo/static/pages.wgt`
const { updater, system } = platform
const actions = () =>
  vi.mocked(platform.runtime.track).mock.calls.map(([, fields]) => String(fields.action).slice(8))

/** Taps each alert away while `run` lasts, and gives the texts of the alerts. */
async function readAlerts(run: Promise<unknown>) {
  const texts: string[] = []
  const timer = setInterval(() => {
    if (!dialogs[0]) return
    texts.push(dialogs[0].message)
    dialogs[0].buttons[0]!.tap()
  })
  const isRetried = await run.then(
    () => false,
    () => true,
  )
  clearInterval(timer)
  return { texts, isRetried }
}

beforeEach(() => {
  vi.restoreAllMocks()
  setActivePinia(createPinia())
  popups.length = 0
  document.body.innerHTML = '<div id="app"></div>'
  vi.spyOn(platform.runtime, 'track').mockReturnValue()
  vi.spyOn(updater, 'download').mockResolvedValue(new Blob(['pages']))
  vi.spyOn(updater, 'install').mockResolvedValue()
  vi.spyOn(updater, 'restart').mockReturnValue()
  vi.spyOn(system, 'open').mockResolvedValue()
  Object.assign(Config.device, { isAndroid: true, isIOS: false })
})
// The dialogs shown may still be loading their components.
afterEach(() => vi.dynamicImportSettled())

test.each([
  ['6.8.9.10', true],
  ['6.8.9.9', false],
  ['6.8.9.8', false],
  [undefined, false],
])('a running 6.8.9.9 takes the offer %s: %s', (version, isTaken) => {
  useAppStore().versionCode = '6.8.9.9'
  expect(useUpdate().offerUpdate({ version })).toBe(isTaken)
  expect(popups).toHaveLength(isTaken ? 1 : 0)
})

test('new pages are installed before the client starts again', async () => {
  const { texts } = await readAlerts(useUpdate().updateWgt({ wgt_url: own }))
  expect(updater.install).toHaveBeenCalledWith('pages', expect.any(Blob))
  expect(updater.restart).toHaveBeenCalledOnce()
  expect(texts).toEqual(['应用资源更新完成！'])
  expect(actions()).toEqual([
    'update_wgt',
    'download_wgt__success',
    'install_wgt__success',
    'restart_wgt__success',
  ])
})

test('what fails is told, and a lost download can be tried again', async () => {
  vi.mocked(updater.install).mockRejectedValueOnce(new PlatformError(7, '空间不足'))
  const refused = useUpdate().updateApp({ android_url: 'https://files.example/app.apk' })
  expect(await readAlerts(refused)).toEqual({ texts: ['安装app文件失败[7]：空间不足'], isRetried: false })

  vi.mocked(updater.download).mockRejectedValueOnce(new PlatformError(404, ''))
  const lost = useUpdate().updateWgt({ wgt_url: own })
  expect(await readAlerts(lost)).toEqual({ texts: ['下载失败！'], isRetried: true })
  expect(updater.restart).not.toHaveBeenCalled()
})

test('pages from anywhere but the service are never loaded', async () => {
  const { texts } = await readAlerts(
    useUpdate().updateWgt({ wgt_url: 'https://elsewhere.example/pages.wgt' }),
  )
  await useUpdate().rollbackWgt({ wgt_url: 'https://elsewhere.example/pages.wgt' })
  expect(texts).toEqual(['下载失败！'])
  expect(updater.download).not.toHaveBeenCalled()
})

test('the whole app comes from its market, or on iOS from its page there', async () => {
  await useUpdate().updateApp({ android_url: 'a', ios_url: 'b', update_source: 'market' })
  expect(system.open).toHaveBeenLastCalledWith(expect.stringMatching(/^market:/))
  Object.assign(Config.device, { isAndroid: false, isIOS: true })
  await useUpdate().updateApp({ android_url: 'a', ios_url: 'https://store.example/app' })
  expect(system.open).toHaveBeenLastCalledWith('https://store.example/app')
  expect(updater.download).not.toHaveBeenCalled()
})

test.each([
  ['an older version', { version: '6.8.1' }, true],
  ['the running version', { version: Config.innerVersion }, false],
  ['a newer version', { version: '6.8.10' }, false],
  ['a whole app', { version: '6.8.1', update_type: 2 }, false],
  ['no version', {}, true],
])('a rollback to %s', async (_name, order, isDone) => {
  await useUpdate().rollbackWgt({ ...order, wgt_url: own })
  expect(updater.restart).toHaveBeenCalledTimes(isDone ? 1 : 0)
  expect(dialogs).toHaveLength(0)
})
