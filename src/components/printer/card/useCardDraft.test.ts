/*
 * Checks when the draft of a card outlives the scope that opened it, by changing pages around the
 * scope's end.
 */
import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { forgetMerchant } from '@/store/merchant'
import { changePage } from '@/utils/layers'
import { useCardDraft } from './useCardDraft'

const show = (key: string) => changePage({ key, isBrowser: false })

/** Opens card 1, sets 4 copies and runs `leave`. Gives the copies found when the card `of` is opened next. */
function reopen(leave: () => void, of = '1') {
  show('list')
  const scope = effectScope()
  const { draft, end } = scope.run(() => useCardDraft('1'))!
  draft.number.value = 4
  leave()
  // The page on show at this moment decides: still 'list' means stepping back and drops the draft,
  // so `leave` must run before.
  scope.stop()
  const next = effectScope()
  const { number } = next.run(() => useCardDraft(of))!.draft
  show('list')
  next.stop()
  end()
  return number.value
}

test('a card waits for who looks at another page, not for who steps back or signs out', () => {
  const look = () => show('order')
  expect(reopen(look)).toBe(4)
  expect(reopen(look, '2')).toBe(1)
  expect(reopen(() => {})).toBe(1)
  expect(
    reopen(() => {
      // The move to 'login' alone would keep the draft, so signing out has to drop it.
      forgetMerchant()
      show('login')
    }),
  ).toBe(1)
})
