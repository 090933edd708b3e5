/*
 * Checks which typed or copied texts are read as a phone number, by joining the parts again with
 * "_" before an extension.
 */
import { expect, test } from 'vitest'
import { joinPhone, readPhone } from './phone'

test.each([
  [' 138 0013 8000 ', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['86-13800138000', '13800138000'],
  ['0086 138 0013 8000', '13800138000'],
  // As phones copy a contact's number.
  ['\u202d138 0013 8000\u202c', '13800138000'],
  ['0571-8888 1234', '057188881234'],
  ['（0571）88881234', '057188881234'],
  ['86123456', '86123456'],
  ['13800138000_12', '13800138000_12'],
  ['13800138000，12', '13800138000_12'],
  ['0571-88881234 转 801', '057188881234_801'],
  ['138001380001', undefined],
  ['05718888123456', undefined],
  ['138****8000', undefined],
  ['周小满 13800138000', undefined],
  ['', undefined],
])('"%s" is read as %s', (text, number) => {
  // A refused text gives undefined, which `&&` passes on, because `joinPhone` can't destructure
  // it.
  const read = readPhone(text)
  expect(read && joinPhone(read)).toBe(number)
})
