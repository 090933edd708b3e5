/*
 * Checks the rules for relating goods to stock items: when it is refused, which ids are sent for
 * an online or a catalogue SKU, and what the list says about a row. The tables mix numbers and
 * texts on purpose, since ids and counts come as both.
 */
import { expect, test } from 'vitest'
import type { CostCardGoods, CostCardSku } from '@/types/stock'
import { noteOf, readLocal, readOnline, refusalOf } from './relating'

/**
 * Rows override the id 7 where they need to; an empty one makes `readOnline` fall back to
 * `source_id`.
 */
const goods = (given: Partial<CostCardGoods>) => ({ id: 7, ...given }) as CostCardGoods
const NO_NUMBER = '请线上加唯一货号'
const FOREIGN = '请登录远程店保存对应商品'

// A missing SKU id changes the reason only for goods that are already bound, where `local` is
// above 0. The text "0" counts as free.
test.each<[string, Partial<CostCardGoods>, string | undefined]>([
  ['free', { local: '0' }, undefined],
  ['bound elsewhere', { local: '2' }, '不可关联'],
  ['bound elsewhere, with all numbers', { local: 1, tag: 'swiftbuy', skus: [{ id: 1 }] }, '不可关联'],
  ['without a number of its own', { local: 1, tag: 'swiftbuy', skus: [{ id: 1 }, { id: '' }] }, NO_NUMBER],
])('a goods that is %s', (_, given, refusal) => expect(refusalOf(goods(given))).toBe(refusal))

/**
 * Each row: a description, the goods, the SKU, and the ids to send or the reason to refuse if the service copies
 * stock figures to goods (`isSynced`). A fifth entry is the result if it doesn't, where that is different.
 */
test.each<[string, Partial<CostCardGoods>, CostCardSku, unknown[] | string, (unknown[] | string)?]>([
  ['known here', { tag: 'velmora', source_id: 70 }, { id: 71, vm_id: 72 }, [7, 71]],
  ['whose SKU has the id of the goods', {}, { id: '7', position: 'p3' }, [7, 'p3']],
  ['whose SKU has that id and no place', {}, { id: '7' }, [7, '7']],
  [
    'known by the platform alone',
    { tag: 'velmora', source_id: '7' },
    { id: '71', vm_id: 71 },
    FOREIGN,
    [7, '71'],
  ],
  ['with a SKU that is known here', { tag: 'velmora', source_id: 7 }, { id: 71, vm_id: 72 }, [7, 71]],
  ['with the id of the platform', { id: '', tag: 'swiftbuy', source_id: 70 }, { id: 71 }, [70, 71]],
  ['without any id', { id: '', tag: 'swiftbuy' }, { id: 71 }, FOREIGN, ['', 71]],
  ['without a number', { tag: 'swiftbuy' }, {}, NO_NUMBER, NO_NUMBER],
])('an online goods %s', (_, given, sku, synced, free = synced) => {
  // Gives both outcomes a form that fits the table: the goods id and SKU id in that order, or the
  // message of the thrown object. A goods is foreign if both ids are the platform's: 7 equals "7"
  // and "71" equals 71, but a `vm_id` of 72 makes the SKU known here.
  const ids = (isSynced: boolean) => {
    try {
      return Object.values(readOnline(goods(given), sku, isSynced))
    } catch (refusal) {
      return (refusal as { message: string }).message
    }
  }
  expect([ids(true), ids(false)]).toEqual([synced, free])
})

// An empty code doesn't count, so the second SKU goes by its id 71.
test('a goods of the catalogue goes by the code of its SKU', () => {
  expect(readLocal(goods({}), { id: 71, code: 'A1' })).toEqual({ goods_id: 7, goods_sku_id: 'A1' })
  expect(readLocal(goods({}), { id: 71, code: '' })).toEqual({ goods_id: 7, goods_sku_id: 71 })
})

// The binding is checked before the SKUs are counted, so two SKUs with `local` 2 still give the
// refusal. A single SKU shows its own `number`, and an empty list shows 0.
test.each<[string, Partial<CostCardGoods>]>([
  ['编码：--', {}],
  ['不可关联', { local: 2, skus: [{}, {}] }],
  ['规格：2', { skus: [{ number: 4 }, {}] }],
  ['关联物品：4种', { skus: [{ number: '4' }] }],
  ['关联物品：0种', { skus: [] }],
])('in the list stands %s', (note, given) => expect(noteOf(goods(given), true)).toBe(note))
