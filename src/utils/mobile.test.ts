import { expect, test } from 'vitest'
import { accountName, groupMobile } from './mobile'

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
  ['13a', undefined],
])('%o is shown as %o', (typed, shown) => expect(groupMobile(typed)).toBe(shown))

test.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  [' jing-yi ', 'jing-yi'],
  ['86 号店', '86 号店'],
  ['123456789012', '123456789012'],
])('%o signs in as %o', (typed, name) => expect(accountName(typed)).toBe(name))
