/*
 * Checks the phone functions against a mocked `platform.system`, so nothing is really dialled or
 * copied. Messages to the user are read from the shared `toast` and `dialogs` state.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/config'
import { checkCamera, copy, dial, isTablet, uuid } from './device'
import { dialogs } from './dialog'
import { toast } from './toast'

/**
 * `vi.mock` is moved above the imports, so the mocks it uses must be hoisted too.
 */
const system = vi.hoisted(() => ({ dial: vi.fn(), copy: vi.fn(), permission: vi.fn() }))
vi.mock('@/platform', () => ({ platform: { system } }))

// Call counts start at zero in each test, which the checks for one call or none rely on.
beforeEach(() => vi.resetAllMocks())

// Only the first "_" and the first "-" become pauses, so the second dash of "400-000-0000" stays.
test.each([
  ['13800000000_1234', '13800000000,1234'],
  ['400-000-0000', '400,000-0000'],
  ['400-0000_12', '400,0000,12'],
])('%s is dialled as %s', (number, dialled) => {
  dial(number)
  expect(system.dial).toHaveBeenCalledExactlyOnceWith(dialled)
})

test('no number, no call', () => {
  dial('')
  expect(system.dial).not.toHaveBeenCalled()
})

test('a copy that failed is not reported as done', async () => {
  const done = vi.fn()
  system.copy.mockRejectedValueOnce(new Error())
  await copy('text', done)
  expect(done).not.toHaveBeenCalled()
  expect(toast.value?.text).toBe('复制失败')
  await copy(5, done)
  expect(system.copy).toHaveBeenLastCalledWith('5')
  expect(done).toHaveBeenCalledOnce()
})

test('a barred camera on iOS opens no scanner but says why', async () => {
  const open = vi.fn()
  // The permission is asked for on iOS only; elsewhere `checkCamera` opens at once.
  Config.device.isIOS = true
  system.permission.mockResolvedValue('denied')
  await checkCamera(open)
  expect(open).not.toHaveBeenCalled()
  expect(dialogs[0]?.message).toContain('无法获取相机权限')
  // Only "denied" blocks the camera; an undecided user gets through.
  system.permission.mockResolvedValue('undetermined')
  await checkCamera(open)
  expect(open).toHaveBeenCalledOnce()
  Config.device.isIOS = false
})

test('random ids', () => {
  expect(uuid()).toMatch(/^[\dA-F]{8}-[\dA-F]{4}-4[\dA-F]{3}-[89AB][\dA-F]{3}-[\dA-F]{12}$/)
  // Radix 10 limits the text to the first ten characters of the alphabet, the digits.
  expect(uuid(8, 10)).toMatch(/^\d{8}$/)
  expect(uuid()).not.toBe(uuid())
})

// An Android agent without "mobile" counts as a tablet.
test.each([
  ['Mozilla/5.0 (iPad; CPU OS 16_0)', true],
  ['Mozilla/5.0 (Linux; Android 13; SM-X700) Safari', true],
  ['Mozilla/5.0 (Linux; Android 13; Pixel) Mobile Safari', false],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 16_0) Mobile', false],
])('%s is a tablet: %s', (agent, isOne) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent)
  expect(isTablet()).toBe(isOne)
})
