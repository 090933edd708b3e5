/*
 * Checks how chosen goods are collected and written back into an order, through the plain list
 * functions and through `useSelection`. The `useSelection` tests open a selection over a small
 * order of their own, change quantities, and look at the order after `confirm`, `leave` or `end`.
 * Questions to the user land in the shared `dialogs` list, where a test taps a button. A call that
 * asks is therefore started without `await`, answered, and only then awaited.
 */
import { expect, test } from 'vitest'
import type { CatalogGoods, GoodsLine } from '@/types/orderForm'
import { writeJson } from '@/utils/data'
import { dialogs } from '@/utils/dialog'
import { chosenLines, putLine } from './selection'
import { useSelection } from './useSelection'

/**
 * The SKUs are known by different ids: the first has only one in the catalogue (key `71-`), the
 * second only one in the online shop (key `-345`), because 0 counts as no id.
 */
const cake: CatalogGoods = {
  id: 7,
  name: '蛋糕',
  thumb: 'cake.jpg',
  skus: [
    { id: 71, name: '6寸', price: 9800, code: 'C6', source_id: 0 },
    { id: 0, name: '8寸', price: 12800, code: 'C8', source_id: '345' },
  ],
}
const bread: CatalogGoods = { id: 8, name: '面包', skus: [{ id: 81, name: '', price: 1250, code: 'B' }] }
/** Its SKU has no id in the catalogue and none on the sales platform. */
const candle: CatalogGoods = { id: 9, name: '蜡烛', skus: [{ id: 0, name: '大', price: 300, code: '' }] }
const [small, large] = cake.skus as [
  NonNullable<CatalogGoods['skus']>[0],
  NonNullable<CatalogGoods['skus']>[0],
]

/**
 * Without ids the name is the key, so by default a line counts as typed in.
 */
const line = (name: string, more: Partial<GoodsLine> = {}): GoodsLine => ({
  id: 0,
  sku_id: 0,
  sku_code: '',
  source_id: 0,
  goods_id: 0,
  name,
  goods_price: 100,
  number: 1,
  thumb: 't',
  thumbnail: 't',
  ...more,
})

const open = (goods: GoodsLine[] = [], radio = false) => {
  const order = { goods }
  const selection = useSelection(order, radio)
  // Reads `order.goods` afresh at each call, since writing the choice replaces the array.
  return { order, selection, shown: () => order.goods.map(({ name, number }) => `${name} x${number}`) }
}

/** Taps this button of the open question. */
const answer = (text: string) =>
  dialogs
    .at(-1)!
    .buttons.find((button) => button.text === text)!
    .tap()

test('lines of one SKU, and typed-in ones, keep an entry each; a stepper changes the first', async () => {
  const { selection, shown } = open([
    line('手写贺卡'),
    line('丝带', { number: '2' as never }),
    line('蛋糕 6寸', { sku_id: '71', id: 5, spec: '6寸' }),
    line('蛋糕 6寸', { sku_id: 71, id: 6 }),
  ])
  expect(selection.numberOf(cake, small)).toBe(1)
  expect(selection.numberOf(candle, candle.skus![0]!)).toBe(0)
  // `'71'` and 71 give the same key, so two lines match, but only the one with id 5 goes from 1 to
  // 3.
  selection.setNumber(cake, small, 3)
  selection.setNumber(candle, candle.skus![0]!, 1)
  selection.setNumber(cake, large, 1)
  // The given lines have 1 + 2 + 3 + 1 pieces at 100 each, hence 700, with the text `'2'` counted
  // as a number. The new ones add one piece each.
  expect(selection.total.value).toEqual({ pieces: 9, price: 700 + 300 + 12800 })
  await selection.confirm()
  expect(shown()).toEqual([
    '手写贺卡 x1',
    '丝带 x2',
    '蛋糕 6寸 x3',
    '蛋糕 6寸 x1',
    '蜡烛 大 x1',
    '蛋糕 8寸 x1',
  ])
})

test('only lines with a quantity go into the order, with the fields that the service knows', () => {
  const given = line('蛋糕', { spec: '6寸', thumbnail: '', number: 2 })
  // `toStrictEqual` tells a missing field from an undefined one, so `price`, which `given` lacks,
  // must stay out. `isDisabled` is no field of an order and is dropped; the empty `thumbnail` is
  // filled from `thumb`.
  expect(chosenLines([{ ...given, isDisabled: true }, line('面包', { number: 0 })])).toStrictEqual([
    { ...given, thumbnail: 't' },
  ])
})

test('a goods without a link to an online shop goes out without one', async () => {
  const { order, selection } = open()
  selection.setNumber(cake, small, 1)
  selection.setNumber({ ...bread, goods_channel_id: '9' }, bread.skus![0]!, 1)
  await selection.confirm()
  expect(JSON.parse(writeJson(order.goods)).map((each: GoodsLine) => each.goods_channel_id)).toEqual([
    undefined,
    '9',
  ])
})

test('a picked SKU put back at 0 leaves no trace, nor does one that has its former quantity again', async () => {
  const { selection } = open([line('面包 ', { sku_id: 81, number: '2' as never })])
  // Goes up to 3 and back to 2. The state compared with holds the number 2 as well, since
  // `useSelection` converts the text on opening.
  for (const number of [3, 2]) selection.setNumber(bread, bread.skus![0]!, number)
  selection.setNumber(cake, small, 1)
  const leaving = selection.leave()
  expect(dialogs.at(-1)!.title).toBe('您已选择商品，确定返回吗？')
  answer('取消')
  await expect(leaving).rejects.toBe('cancel')
  // `setNumber` with 0 would keep a line of quantity 0, whereas `lower` removes it, which restores
  // the former list.
  selection.lower(cake, small, 0)
  await selection.leave()
  expect(dialogs).toHaveLength(0)
})

test('what a search has written into the order is compared with from then on', async () => {
  const { selection, shown } = open()
  selection.setNumber(cake, small, 1)
  await selection.confirm()
  await selection.leave()
  expect(dialogs).toHaveLength(0)
  selection.lower(cake, small, 0)
  void selection.leave()
  expect(dialogs).toHaveLength(1)
  answer('确定')
  // Agreeing to leave gives up the change in the selection only; the order keeps what `confirm`
  // wrote.
  expect(shown()).toEqual(['蛋糕 6寸 x1'])
})

test.each([
  ['a choice stays when another page takes the picker away', false, ['蛋糕 6寸 x1']],
  ['but not when the user has given it up', true, []],
])('%s', async (_, isGivenUp, expected) => {
  const { selection, shown } = open()
  selection.setNumber(cake, small, 1)
  if (isGivenUp) {
    const leaving = selection.leave()
    answer('确定')
    await leaving
  }
  // `end` writes only what still differs. After an agreed `leave` nothing does, so the order stays
  // empty.
  selection.end()
  expect(shown()).toEqual(expected)
})

test('an empty choice empties the order and asks whether that was meant', async () => {
  const { order, selection } = open([line('蛋糕 6寸', { sku_id: 71 })])
  selection.lower(cake, small, 0)
  const confirming = selection.confirm()
  // The order is emptied before the question is answered.
  expect(order.goods).toEqual([])
  answer('确定')
  await expect(confirming).resolves.toEqual([])
})

test('a single choice locks all other goods, and a typed-in one takes its place', async () => {
  const { selection, shown } = open([], true)
  const locked = () => [cake, bread, candle].filter(selection.isLocked).map(({ name }) => name)
  expect(locked()).toEqual([])
  selection.setNumber(cake, small, 1)
  expect(locked()).toEqual(['面包', '蜡烛'])
  // The line stays in the list at 0, but only quantities above 0 lock other goods.
  selection.setNumber(cake, small, 0)
  expect(locked()).toEqual([])
  selection.setNumber(bread, bread.skus![0]!, 1)
  selection.add(line('贺卡'))
  await selection.confirm()
  expect(shown()).toEqual(['贺卡 x1'])
})

test.each([
  ['a new line comes last', '贺卡', undefined, '丝带 蜡烛 贺卡'],
  ['a new one replaces that of its name', '丝带', undefined, '丝带* 蜡烛'],
  ['a changed one keeps its place, also under another name', '贺卡', 0, '贺卡 蜡烛'],
  ['and under the name of another line', '蜡烛', 0, '蜡烛* 蜡烛'],
])('%s', (_, name, opened, expected) => {
  const lines = [line('丝带'), line('蜡烛')]
  const known = lines.map((each) => each.name)
  const changed = line(name, { number: 5 })
  putLine(lines, changed, opened === undefined ? undefined : lines[opened])
  // The star marks the new line where its name alone couldn't tell it from a former one.
  const shown = lines.map((each) => (each === changed && known.includes(name) ? `${name}*` : each.name))
  expect(shown.join(' ')).toBe(expected)
})

test('a line that was opened is found again in an order that was renewed meanwhile', () => {
  const lines = [line('丝带', { id: '4' }), line('蜡烛', { id: 5 })]
  // The opened line is a copy that `indexOf` can't find, so the id decides, compared as text:
  // `'4'` matches 4.
  putLine(lines, line('大丝带', { id: 4 }), line('丝带', { id: 4 }))
  expect(lines.map(({ name }) => name)).toEqual(['大丝带', '蜡烛'])
})
