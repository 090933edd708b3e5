/*
 * Checks which buttons a goods card offers by comparing the texts that the rules in `buttons`
 * produce. Each row of the table overrides the role, the tab and some fields of one base item, so
 * it shows only what sets its case apart.
 */
import { expect, test } from 'vitest'
import type { GoodsItem } from '@/types/goods'
import { catalogueButtons, onlineButtons, textOf } from './buttons'

/**
 * On the shelf, unmerged and unlocked: a row with an empty second object tests this state.
 */
const goods: GoodsItem = { id: 1, sale_status: '1', main_goods_id: '0', isLock: 0 }

// Codes must match as numbers and as strings: filter '4' takes the same branch as 4. A missing
// `isLock` hides all buttons under filter 8, but not under filter 2.
test.each([
  // Head office
  [{ isSuper: true, filter: 0 }, {}, '下架 改价 同步 价格趋势', ''],
  [{ isSuper: true, filter: 9 }, { isLock: 1, sale_status: 0 }, '上架 同步 价格趋势', ''],
  [{ isSuper: true, filter: '4' }, {}, '恢复', ''],
  // A merchant that belongs to no chain
  [{ filter: 0 }, {}, '下架 合并 忽略 同步', ''],
  [{ filter: 2 }, { main_goods_id: '7', isLock: undefined }, '下架 同步', ''],
  [{ filter: 0 }, { isLock: '1' }, '', ''],
  [{ filter: 4 }, {}, '', ''],
  // A store whose prices the head office controls
  [{ isPriced: true, filter: 0 }, {}, '下架 合并 忽略', '改价 同步 价格趋势'],
  [{ isPriced: true, filter: 8 }, {}, '改价 价格趋势 提交 历史', ''],
  [{ isPriced: true, filter: 9 }, {}, '合并 价格趋势 历史', ''],
  [{ isPriced: true, filter: 10 }, {}, '改价 价格趋势 提交审核 历史', ''],
  [{ isPriced: true, filter: 8 }, { isLock: undefined }, '', ''],
])('%o of %o offers %s', (place, own, shown, hidden) => {
  const item = { ...goods, ...own }
  // `more` is absent unless the store is price-controlled, so the default turns it into the empty
  // text.
  const { buttons, more = [] } = catalogueButtons(item, { isSuper: false, isPriced: false, ...place })
  expect(buttons.map((button) => textOf(button, item)).join(' ')).toBe(shown)
  expect(more.map((button) => textOf(button, item)).join(' ')).toBe(hidden)
})

test('an online goods without one in the catalogue can be taken over', () => {
  expect(onlineButtons({ id: 1, relate_id: '' })).toEqual(['shelf', 'download'])
  expect(onlineButtons({ id: 1, relate_id: '7' })).toEqual(['shelf', 'edit'])
})
