import dayjs from 'dayjs'
import { CHANNEL_ELEME, CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { Review, ReviewFilterConf, ReviewTag } from '@/types/reviews'
import { allow, type DemoOrder } from './orders'
import { createRandom } from './random'
import { found, refuse } from './reply'
import type { DemoShop } from './seed/channels'
import {
  appealReasons,
  bandOf,
  replyParts,
  seedReviewWork,
  tagIdeas,
  tagTypes,
  templateIdeas,
  templatePrompts,
  type DemoReview,
  type DemoTag,
} from './seed/reviews'
import type { Call, Fields } from './service'
import { ownOnlineShops } from './shops'
import { seconds, stamp } from './time'
import type { Merchant } from './world'

/** A review with the online shop that it is about. */
interface Written {
  review: DemoReview
  shop: DemoShop
}

/** Reviews on all platforms, the newest first. With `channel_id` only those of one online shop. */
function reviewsOf(call: Call): Written[] {
  const asked = Number(call.fields.channel_id) || 0
  const shops = new Map(ownOnlineShops(call).map((shop) => [shop.id, shop]))
  return call.merchant.part(seedReviewWork).reviews.flatMap((review) => {
    const shop = shops.get(review.channel_id)
    return shop && (!asked || asked === shop.id) ? [{ review, shop }] : []
  })
}

/** The reviews on the back end that was called: those of 饿了么 are on the second one. */
const reviewsAt = (call: Call) =>
  reviewsOf(call).filter(({ shop }) => (shop.tag === CHANNEL_ELEME) === (call.root === 'eleme'))

const isIn = ({ content }: DemoReview, { tag }: DemoTag) => content.includes(tag)

/** The filters of the review list, by field. The value 0 shows all reviews. */
const filters: Record<string, (written: Written, value: string, merchant: Merchant) => boolean> = {
  filter_channel: ({ shop }, value) => shop.tag === value,
  filter_time: ({ review }, value) => review.time > seconds() - Number(value) * 24 * 3600,
  is_empty: ({ review }, value) => !review.content === (value === '1'),
  is_reply: ({ review }, value) => !!review.reply === (value === '1'),
  score: ({ review }, value) => bandOf(review.score) === Number(value),
  tag: ({ review }, value, merchant) =>
    merchant.part(seedReviewWork).tags.some((tag) => tag.type === Number(value) && isIn(review, tag)),
}

export const findReviews = (call: Call) =>
  reviewsAt(call).filter((written) =>
    Object.entries(filters).every(([name, test]) => {
      const value = call.fields[name] || '0'
      return value === '0' || test(written, value, call.merchant)
    }),
  )

/** Merchants can't appeal against good reviews. */
const canAppeal = ({ score }: DemoReview) => bandOf(score) !== 5

export function showReview(merchant: Merchant, { review, shop }: Written): Review {
  const { channel_id: _shop, order_id: _order, time, reply, appeal_id = 0, isGone: _gone, ...own } = review
  const tags = merchant.part(seedReviewWork).tags.filter((tag) => isIn(review, tag))
  return {
    ...own,
    channel_tag: shop.tag,
    channel_name: shop.name,
    cdate: stamp(time).slice(0, 16),
    tags: tags.map(({ tag, type, isGood }) => ({
      type: tagTypes[type]!,
      label: tag,
      direction: isGood ? 1 : 0,
    })),
    is_reply: reply ? '1' : '2',
    reply_content: reply?.content ?? '',
    reply_time: reply?.time ?? 0,
    appeal: { appeal_id, could_appeal: canAppeal(review) ? 1 : 0 },
  }
}

/** The customer reviews an order that has arrived. Where staff have switched that on, the service replies at once. */
export function reviewOrder(
  merchant: Merchant,
  order: DemoOrder,
  { score, content }: Pick<DemoReview, 'score' | 'content'>,
) {
  allow(order, '评价', ['done'])
  const work = merchant.part(seedReviewWork)
  if (work.reviews.some(({ order_id }) => order_id === order.id)) throw refuse('顾客已评价该订单')
  const { id: order_id, channel_id, real_name, is_hand } = order
  if (is_hand || !merchant.channels.some(({ id }) => id === channel_id))
    throw refuse('订单不属于线上店铺，不能评价')
  const time = seconds()
  work.reviews.unshift({
    id: work.nextId++,
    order_id,
    channel_id,
    user_name: `${real_name.slice(0, 1)}**`,
    score,
    goods_score: score,
    delivery_score: score,
    time,
    content,
    photos: [],
    ...(work.autoReply.has(channel_id) && { reply: { content: writeReplies([content])[0]!, time } }),
  })
}

/** Publishes a reply to a review, which can't be taken back. */
export function answerReview(call: Call, id: string) {
  const { content = '' } = call.fields
  if (!content.trim()) throw refuse('请输入回复内容')
  const { review } = found(
    reviewsAt(call).find((written) => String(written.review.id) === id),
    '评价不存在',
  )
  if (review.reply) throw refuse('该评价已回复，不能重复回复')
  if (review.isGone) {
    const { reviews } = call.merchant.part(seedReviewWork)
    reviews.splice(reviews.indexOf(review), 1)
    throw refuse('顾客已删除该评价')
  }
  review.reply = { content, time: seconds() }
}

const complaints = /差评|抱歉|晚了|漏发|变形|洒了|头发|太甜|又等|写错|差太多/
const doubts = /中评|一般|有点贵|小了|很淡|中规中矩/

/** Replies that the generator writes for reviews or prompts. Two texts in a row are never alike. */
export function writeReplies(subjects: string[]) {
  const first = createRandom(subjects.join()).int(0, 5)
  return subjects.map((subject, index) => {
    const band = complaints.test(subject) ? 2 : doubts.test(subject) ? 3 : 5
    return replyParts[band].map((texts) => texts[(first + index) % texts.length]).join('')
  })
}

/** Appeals against a review. `images` holds the addresses of the evidence. */
export function appealReview(call: Call, images: string[]) {
  const { channel_review_id, appeal_type = '', content = '' } = call.fields
  const { review } = found(
    reviewsOf(call).find((written) => String(written.review.id) === channel_review_id),
    '评价不存在',
  )
  if (review.appeal_id) throw refuse('已申诉，不可二次申诉')
  if (!canAppeal(review)) throw refuse('此条评论不支持申诉')
  if (!appealReasons.includes(appeal_type)) throw refuse('请选择申诉类型')
  if (content.length < 20) throw refuse('申诉原因不少于20字')
  if (content.length > 200) throw refuse('申诉原因最多200字')
  if (images.length > 3) throw refuse('图片证据最多3张')
  review.appeal_id = call.merchant.part(seedReviewWork).nextId++
}

const option = (value: number | string, name: string) => ({ value, name })
const typeOptions = Object.entries(tagTypes).map(([type, name]) => option(Number(type), name))

/** The options on the review pages. Words that are tags already aren't suggested any more. */
export function filterConf(call: Call): ReviewFilterConf {
  const { tags } = call.merchant.part(seedReviewWork)
  const fresh = (words: string[]) => ({ tags: words.filter((word) => !tags.some(({ tag }) => tag === word)) })
  const bound = ownOnlineShops(call).map(({ tag }) => tag)
  const platforms = Object.keys(CHANNEL_NAME_MAP).filter((tag) => bound.includes(tag))
  const rest = bound.includes(CHANNEL_ELEME) ? '全部（饿了么除外）' : '全部'
  return {
    reviews_fields: {
      source: {
        title: '评价平台',
        text: [option(0, rest), ...platforms.map((tag) => option(tag, CHANNEL_NAME_MAP[tag]!))],
        // Who has shops on 饿了么 alone would begin with an empty list.
        selected: platforms.join() === CHANNEL_ELEME ? CHANNEL_ELEME : 0,
      },
      comment: {
        title: '评价内容',
        text: [option(0, '全部'), option(2, '有内容'), option(1, '无内容')],
        selected: 0,
      },
      reply: {
        title: '回复状态',
        text: [option(0, '全部'), option(2, '未回复'), option(1, '已回复')],
        selected: 0,
      },
      type: {
        title: '评价类型',
        text: [option(0, '全部'), option(5, '好评'), option(3, '中评'), option(2, '差评')],
        selected: 0,
      },
      tag: { title: '评价标签', text: [option(0, '全部'), ...typeOptions], selected: 0 },
      date: {
        title: '评价时间',
        text: [option('7', '近7天'), option('30', '近30天'), option('60', '近60天')],
        selected: '7',
      },
    },
    suggest_templates: templateIdeas.map((templates) => ({ templates })),
    group_review: templatePrompts,
    appeal_reason_type: appealReasons.map((value) => ({ value })),
    type: tagTypes,
    suggest_tags: tagIdeas.map(([good, bad], index) => ({
      value: index + 1,
      upon: fresh(good),
      below: fresh(bad),
    })),
  }
}

export const showTag = (merchant: Merchant, tag: DemoTag): ReviewTag => ({
  id: tag.id,
  tag: tag.tag,
  type_str: tagTypes[tag.type]!,
  direction_str: tag.isGood ? '正面' : '负面',
  number: merchant.part(seedReviewWork).reviews.filter((review) => isIn(review, tag)).length,
})

/** Saves a tag. For new tags the text can hold several, with commas between them. */
export function saveTag(merchant: Merchant, { id, type = '', direction, tag = '' }: Fields) {
  const work = merchant.part(seedReviewWork)
  const known = Number(id)
    ? found(
        work.tags.find((each) => String(each.id) === id),
        '标签不存在',
      )
    : undefined
  if (!tagTypes[type]) throw refuse('请选择标签类型')
  const words = [...new Set((known ? [tag] : tag.split(',')).map((word) => word.trim()).filter(Boolean))]
  if (!words.length) throw refuse('请填写标签名称')
  const taken = work.tags.find((each) => each !== known && words.includes(each.tag))
  if (taken) throw refuse(`标签“${taken.tag}”已存在`)
  const kind = { type: Number(type), isGood: direction === '1' }
  if (known) Object.assign(known, kind, { tag: words[0] })
  else work.tags.unshift(...words.map((word) => ({ id: work.nextId++, tag: word, ...kind })))
}

const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
const rounded = (value: number) => Math.round(value * 100) / 100

/** How each figure of some reviews is calculated. Without reviews an average is NaN. */
const figures: Record<string, { title: string; of: (reviews: DemoReview[]) => number }> = {
  score: { title: '平均星级分', of: (reviews) => mean(reviews.map(({ score }) => score)) },
  total_number: { title: '新增评价数', of: (reviews) => reviews.length },
  good_number: { title: '新增好评数', of: (reviews) => inBand(reviews, 5) },
  middle_number: { title: '新增中评数', of: (reviews) => inBand(reviews, 3) },
  bad_number: { title: '新增差评数', of: (reviews) => inBand(reviews, 2) },
  bad_rate: { title: '新增差评率%', of: (reviews) => (inBand(reviews, 2) / reviews.length) * 100 },
}
const inBand = (reviews: DemoReview[], band: number) =>
  reviews.filter(({ score }) => bandOf(score) === band).length

/** The days that a call names, up to today. */
function readDays({ start_time = '', end_time = '' }: Fields) {
  const [start, end, today] = [dayjs(start_time), dayjs(end_time), dayjs().startOf('day')]
  if (!start.isValid() || !end.isValid() || start.isAfter(end)) throw refuse('日期有误')
  const last = end.isAfter(today) ? today : end
  // "昨日" comes as two days: yesterday, and the day before for the comparison.
  const isYesterday = today.diff(end, 'day') === 1 && end.diff(start, 'day') === 1
  return { start, last, first: isYesterday ? end : start }
}

function reviewsIn(call: Call, from: dayjs.Dayjs, to = from) {
  const [first, last] = [from.startOf('day').unix(), to.endOf('day').unix()]
  return reviewsOf(call)
    .map(({ review }) => review)
    .filter(({ time }) => time >= first && time <= last)
}

/** Each figure of the period, and how much higher it is on the last day than on the day before. */
export function sumReviews(call: Call) {
  const { first, last } = readDays(call.fields)
  const all = reviewsIn(call, first, last)
  const [day, before] = [reviewsIn(call, last), reviewsIn(call, last.subtract(1, 'day'))]
  return Object.entries(figures).map(([type, { title, of }]) => ({
    type,
    title,
    value: rounded(of(all) || 0),
    basis: rounded(of(day) - of(before) || 0),
  }))
}

/** One figure day by day. A day without reviews has no average and is left out. */
export function reviewTrend(call: Call) {
  const { of } = found(figures[call.fields.type ?? ''], '统计项不存在')
  const { start, last } = readDays(call.fields)
  const days = Array.from({ length: Math.max(last.diff(start, 'day') + 1, 0) }, (_, at) =>
    start.add(at, 'day'),
  )
  return days.flatMap((day) => {
    const value = of(reviewsIn(call, day))
    return Number.isNaN(value) ? [] : [[day.format('MM-DD'), rounded(value)]]
  })
}

/** The ten most frequent good tags, then the ten most frequent bad ones. */
export function topTags(call: Call) {
  const { first, last } = readDays(call.fields)
  const reviews = reviewsIn(call, first, last)
  const counted = call.merchant.part(seedReviewWork).tags.map((tag) => ({
    name: tag.tag,
    value: reviews.filter((review) => isIn(review, tag)).length,
    isGood: tag.isGood,
  }))
  return [true, false].map((isGood) =>
    counted
      .filter((tag) => tag.isGood === isGood && tag.value)
      .sort((a, b) => b.value - a.value)
      .slice(0, 10)
      .map(({ name, value }) => ({ name, value })),
  )
}
