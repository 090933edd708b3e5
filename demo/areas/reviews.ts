/*
 * Lists and answers customers' reviews, and keeps the reply templates, tags and automatic replies
 * that go with them. Templates, tags and the set of shops with automatic replies share one record
 * per merchant, reached through `seedReviewWork`. Routes that change several records check the
 * whole input first and write afterwards; the bulk reply is the exception, as it keeps the answers
 * that succeeded. The rules for reviews and tags themselves come from `rules`.
 */
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { AutoReplyGroup, ReplyTemplate } from '@/types/reviews'
import { needStored, withOrigin } from '../files'
import { envelope, found, pageOf, Refusal, refuse } from '../reply'
import * as rules from '../reviews'
import { seedReviewWork } from '../seed/reviews'
import { area, type Call, type Fields } from '../service'
import { onlineName, ownOnlineShops, showOnlineShop } from '../shops'
import type { Merchant } from '../world'

/**
 * Splitting an empty string gives one empty entry, so the filter is what makes empty input an
 * empty list.
 */
const listOf = (text = '') => text.split(',').filter(Boolean)

/** Removes the records with these ids from a list: all of them, or none if one doesn't exist. */
function remove(records: { id: number }[], { id }: Fields, missing: string) {
  // Repeated ids are merged first. With `3,3` the same index would come up twice, and the second
  // splice would remove the next record.
  const places = [...new Set(listOf(id))].map((each) =>
    records.findIndex((record) => String(record.id) === each),
  )
  // Checked before the first removal, which keeps the deletion all or nothing. An empty list of
  // ids is refused too.
  if (!places.length || places.includes(-1)) throw refuse(missing)
  // Works from the highest index down, since a removal shifts what follows. For indexes 1 and 3,
  // removing 1 first would move the other record to 2, and the splice at 3 would miss it.
  for (const place of places.sort((a, b) => b - a)) records.splice(place, 1)
}

const templateWith = (merchant: Merchant, { id }: Fields) =>
  found(
    merchant.part(seedReviewWork).templates.find((each) => String(each.id) === id),
    '模版不存在',
  )

/**
 * Compares as text, so `3` gives the number 3 while `4`, `03` or a missing type is refused.
 */
const bandIn = ({ type }: Fields) =>
  found(
    ([2, 3, 5] as const).find((band) => String(band) === type),
    '请选择评分',
  )

/** Customers' reviews of the merchant's online shops, and the replies of the staff. */
export default area(({ main, orders }, world) => {
  main.any('/reviews/filterConf/', rules.filterConf)
  main.post('/reviews/reviewChannel/', (call) => [
    { name: '全部店铺', value: 0 },
    ...ownOnlineShops(call).map((shop) => ({ name: onlineName(call.merchant, shop), value: shop.id })),
  ])

  orders.get('/reviews/list/', (call) => {
    // Pages first, so that just the rows of this page are converted for display.
    const { data, ...page } = pageOf(rules.findReviews(call), call.fields)
    const rows = data.map((written) => rules.showReview(call.merchant, written))
    return { ...page, data: withOrigin(rows, call.origin) }
  })
  orders.post('/reviews/submit/', (call) => rules.answerReview(call, call.fields.id ?? ''))
  orders.post('/reviews/submitMulti/', (call) => {
    // Merged so that one review isn't answered twice, and so that the count in the message is
    // right.
    const ids = [...new Set(listOf(call.fields.ids))]
    if (!ids.length) throw refuse('请选择要回复的评价')
    if (!call.fields.content?.trim()) throw refuse('请输入回复内容')
    // The filter does the work: it answers the reviews one after another and collects the ids that
    // were refused. Answers already given stay when the call is refused below, which is why that
    // message says the others were answered.
    const failed = ids.filter((id) => !tryAnswer(call, id))
    if (failed.length) throw refuse(`${failed.length}条评价回复失败，其他评价已回复`)
    return envelope({ message: `已回复${ids.length}条评价` })
  })
  function tryAnswer(call: Call, id: string) {
    try {
      rules.answerReview(call, id)
      return true
    } catch (error) {
      // A refusal concerns one review, so the rest can go on. Any other error is passed up and
      // ends the whole call.
      if (error instanceof Refusal) return false
      throw error
    }
  }
  main.post('/reviews/reviewAppealSubmit/', (call) => {
    const images = listOf(call.fields.images)
    // Must come before the appeal, so that one with an unknown image isn't recorded.
    needStored(world, call.origin, images)
    rules.appealReview(call, images)
  })

  main.get('/reviews/template/', ({ merchant, fields }) => {
    // A missing or unreadable type becomes 0, which means no filter.
    const band = Number(fields.type) || 0
    const all = merchant.part(seedReviewWork).templates.filter(({ type }) => !band || type === band)
    // The client sends the page number as `p`, but `pageOf` reads `page`.
    const { data, total } = pageOf(all, { page: fields.p })
    return { data, total: String(total) }
  })
  main.get('/reviews/templateDetail/', ({ merchant, fields }) => templateWith(merchant, fields))
  main.post('/reviews/templateSubmit/', ({ merchant, fields }) => {
    // The template and the band are both looked up before anything is assigned, so a refused band
    // leaves the template unchanged.
    Object.assign(templateWith(merchant, fields), { content: fields.content ?? '', type: bandIn(fields) })
  })
  main.post('/reviews/templateMultiSubmit/', ({ merchant, fields }) => {
    const work = merchant.part(seedReviewWork)
    const type = bandIn(fields)
    const texts = JSON.parse(fields.content_arr || '[]') as string[]
    // One empty text refuses the whole batch, before any id is used up.
    if (!texts.length || texts.some((text) => !text)) throw refuse('请输入添加的内容')
    // The new templates go to the top in the order they were sent. With `nextId` at 10, two texts
    // get 10 and 11, and the next batch starts at 12.
    work.templates.unshift(...texts.map((content): ReplyTemplate => ({ id: work.nextId++, content, type })))
  })
  main.post('/reviews/templateDelete/', ({ merchant, fields }) =>
    remove(merchant.part(seedReviewWork).templates, fields, '模版不存在'),
  )

  main.get('/reviews/tag/', ({ merchant, fields }) => {
    const type = Number(fields.type) || 0
    const all = merchant.part(seedReviewWork).tags.filter((tag) => !type || tag.type === type)
    const { data, total } = pageOf(all, { page: fields.p })
    return { data: data.map((tag) => rules.showTag(merchant, tag)), total }
  })
  main.get('/reviews/tagDetail/', ({ merchant, fields }) => {
    const { id, type, tag, isGood } = found(
      merchant.part(seedReviewWork).tags.find((each) => String(each.id) === fields.id),
      '标签不存在',
    )
    return { id, type, tag, direction: isGood ? '1' : '0' }
  })
  main.post('/reviews/tagSubmit/', ({ merchant, fields }) => rules.saveTag(merchant, fields))
  main.post('/reviews/tagDelete/', ({ merchant, fields }) =>
    remove(merchant.part(seedReviewWork).tags, fields, '标签不存在'),
  )

  /** Online shops with automatic replies on or off, grouped by sales platform. */
  main.post('/reviews/setting/', (call) => {
    const { autoReply } = call.merchant.part(seedReviewWork)
    const groups: Record<string, AutoReplyGroup> = {}
    for (const shop of ownOnlineShops(call)) {
      // The first shop of a platform creates its group; later ones find it. Platforms without a
      // shop therefore don't appear.
      const group = (groups[shop.tag] ??= { name: CHANNEL_NAME_MAP[shop.tag]!, number: 0, list: [] })
      const { id, name, category_name } = showOnlineShop(call.merchant, shop)
      group.list!.push({ id, name, category_name, auto_reply: autoReply.has(shop.id) ? 1 : 0 })
      group.number += 1
    }
    return groups
  })
  main.post('/reviews/autoReplySwitch/', (call) => {
    const { autoReply } = call.merchant.part(seedReviewWork)
    // Text that isn't a number becomes NaN, which matches no known shop and is refused below.
    const ids = listOf(call.fields.ids).map(Number)
    const known = ownOnlineShops(call).map(({ id }) => id)
    // All ids are checked before the first change, so one foreign id leaves every switch as it
    // was.
    if (!ids.length || ids.some((id) => !known.includes(id))) throw refuse('店铺不存在')
    for (const id of ids) {
      // Any status other than `1` switches off. Repeating a call changes nothing more.
      if (call.fields.status === '1') autoReply.add(id)
      else autoReply.delete(id)
    }
  })

  main.get('/reviews/summary/', rules.sumReviews)
  main.get('/reviews/report/', rules.reviewTrend)
  main.get('/reviews/top/', rules.topTags)
})
