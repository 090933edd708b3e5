/*
 * Checks that ids match whole: "4" isn't in "44,45". Type 1 and id 0 pass without any list.
 */
import { expect, test } from 'vitest'
import { hasAccess } from './access'

test.each([
  [{ type: '3', access: '44,45' }, '4', false],
  [{ type: '3', access: '4,64' }, 64, true],
  [{ type: '1', access: '' }, 4, true],
  [{ type: 1 }, 4, true],
  [{}, 4, false],
  [{}, 0, true],
])('%o, id %s: %s', (account, id, allowed) => expect(hasAccess(account, id)).toBe(allowed))
