/*
 * Checks what `premissionCheck` returns and which dialogs it leaves, and which brand `judgeBrand`
 * finds in a user agent. `state` plays what the phone has already decided, `ask` the user's reply
 * to its question. The tests share the router, both spies and `dialogs`, so `beforeEach` clears
 * what would carry over; `state` isn't reset, and tests that need it set it first.
 */
import { createApp } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { Config } from '@/config'
import { platform, type PermissionAnswer } from '@/platform'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { judgeBrand, usePermission } from './usePermission'

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
/**
 * `useRouter` injects the router, which outside a component needs the app's context.
 */
const { premissionCheck } = createApp({}).use(router).runWithContext(usePermission)
const state = vi.spyOn(platform.system, 'permission')
const ask = vi.spyOn(platform.system, 'askPermissions')

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  dialogs.length = 0
  ask.mockReset()
  Config.device.isIOS = false
})

const READ = 'READ_EXTERNAL_STORAGE'
const WRITE = 'WRITE_EXTERNAL_STORAGE'
const none: PermissionAnswer = { granted: [], refused: [], refusedForever: [] }

// One permission refused for ever outweighs a granted one: -1 and a dialog. An empty answer grants
// nothing, hence 0.
test.each([
  [{ granted: [READ, WRITE] }, 1, 0],
  [{ granted: [READ], refused: [WRITE] }, 0, 0],
  [{ granted: [READ], refusedForever: [WRITE] }, -1, 1],
  [{}, 0, 0],
] as [Partial<PermissionAnswer>, number, number][])(
  'Android answers %o: %i',
  async (answer, result, hints) => {
    state.mockResolvedValue('undetermined')
    ask.mockResolvedValue({ ...none, ...answer })
    expect(await premissionCheck('EXTERNAL_STORAGE')).toBe(result)
    expect(ask).toHaveBeenCalledWith([READ, WRITE])
    expect(dialogs).toHaveLength(hints)
    expect(popups.filter(({ isShown }) => isShown)).toEqual([])
  },
)

test('nothing is asked once the phone has decided, and iOS asks by itself', async () => {
  // No state is 'undetermined', so Android gets 1 even for a denied permission.
  state.mockResolvedValue('denied')
  expect(await premissionCheck('CAMERA')).toBe(1)
  expect(dialogs).toHaveLength(0)
  Config.device.isIOS = true
  expect(await premissionCheck('CAMERA')).toBe(1)
  // Location has no entry in `iosRefusals`, so the one dialog comes from the camera.
  expect(await premissionCheck('ACCESS_FINE_LOCATION')).toBe(1)
  expect(dialogs.map(({ title }) => title)).toEqual(['相机权限已被拒绝，请手动前往设置'])
  const stepBack = vi.spyOn(router, 'back')
  dialogs[0].buttons.find(({ text }) => text === '取消')!.tap()
  // The check doesn't await the dialog's answer, so the step back comes later.
  await vi.waitFor(() => expect(stepBack).toHaveBeenCalledOnce())
  expect(ask).not.toHaveBeenCalled()
})

// The first match wins: 'iPhone HUAWEI' fits two patterns.
test.each([
  ['iPhone HUAWEI', 'iphone'],
  ['Android 10; HONOR 20', 'huawei'],
  ['PACM00', 'oppo'],
  ['Redmi K50', 'xiaomi'],
  ['SM-G991B', 'samsung'],
  ['', 'default'],
])('%o is a phone of %s', (agent, brand) => expect(judgeBrand(agent)).toBe(brand))
