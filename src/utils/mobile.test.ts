import { expect, test } from 'vitest'
import { groupMobile, readMobile } from './mobile'

test.each([
  ['', ''],
  ['138', '138'],
  ['1380', '138 0'],
  ['1380013', '138 0013'],
  ['138 0013 80001', '138 0013 8000'],
  ['86-13800138000', '138 0013 8000'],
  ['0086 138 0013 8000', '138 0013 8000'],
  ['+86 138-0013-8000', '138 0013 8000'],
  // As phones copy a contact's number.
  ['\u202d+86 138 0013 8000\u202c', '138 0013 8000'],
  ['008 6138 0013 8', '138 0013 8'],
  // Of a 186 number whose first digit is typed anew nothing else goes.
  ['86 1234 5678', '861 2345 678'],
  ['13a', undefined],
])('%o is shown as %o', (typed, shown) => expect(groupMobile(typed)).toBe(shown))

test.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['jing-yi', undefined],
  ['0571-88881234', undefined],
  ['123456789012', undefined],
])('the mobile in %o is %o', (text, mobile) => expect(readMobile(text)).toBe(mobile))
