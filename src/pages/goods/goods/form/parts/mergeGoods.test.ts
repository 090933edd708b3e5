/*
 * Plays through edits by two people: the user changes one copy of a loaded goods item in the form,
 * a colleague another copy at the service, and `mergeGoods` joins them against the loaded one. The
 * tables cover the fields and platforms, then the list of SKUs, then promotions. The last tests
 * cover a save that got no answer and publishing to a platform's shops. Where a row changes
 * nothing on one side, the other side's value has to survive.
 */
import { expect, test } from 'vitest'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsForm, GoodsSku, PropertyEntry } from '@/types/goods'
import { deepClone } from '@/utils/data'
import { mergeGoods } from './mergeGoods'

/**
 * The property's id is the same each time, so entries with different values compete for one place.
 */
const entry = (value: string): Record<string, PropertyEntry> => ({
  3: { propertyId: 3, propertyName: '口味', propertyValues: [{ propertyId: 1, propertyName: value }] },
})
/**
 * `sale_propertys` is there as an object, as it is after `fillForm`, so that a row can set a
 * platform in it.
 */
const sku = (own: object): GoodsSku => ({ ..._skuTpl(), sale_propertys: {}, ...own })
/**
 * It is only on ebai, with one category and one property there. Another platform in a result
 * therefore comes from the user's or the colleague's change.
 */
const loaded: GoodsForm = {
  ..._formTpl(),
  id: 7,
  name: '拿铁',
  description: '热',
  category_id: '1,2',
  photos: [{ url: 'a' }, { url: 'b' }],
  base_skus: 'former',
  channels: ['ebai'],
  source_cate_map: { ebai: { name: '咖啡', value: '2,201' } },
  propertys: { ebai: entry('原味') },
  skus: [
    sku({ id: 70, name: '大杯', price: '24.00', stock: 99, weight: 500, weight_unit: '克' }),
    sku({ id: 71, name: '小杯', price: '19.00', stock: 99 }),
  ],
}

type Change = (goods: GoodsForm) => unknown
/**
 * Each side gets a clone of its own. Changes made in place would otherwise reach `loaded` too, and
 * the merge would find no difference.
 */
const changedBy = (change: Change) => {
  const goods = deepClone(loaded)
  change(goods)
  return goods
}
const named = ({ skus }: GoodsForm, name: string) => skus.find((each) => each.name === name)!
/**
 * This is how a colleague's deletion looks: the SKU is missing from what the service has. The
 * user's own deletion keeps the SKU in the form, with status 2.
 */
const drop = (goods: GoodsForm, name: string) =>
  (goods.skus = goods.skus.filter((each) => each.name !== name))
const skusOf = ({ skus }: GoodsForm) => skus.map(({ id, name, status }) => [id, name, status])

/** Matches a record that lacks this field. */
const without = (field: string | number) => expect.not.objectContaining({ [field]: expect.anything() })

/**
 * Without an id it is a SKU that the user has just added; with one, the service has stored it
 * already.
 */
const mocha = (own: object = {}) => sku({ name: '摩卡', price: '30', ...own })

// Each row has the user's change, the colleague's, and the part of the merged goods that matters.
// Linked fields move together: if the user writes 600 and the colleague 0.5 with 千克, the result is
// 600 with the loaded 克. Merged one by one, they would make 600 千克.
test.each<[what: string, user: Change, colleague: Change, result: object]>([
  [
    'what only a colleague has changed stays',
    (form) => (named(form, '大杯').price = '26'),
    (now) => {
      // The form still holds `base_skus` as 'former'. The user hasn't changed it, so the service's
      // latest text is the one to send.
      Object.assign(now, { name: '拿铁咖啡', base_skus: 'latest' })
      Object.assign(named(now, '大杯'), { stock: 0, extras: { min_buy: '2' } })
      named(now, '小杯').price = '20.00'
    },
    {
      name: '拿铁咖啡',
      base_skus: 'latest',
      skus: [
        { id: 70, price: '26', stock: 0, extras: { min_buy: '2' } },
        { id: 71, price: '20.00' },
      ],
    },
  ],
  [
    "what both have changed is the user's",
    (form) => Object.assign(form, { name: '鲜奶拿铁', category_id: '3' }),
    (now) => Object.assign(now, { name: '拿铁咖啡', category_id: '1', description: '' }),
    { name: '鲜奶拿铁', category_id: '3', description: '' },
  ],
  [
    'what the pages of the form only write in another way is no change',
    (form) => {
      // None of this counts as a change: `[1, 2]` reads as the text '1,2', an empty short title
      // equals a missing one, and `fillTimes` gives empty times the same days and period as the
      // loaded ones.
      Object.assign(form, { category_id: [1, 2], short_title: '', tag_id: { ebai: '201' }, times: {} })
      form.source_cate_map.ebai!.value = ['2', '201']
      // The text '99' equals the number 99, and a quota with only empty fields equals none, so the
      // colleague's 5 and 3 stay.
      Object.assign(named(form, '大杯'), { stock: '99', act_quota: { ebai: { all: '', price: '' } } })
    },
    (now) => {
      Object.assign(now, { category_id: '4', sale_time: 1 })
      now.source_cate_map.ebai!.value = '2,202'
      Object.assign(named(now, '大杯'), { stock: 5, act_quota: { ebai: { all: 3 } } })
    },
    {
      category_id: '4',
      sale_time: 1,
      source_cate_map: { ebai: { value: '2,202' } },
      skus: [{ stock: 5, act_quota: { ebai: { all: 3 } } }, {}],
    },
  ],
  [
    'a photo and a property that the user has taken out are gone',
    (form) => {
      // Photos are objects, so the lists are compared entry by entry, and the missing second one
      // makes the whole list the user's.
      form.photos.pop()
      form.propertys.ebai = {}
    },
    (now) => (now.name = '拿铁咖啡'),
    { name: '拿铁咖啡', photos: [{ url: 'a' }], propertys: { ebai: without(3) } },
  ],
  [
    'a weight goes with its unit',
    (form) => Object.assign(named(form, '大杯'), { weight: '600' }),
    (now) => Object.assign(named(now, '大杯'), { weight: '0.5', weight_unit: '千克' }),
    { skus: [{ weight: '600', weight_unit: '克' }, {}] },
  ],
  [
    'a unit that a page only fills in is no new weight, but is stored if there is none',
    (form) => form.skus.forEach((each) => Object.assign(each, { weight_unit: '克' })),
    (now) => Object.assign(named(now, '小杯'), { weight: '300' }),
    { skus: [{ weight: 500 }, { weight: '300', weight_unit: '克' }] },
  ],
  [
    'a unit that the user has chosen is his, with the weight',
    (form) => Object.assign(named(form, '小杯'), { weight_unit: '千克' }),
    (now) => Object.assign(named(now, '小杯'), { weight: '300', weight_unit: '克' }),
    { skus: [{}, { weight: '', weight_unit: '千克' }] },
  ],
  [
    'a category goes with its properties, also those of the SKUs',
    (form) => {
      // The new category makes all of ebai the user's, with the emptied properties. The
      // colleague's entries there would belong to the former category.
      form.source_cate_map.ebai = { name: '茶', value: [3, 301] }
      form.propertys.ebai = {}
    },
    (now) => {
      now.propertys.ebai = entry('微苦')
      named(now, '大杯').sale_propertys = { ebai: entry('微苦'), eleme: entry('甜') }
      // The form doesn't know this SKU, so there is nothing of the user's to merge into it. Its
      // ebai properties go because the categories differ, '3,301' against '2,201'.
      now.skus.push(sku({ id: 72, name: '中杯', sale_propertys: { ebai: entry('微苦') } }))
    },
    {
      source_cate_map: { ebai: { name: '茶' } },
      propertys: { ebai: without(3) },
      skus: [{ sale_propertys: { eleme: entry('甜') } }, {}, { sale_propertys: without('ebai') }],
    },
  ],
  [
    'each of them puts it on a platform, and takes it off another',
    (form) => {
      // The user hasn't touched ebai, so the colleague's removal of it holds. Platforms that the
      // service has come first, then those only in the form: daojia, eleme.
      form.channels.push('eleme')
      form.source_cate_map.eleme = { name: '饮品', value: '5' }
    },
    (now) =>
      Object.assign(now, { channels: ['daojia'], source_cate_map: { daojia: { name: '', value: '' } } }),
    { channels: ['daojia', 'eleme'], source_cate_map: { eleme: { name: '饮品' }, daojia: {} } },
  ],
  [
    'a platform whose properties are filled in keeps its place',
    (form) => (form.propertys.ebai = entry('微苦')),
    (now) => {
      // The user's ebai entry replaces the stored one in place. Taken out and added again, it
      // would come after eleme.
      now.channels.push('eleme')
      now.source_cate_map.eleme = { name: '饮品', value: '5' }
    },
    { channels: ['ebai', 'eleme'], propertys: { ebai: entry('微苦') } },
  ],
])('%s', (_what, user, colleague, result) => {
  // `unit` matters to the row in which a page fills in 克: that unit is ignored in the comparison,
  // so the colleague's weight of 300 stays, and is then used because none is stored.
  const edit = { form: changedBy(user), loaded, now: changedBy(colleague), isLost: () => false, unit: '克' }
  const { goods } = mergeGoods(edit)
  // Lists must match in length here, so `{}` holds the place of a SKU about which the row says
  // nothing.
  expect(goods).toMatchObject(result)
  // Sent empty, it would delete the stored one.
  expect(goods).not.toHaveProperty('short_title')
  // Compares the order as well, since the keys come in the order in which they were added.
  expect(Object.keys(goods.source_cate_map)).toEqual(goods.channels)
})

// Results list id, name and status. A SKU that the user deletes stays with status 2, so that the
// service is told. One that the service no longer has is skipped, whatever the form says. New ones
// from the form come last.
test.each<[what: string, user: Change, colleague: Change, result: unknown[][]]>([
  [
    'a SKU deleted by the user goes, though a colleague has changed it',
    (form) => (named(form, '大杯').status = 2),
    (now) => (named(now, '大杯').stock = 5),
    [
      [70, '大杯', 2],
      [71, '小杯', 1],
    ],
  ],
  [
    'one deleted by a colleague does not come back, though the user has changed it',
    (form) => (named(form, '大杯').stock = 5),
    (now) => drop(now, '大杯'),
    [[71, '小杯', 1]],
  ],
  [
    'one deleted by both is gone',
    (form) => (named(form, '大杯').status = 2),
    (now) => drop(now, '大杯'),
    [[71, '小杯', 1]],
  ],
  [
    'those that both have added are there, also under the same name',
    (form) => form.skus.push(mocha()),
    (now) => now.skus.push(mocha({ id: 72 })),
    [
      [70, '大杯', 1],
      [71, '小杯', 1],
      [72, '摩卡', 1],
      [undefined, '摩卡', 1],
    ],
  ],
])('%s', (_what, user, colleague, result) => {
  const { goods } = mergeGoods({
    form: changedBy(user),
    loaded,
    now: changedBy(colleague),
    // No earlier save is in doubt, so the user's 摩卡 isn't taken for the colleague's SKU 72 of the
    // same name.
    isLost: () => false,
  })
  expect(skusOf(goods)).toEqual(result)
})

const promoted = sku({
  id: 70,
  act_price: { swiftbuy: { price: '20' }, ebai: { price: '21' } },
  act_quota: { swiftbuy: { order: '2' }, ebai: { all: '50', day: '1' } },
  act_source_id: { swiftbuy: ['55'] },
  act_stime: '2026-03-01 00:00:00',
  act_etime: '2026-03-31 23:59:59',
})
/**
 * Only swiftbuy's promotion ends here. Its fields are emptied rather than left out, so that they
 * override those of `promoted`.
 */
const ended = { act_price: { swiftbuy: { price: '' } }, act_quota: { swiftbuy: { order: '' } } }

// Price, limits and source on a platform are one value, and the two dates another. So new dates
// alone leave an ended price empty, while a new price brings its limits back. It also brings the
// form's dates if the merged start is empty. In the last row the price is the same, and only the
// emptied source shows that the user means a new promotion.
test.each<[what: string, user: object, colleague: object, result: object]>([
  [
    'a new price on one platform starts no promotion again that a colleague has ended on another',
    { act_price: { ebai: { price: '19' } } },
    { ...ended, act_etime: '2026-04-30' },
    {
      act_price: { swiftbuy: { price: '' }, ebai: { price: '19' } },
      act_quota: { swiftbuy: { order: '' }, ebai: { all: '50', day: '1' } },
      act_stime: promoted.act_stime,
      act_etime: '2026-04-30',
    },
  ],
  [
    'nor do new dates',
    { act_stime: '2026-03-02', act_etime: '2026-04-30' },
    ended,
    { ...ended, act_stime: '2026-03-02', act_etime: '2026-04-30' },
  ],
  [
    'a promotion that the user has ended is ended, though the service still has its price',
    ended,
    { act_price: { ebai: { price: '18' } } },
    { act_price: { swiftbuy: { price: '' }, ebai: { price: '18' } }, act_quota: ended.act_quota },
  ],
  [
    'a new price goes with its limits and dates, though a colleague has ended the promotion',
    { act_price: { swiftbuy: { price: '19' } } },
    { ...ended, act_stime: '', act_etime: '' },
    {
      act_price: { swiftbuy: { price: '19' } },
      act_quota: promoted.act_quota,
      act_stime: promoted.act_stime,
      act_etime: promoted.act_etime,
    },
  ],
  [
    'a promotion that the user has ended can begin again at the same price',
    { act_source_id: {}, act_stime: '2026-05-01' },
    { ...ended, act_source_id: {} },
    { act_price: promoted.act_price, act_quota: promoted.act_quota, act_stime: '2026-05-01' },
  ],
])('%s', (_what, user, colleague, result) => {
  // Prices and limits are joined by platform, so a row names just the platform it changes. Other
  // fields, such as `act_source_id`, are replaced whole.
  const goodsWith = ({ act_price, act_quota, ...own }: Partial<GoodsSku>): GoodsForm => {
    const prices = { ...promoted.act_price, ...act_price }
    const limits = { ...promoted.act_quota, ...act_quota }
    return { ...loaded, skus: [{ ...promoted, ...own, act_price: prices, act_quota: limits }] }
  }
  const edit = { form: goodsWith(user), loaded: goodsWith({}), now: goodsWith(colleague) }
  expect(mergeGoods({ ...edit, isLost: () => false }).goods.skus).toMatchObject([result])
})

// The form is merged twice against the same loaded goods: first for the save without an answer,
// then after further edits, with the names of the values changed the first time.
test('what a save without an answer had changed is sent again, and no SKU is added twice', () => {
  const form = changedBy((goods) => {
    Object.assign(goods, { name: '拿', short_title: '短' })
    goods.skus.push(mocha({ upc: '69' }), sku({ name: '美式' }))
  })
  const first = mergeGoods({ form, loaded, now: loaded, isLost: () => false })
  // The service has taken it all, and the user puts it right.
  const now = deepClone(first.goods)
  // The service has given ids to the new SKUs, but the form never learned them. The second merge
  // has to find each by its place in the form and the name it was sent under.
  now.skus[2]!.id = 72
  now.skus[3]!.id = 73
  // Both values are again as loaded, so a comparison finds no change. Because the first save had
  // changed them, they are sent all the same, and the stored '拿' and '短' are overwritten.
  Object.assign(form, { name: '拿铁', short_title: '' })
  // The SKU was sent as 摩卡, and is found by that name though it has a new one now.
  Object.assign(form.skus[2]!, { name: '摩卡咖啡', upc: '' })
  // It was never in the loaded goods, yet it must go out with id 73 and the deleted status, or the
  // stored one would remain.
  form.skus[3]!.status = 2
  const { goods } = mergeGoods({ form, loaded, now, isLost: (value) => first.changed.has(value) })
  expect(goods).toMatchObject({ name: '拿铁', short_title: '' })
  expect(goods.skus[2]!.upc).toBe('')
  expect(skusOf(goods).slice(2)).toEqual([
    [72, '摩卡咖啡', 1],
    [73, '美式', 2],
  ])
})

test('a goods item stays on the platform to whose shops it is published', () => {
  // The colleague has taken it off ebai, while the form is just as it was loaded. Without
  // `published` that removal holds.
  const now = changedBy((goods) => Object.assign(goods, { channels: [], source_cate_map: {} }))
  const edit = { form: loaded, loaded, now, isLost: () => false }
  expect(mergeGoods(edit).goods.channels).toEqual([])
  // Publishing to ebai makes that platform the user's although nothing on it was edited, so its
  // category comes back from the form as well.
  const { source_cate_map, channels } = mergeGoods({ ...edit, published: ['ebai'] }).goods
  expect({ source_cate_map, channels }).toEqual({
    channels: ['ebai'],
    source_cate_map: loaded.source_cate_map,
  })
})
