/*
 * Checks the review pages' demo back end from the outside: requests go through `$api` just as the
 * app sends them, and the results are read back through further requests. Where a test needs facts
 * that no response tells, it looks into `merchant.part(seedReviewWork)`, the same store that the
 * request handlers read and change. A refusal arrives as a rejected call whose message is
 * compared. The steps within a test build on each other, so their order matters.
 */
import dayjs from 'dayjs'
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { API_ELEME } from '@/config/settings'
import type { AutoReplyGroup, Review, ReviewFilterConf, ReviewTag } from '@/types/reviews'
import { seedReviewWork } from './seed/reviews'
import { signIn, startDemo } from './testing'
import type { Merchant } from './world'

const get = async <T>(path: string, fields: Fields = {}, root = '') =>
  (await $api.call<T>(`${root}/reviews/${path}/`, fields, 'get')).data!
const post = <T>(path: string, fields: Fields = {}, root = '') =>
  $api.call<T>(`${root}/reviews/${path}/`, fields)

interface Page<T> {
  data: T[]
  total: number
}
/**
 * The caller's fields are spread last and so win over the defaults. The 100 rows a page are there
 * so that `data` can be searched as if it were the whole list.
 */
const list = (fields: Fields = {}, root = '') =>
  get<Page<Review>>('list', { filter_time: 60, page_size: 100, ...fields }, root)

let merchant: Merchant
// The tests answer, appeal against and even replace reviews, so each one needs a demo of its own.
beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

test('a batch answers all that it can, tells how many it could not, and nobody is answered twice', async () => {
  const { data: open } = await list({ is_reply: 2 })
  // A review that its customer has deleted still stands in the list. Only the attempt to answer it
  // takes it out.
  const gone = merchant.part(seedReviewWork).reviews.find(({ isGone }) => isGone)!
  const ids = open.map(({ id }) => id)
  expect(ids.length).toBeGreaterThan(11)
  expect(ids).toContain(gone.id)

  // A single space passes for a filled field until it is trimmed. This refusal must change
  // nothing, as the next batch sends the same ids and expects just one failure.
  await expect(post('submitMulti', { ids: ids.join(), content: ' ' })).rejects.toMatchObject({
    message: '请输入回复内容',
  })
  await expect(post('submitMulti', { ids: ids.join(), content: '谢谢' })).rejects.toMatchObject({
    message: '1条评价回复失败，其他评价已回复',
  })
  // Nothing is left open for two reasons: the answered reviews have a reply now, and the deleted
  // one was removed when its reply failed.
  expect((await list({ is_reply: 2 })).total).toBe(0)
  expect((await list()).data.find(({ id }) => id === ids[0])).toMatchObject({
    is_reply: '1',
    reply_content: '谢谢',
  })
  await expect(post('submit', { id: ids[0]!, content: '再次感谢' })).rejects.toMatchObject({
    message: '该评价已回复，不能重复回复',
  })
})

test('a review is answered where it lives, by who works for its shop', async () => {
  const { data } = await list({ is_reply: 2, filter_channel: 'eleme' }, API_ELEME)
  const review = data[0]!
  const reply = { id: review.id, content: '谢谢' }
  expect(new Set(data.map(({ channel_tag }) => channel_tag))).toEqual(new Set(['eleme']))
  expect((await list()).data.filter(({ channel_tag }) => channel_tag === 'eleme')).toEqual([])
  // The id exists, but on the other back end. A review is looked up only among those of the root
  // that was called, so this is the same refusal as for an unknown id.
  await expect(post('submit', reply)).rejects.toMatchObject({ message: '评价不存在' })

  await signIn('demo2')
  await expect(post('submit', reply, API_ELEME)).rejects.toMatchObject({ message: '评价不存在' })
  await signIn('dianyuan')
  const own = merchant.channels.filter(({ shop_id }) => shop_id === 301)
  const seen = (await list()).data
  expect(seen.length).toBeGreaterThan(0)
  expect(new Set(seen.map(({ channel_name }) => channel_name))).toEqual(new Set(own.map(({ name }) => name)))
  await signIn()
  // This goes through only because the two refusals above left the review without a reply.
  await post('submit', reply, API_ELEME)
})

test('an appeal needs a reason, evidence that was uploaded, and is made once', async () => {
  const { data } = await list({ score: 2, is_reply: 1 })
  const review = data.find(({ appeal }) => !appeal!.appeal_id)!
  // The form is valid as it stands: its content has 22 characters, and 20 are the least.
  const form = {
    channel_review_id: review.id,
    appeal_type: '恶意差评',
    content: '该顾客没有在本店下过单，评价内容与订单无关。',
    images: '',
  }
  // Each row spoils one field of the valid form, so that a refusal can only come from the rule it
  // names. The same review serves again and again because a refused appeal leaves no `appeal_id`.
  const refusals: [own: Fields, message: string][] = [
    [{ content: '不是真的' }, '申诉原因不少于20字'],
    [{ appeal_type: '' }, '请选择申诉类型'],
    [{ images: 'blob:http://phone/1' }, '图片未上传成功，请重新上传'],
    [{ channel_review_id: (await list({ score: 5 })).data[0]!.id }, '此条评论不支持申诉'],
  ]
  for (const [own, message] of refusals) {
    await expect(post('reviewAppealSubmit', { ...form, ...own })).rejects.toMatchObject({ message })
  }
  await post('reviewAppealSubmit', form)
  await expect(post('reviewAppealSubmit', form)).rejects.toMatchObject({ message: '已申诉，不可二次申诉' })
  expect((await list()).data.find(({ id }) => id === review.id)!.appeal!.appeal_id).toBeGreaterThan(0)
})

test('figures are those of the reviews; yesterday is compared with the day before', async () => {
  const { reviews } = merchant.part(seedReviewWork)
  const day = (ago: number) => dayjs().startOf('day').subtract(ago, 'day')
  const scores: [ago: number, score: number][] = [
    [0, 1],
    [1, 5],
    [1, 2],
    [1, 5],
    [2, 3],
  ]
  const written = scores.map(([ago, score], index) => ({
    ...reviews[index]!,
    score,
    time: day(ago).unix(),
    content: ago === 1 ? '好吃' : '太甜',
  }))
  // The array is refilled in place, since the handlers hold on to this very array. A new one would
  // leave them with the seeded reviews.
  reviews.splice(0, reviews.length, ...written)
  // Both arguments count days back from today, so `from` is the larger one and a negative `to`
  // lies in the future.
  const period = (from: number, to: number) => ({
    channel_id: 0,
    start_time: day(from).format('YYYY-MM-DD'),
    end_time: day(to).format('YYYY-MM-DD'),
  })
  const figure = async (type: string, fields: Fields) =>
    (await get<{ type: string; value: number; basis: number }[]>('summary', fields)).find(
      (each) => each.type === type,
    )

  const yesterday = period(2, 1)
  // Two days ending yesterday are read as yesterday alone. Its scores 5, 2 and 5 have the mean 4,
  // and the day before has 3, hence a basis of 1.
  expect(await figure('score', yesterday)).toMatchObject({ value: 4, basis: 1 })
  expect(await figure('total_number', yesterday)).toMatchObject({ value: 3, basis: 2 })
  // One bad review of three makes 33.33, against none on the day before.
  expect(await figure('bad_rate', yesterday)).toMatchObject({ value: 33.33, basis: 33.33 })
  expect(await get('top', yesterday)).toEqual([[{ name: '好吃', value: 3 }], []])

  // This period ends after today, as "this month" does.
  const month = period(4, -5)
  // The end is cut to today, so the basis compares today's one review with yesterday's three: 1 -
  // 3 = -2.
  expect(await figure('total_number', month)).toMatchObject({ value: 5, basis: -2 })
  const trend = await get<[string, number][]>('report', { ...month, type: 'total_number' })
  expect(trend.map(([, value]) => value)).toEqual([0, 0, 1, 3, 1])
  const averages = await get<[string, number][]>('report', { ...month, type: 'score' })
  // A count of nothing is 0, but a mean of nothing is no number, so the two empty days are missing
  // here.
  expect(averages.map(([, value]) => value)).toEqual([3, 4, 1])
})

test('templates, tags and automatic replies show on the next screen as they were saved', async () => {
  const templates = (type: number) =>
    get<Page<{ id: number; content: string }>>('template', { type, p: 1 }).then(({ data }) => data)
  await post('templateMultiSubmit', { type: 3, content_arr: JSON.stringify(['一', '二']) })
  const [first, second] = await templates(3)
  await post('templateSubmit', { id: first!.id, type: 2, content: '改' })
  expect((await templates(2))[0]).toMatchObject({ id: first!.id, content: '改' })
  await post('templateDelete', { id: [first!.id, second!.id].join() })
  expect((await templates(0)).map(({ id }) => id)).not.toContain(first!.id)

  const conf = await get<ReviewFilterConf>('filterConf')
  const idea = conf.suggest_tags![0]!.upon!.tags![0]!
  // The text of a new tag is split at commas, so this saves two tags. They go to the front in the
  // order written, which is why the first row below is 蛋糕.
  await post('tagSubmit', { id: 0, type: 1, direction: 1, tag: `蛋糕,${idea}` })
  const [tag] = (await get<Page<ReviewTag>>('tag', { type: 0, p: 1 })).data
  const hits = merchant.part(seedReviewWork).reviews.filter(({ content }) => content.includes('蛋糕'))
  expect(tag).toMatchObject({ tag: '蛋糕', direction_str: '正面', number: hits.length })
  // The piece after the comma is empty and dropped. The word left is refused although type and
  // direction differ, because a tag's text must be unique among all tags.
  await expect(post('tagSubmit', { id: 0, type: 2, direction: 0, tag: `${idea},` })).rejects.toMatchObject({
    message: `标签“${idea}”已存在`,
  })

  const groups = async () => Object.values((await post<Record<string, AutoReplyGroup>>('setting')).data!)
  const [shop] = (await groups())[0]!.list!
  await post('autoReplySwitch', { status: 1, ids: String(shop!.id) })
  expect((await groups())[0]!.list![0]).toMatchObject({ id: shop!.id, auto_reply: 1 })
})
