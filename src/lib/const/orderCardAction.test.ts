/*
 * Checks the fallback shortcut for each account: an access list must hold 64 as a whole id, so
 * '4,640' gives none.
 */
import { expect, test } from 'vitest'
import { service } from '@/utils/service'
import { cardShortcut } from './orderCardAction'

test.each([
  [{ type: 1 }, 'ignore'],
  [{ type: '3', access: '12,64' }, 'ignore'],
  [{ type: '3', access: '4,640' }, 'none'],
  [{}, 'none'],
])('the shortcut of an account that chose none: %j', (account, value) => {
  service.setAccountInfo(account)
  expect(cardShortcut().value).toBe(value)
})
