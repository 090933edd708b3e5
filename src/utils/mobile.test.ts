import { expect, test } from 'vitest'
import { groupMobile, readMobile, vMobile } from './mobile'

test.each([
  ['', ''],
  ['138', '138'],
  ['1380', '138 0'],
  ['1380013', '138 0013'],
  // One digit too many, and any of them could be the wrong one: the text is refused, not cut.
  ['138 0013 80001', undefined],
  ['86-13800138000', '138 0013 8000'],
  ['0086 138 0013 8000', '138 0013 8000'],
  ['+86 138-0013-8000', '138 0013 8000'],
  // Phones copy a contact's number with these invisible characters.
  ['\u202d+86 138 0013 8000\u202c', '138 0013 8000'],
  ['008 6138 0013 8', '138 0013 8'],
  // A number that begins with 186, without its first digit: "86" isn't the country code here.
  ['86 1234 5678', '861 2345 678'],
  ['电话：(+86)138.0013.8000', '138 0013 8000'],
  ['１３８', '138'],
  ['13a', undefined],
])('%o is shown as %o', (typed, shown) => expect(groupMobile(typed)).toBe(shown))

test.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['jing-yi', undefined],
  ['0571-88881234', undefined],
  ['123456789012', undefined],
])('the mobile in %o is %o', (text, mobile) => expect(readMobile(text)).toBe(mobile))

/** Each row: the text before a change, the text as the browser changes it, and the result. "|" is the cursor. */
test.each([
  ['a blank is deleted', '138 0000 |0021', '138 0000|0021', '138 000|0 021'],
  ['the number is pasted over itself', '|138 0013 8000', '13800138000|', '138 0013 8000|'],
  ['a digit is put in', '138 0001 |021', '138 0001 5|021', '138 0001 5|021'],
  ['a digit too many is put in', '138 00|00 0021', '138 005|00 0021', '138 00|00 0021'],
  ['a letter is put in', '138 00|00', '138 00a|00', '138 00|00'],
])('when %s, the rest and the cursor stay', (_what, before, typed, after) => {
  const input = document.createElement('input')
  const box = document.createElement('div')
  box.append(input)
  const { mounted } = vMobile as { mounted: (element: HTMLElement) => void }
  mounted(box)
  for (const [type, text] of [
    ['beforeinput', before],
    ['input', typed],
  ] as const) {
    const at = text.indexOf('|')
    input.value = text.replace('|', '')
    input.setSelectionRange(at, at)
    input.dispatchEvent(new Event(type, { bubbles: true }))
  }
  const { value, selectionStart } = input
  expect(`${value.slice(0, selectionStart!)}|${value.slice(selectionStart!)}`).toBe(after)
})
