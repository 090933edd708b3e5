/*
 * Checks how a text is split at its emoji codes and how a card's record is read. Emoji parts need
 * a picture to get their bars.
 */
import { expect, test } from 'vitest'
import { decodeContent, decodeRecord } from './decodeContent'

/** The parts of a text, with each emoji's code between bars. */
const shown = (text?: unknown) => decodeContent(text).map((part) => (part.src ? `|${part.text}|` : part.text))

test.each([
  [undefined, []],
  [null, []],
  [60, ['60']],
  ['好的[微笑]谢谢', ['好的', '|[微笑]|', '谢谢']],
  ['[玫瑰][玫瑰]', ['|[玫瑰]|', '|[玫瑰]|']],
  ['a[b', ['a[b']],
  ['[[微笑]', ['[', '|[微笑]|']],
  ['[王先生][微笑]', ['[王先生]', '|[微笑]|']],
  ['toString[constructor]', ['toString', '[constructor]']],
])('%s', (text, parts) => expect(shown(text)).toEqual(parts))

// `null` and `7` are valid JSON but no records, so the check after parsing has to turn them away.
test('a card comes as a record or as its JSON text; what is neither is empty', () => {
  const card = { title: '公告' }
  expect([card, JSON.stringify(card), '{', 'null', '7', undefined].map(decodeRecord)).toEqual([
    card,
    card,
    {},
    {},
    {},
    {},
  ])
})
