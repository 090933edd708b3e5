/*
 * Tables of cases for the limits, the length messages and the check for missing facts. The rows
 * for the last one start from a complete goods item and override only what they name, so the
 * message found belongs to that lack.
 */
import { expect, test } from 'vitest'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsForm } from '@/types/goods'
import { findFault, findLengthFault, titleLimits } from './goodsChecks'

test.each([
  ['swiftbuy ebai', 45, 50],
  ['swiftbuy ebai eleme', 30, 50],
  ['ebai', 50, 50],
  ['douyin', 30, 50],
  ['doudian', 30, 60],
  ['doudian daojia', 30, 50],
])('titles for %s', (tags, name, short) => {
  expect(titleLimits(tags.split(' '))).toEqual({ name, short })
})

// Chinese characters count twice in the short title: 25 of them make exactly 50 and pass, 26 make
// 52, which is 2 too many. 50 Latin letters also fit.
test.each([
  ['名'.repeat(30), '短'.repeat(25), undefined],
  ['名'.repeat(31), '', '商品标题最多可输入30字'],
  ['名', '短'.repeat(26), '短标题字数超出了2字符'],
  ['名', 'a'.repeat(50), undefined],
])('the titles %s and %s', (name, short_title, fault) => {
  expect(findLengthFault({ ..._formTpl(), name, short_title }, { name: 30, short: 50 })).toBe(fault)
})

const whole: GoodsForm = { ..._formTpl(), name: '贝果', photos: [{ url: 'a' }], skus: [_skuTpl()] }
const chosen = { categories: 1, channels: 1 }
/**
 * An empty text is no period like 08:00-20:30, so `custom('')` has days but no time.
 */
const custom = (...times: string[]) => ({ sale_time: 1, times: { days: [0, 0, 0, 0, 0, 0, 0], times } })

// Rows with two lacks fix the order of the messages: the name comes before the photos. A picture
// on its way counts as a photo, and is itself reported only after everything else.
test.each<[Partial<GoodsForm>, string?, (Partial<typeof chosen> & { uploading?: number })?]>([
  [{}],
  [{ name: '', photos: [] }, '请填写商品名称'],
  [{}, '请选择店内分类', { categories: 0 }],
  [{ photos: [] }, '请选择商品图片'],
  [{ photos: [], skus: [] }, '请添加售卖规格', { uploading: 1 }],
  [{ photos: [] }, '图片上传中，请稍后再保存', { uploading: 1 }],
  [{}, '图片上传中，请稍后再保存', { uploading: 1 }],
  [{ skus: [{ ..._skuTpl(), status: 2 }] }, '请添加售卖规格'],
  [{}, '请补充销售渠道信息', { channels: 0 }],
  [custom(''), '请选择可售时间'],
  [custom('', '08:00-20:30')],
])('%j lacks %s', (own, fault, { uploading = 0, ...shown } = {}) => {
  expect(findFault({ ...whole, ...own }, { ...chosen, ...shown }, uploading)).toBe(fault)
})
