/*
 * Checks the rules for combining deliverers on plain shop objects. Each case asks `questionOf`,
 * then lets `select` change the shop in place, and `selectedIds` shows what is left.
 */
import { expect, test } from 'vitest'
import type { LogisticFlag, LogisticShop } from '@/types/logistic'
import { questionOf, select, selectAll, selectedIds, selectNone } from './selection'

/**
 * The first two are courier companies, the last two the merchant's own people. Ids equal tags, so
 * the expected ids can be read as tags.
 */
const tags = ['dada', 'uupt', 'oneself', 'rider']

/** A shop in which the entries with these tags are selected. */
const shopWith = (flag: LogisticFlag, ...selected: string[]): LogisticShop => ({
  name: '城西店',
  logistic: tags.map((tag) => ({ id: tag, tag, name: tag, [flag]: selected.includes(tag) ? '1' : 0 })),
})

// The columns are name, rule, tags selected before, tapped tag, the words in the question and the
// ids selected after. In the third case a tap on 'dada' sets it to 1 and clears 'rider', because
// own people and couriers exclude each other.
test.each<[string, LogisticFlag, string[], string, string | undefined, string[]]>([
  ['a courier beside another', 'is_quick', ['dada'], 'uupt', undefined, ['dada', 'uupt']],
  ['a courier no longer', 'is_quick', ['dada', 'uupt'], 'dada', undefined, ['uupt']],
  ['a courier in place of own people', 'is_default', ['rider'], 'dada', '三方配送', ['dada']],
  ['own people in place of couriers', 'is_erp', ['dada', 'uupt'], 'oneself', '自配送', ['oneself']],
  ['other own people', 'is_default', ['oneself'], 'rider', '自配送', ['rider']],
  ['own people no longer', 'is_default', ['rider'], 'rider', '自配送', []],
  ['anybody for the weight', 'is_sync_weight', ['dada'], 'oneself', undefined, ['dada', 'oneself']],
])('%s', (_name, flag, before, tag, asks, after) => {
  const shop = shopWith(flag, ...before)
  const tapped = shop.logistic.find((entry) => entry.tag === tag)!
  // Must come before `select`: for a courier the question depends on whether own people are
  // selected at that moment.
  const question = questionOf(shop, tapped, flag)
  if (asks) expect(question).toContain(`选择“${asks}”`)
  else expect(question).toBe('')
  select(shop, tapped, flag)
  expect(selectedIds([shop], flag)).toEqual(after)
})

test('all and none, in every shop', () => {
  const shops = [shopWith('is_quick', 'rider'), shopWith('is_quick')]
  selectAll(shops, 'is_quick')
  expect(selectedIds(shops, 'is_quick')).toEqual(['dada', 'uupt', 'dada', 'uupt'])
  // The entries have no `is_sync_weight` yet. A missing value counts as -1, which means that the
  // entry can't receive the weight, so none is selected.
  selectAll(shops, 'is_sync_weight')
  expect(selectedIds(shops, 'is_sync_weight'), 'those that can’t receive it').toEqual([])
  // Each entry now has 0, which counts as able to receive the weight: two shops with four entries
  // give 8.
  selectNone(shops, 'is_sync_weight')
  selectAll(shops, 'is_sync_weight')
  expect(selectedIds(shops, 'is_sync_weight')).toHaveLength(8)
  selectNone(shops, 'is_quick')
  expect(selectedIds(shops, 'is_quick')).toEqual([])
})
