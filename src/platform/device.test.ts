/*
 * Checks what is read from user agents, and that the device id stays the same between calls.
 */
import { expect, it } from 'vitest'
import { readDevice } from './device'

/**
 * Each user agent maps to system, version and model. The Mac's version stays empty because "Mac OS
 * X 10_15_7" matches none of the version patterns.
 */
const phones = {
  'Mozilla/5.0 (Linux; Android 14; SM-S9080 Build/UP1A.2310; wv) AppleWebKit/537.36': [
    'Android',
    '14',
    'SM-S9080',
  ],
  'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36': ['Android', '10', 'K'],
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_1_2 like Mac OS X)': ['iOS', '17.1.2', 'iPhone'],
  'Mozilla/5.0 (iPad; CPU OS 16_6 like Mac OS X)': ['iOS', '16.6', 'iPad'],
  // An iPad that requests desktop pages looks like a Mac, except for its touch screen.
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)': ['iOS', '', 'Macintosh'],
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64)': ['Android', '', 'Windows NT 10.0'],
}

it.each(Object.entries(phones))('reads %s', (userAgent, [osName, osVersion, model]) => {
  // Five touch points make the Mac row an iPad.
  expect(readDevice({ userAgent, language: 'zh-CN', maxTouchPoints: 5 })).toMatchObject({
    osName,
    osVersion,
    model,
  })
})

it('keeps the id of the phone', () => {
  const { uuid } = readDevice(navigator)
  expect(uuid).toMatch(/^[0-9a-f]{32}$/)
  expect(readDevice(navigator).uuid).toBe(uuid)
})
