/*
 * Answers the calls with which a chain's head office controls prices: price rules, rounding, price
 * locks, and the accounts whose new prices need no review. Each route is registered through `set`,
 * which checks for the head office and hands over the merchant's one `controls` object with its
 * `rules`, `locks` and `exempt` lists. Forms are read and checked by `readRule` and `readLock`,
 * and `keep` and `remove` then change the lists in place. Changes that affect prices run inside
 * `reprice`. The remaining routes offer the shops, categories and goods that a rule or lock can be
 * limited to.
 */
import { PRICE_CHANNELS } from '@/lib/const/goods'
import {
  catalogueOf,
  categoryIds,
  controlsOf,
  holds,
  isIn,
  needHeadOffice,
  reprice,
  storesOf,
  type DemoLock,
  type DemoRule,
} from '../goods'
import { found, pageOf, refuse } from '../reply'
import { accessShops } from '../rights'
import type { DemoGoods } from '../seed/goodsCatalogue'
import { area, recordOf, type Call, type Fields } from '../service'
import { onlineName, unboundOf } from '../shops'
import { seconds, stamp } from '../time'
import type { Merchant } from '../world'

/**
 * Splitting an empty text would give one empty id, which the filter drops. So a missing field
 * becomes an empty list, which the callers read as "no choice made".
 */
const ids = (text = '') => text.split(',').filter(Boolean)
/**
 * As texts, because they are compared with the `tag` of a shop.
 */
const platforms = PRICE_CHANNELS.map(({ val }) => String(val))

/** Online shops on the platforms whose prices a head office controls. */
const shopsOn = ({ channels }: Merchant, tags: string[]) =>
  channels.filter(({ tag }) => platforms.includes(tag) && holds(tags, tag))

const namedStores = (merchant: Merchant) =>
  storesOf(merchant).map(({ id, account_name }) => ({ id, account_name: String(account_name) }))

const allCategories = (merchant: Merchant) =>
  catalogueOf(merchant).categories.flatMap((each) => [each, ...each.child])

function categoriesOf(merchant: Merchant, goods: DemoGoods[]) {
  // A set of ids, so a category with many goods is listed once, and in the order of the catalogue.
  const used = new Set(goods.flatMap(categoryIds))
  return allCategories(merchant)
    .filter(({ id }) => used.has(String(id)))
    .map(({ id, name }) => ({ id, name }))
}
/**
 * Without `category_ids` the goods aren't narrowed down.
 */
const goodsIn = (goods: DemoGoods[], category_ids?: string) =>
  goods.filter((each) => isIn(ids(category_ids), each)).map(({ id, name }) => ({ id, name }))

/**
 * Goes through the goods and not through the shops, so goods sold in several of the shops appear
 * once.
 */
const goodsOfShops = (merchant: Merchant, shops: number[]) =>
  catalogueOf(merchant).goods.filter((goods) => shops.some((id) => goods.shops.has(id)))

/** The goods in the online shops that the accounts in `account_id` look after. */
function goodsOfStores({ merchant, fields }: Call) {
  // Without `account_id` no account matches, and the result is empty instead of all goods.
  const stores = merchant.accounts.filter(({ id }) => ids(fields.account_id).includes(String(id)))
  const shops = stores.flatMap((account) => accessShops(merchant, account).map(({ id }) => id))
  // An account looks after physical shops, while goods are linked to online ones. `shop_id` leads
  // from the first to the second.
  const online = merchant.channels.filter(({ shop_id }) => shops.includes(shop_id))
  return goodsOfShops(
    merchant,
    online.map(({ id }) => id),
  )
}

/**
 * Keeps the order in which the ids were chosen and shows a placeholder for those that no longer
 * exist. An empty choice gives an empty text, so callers can add their own wording with `||`.
 */
const namesOf = (rows: { id?: unknown; name: string }[], chosen: string[]) =>
  chosen.map((one) => rows.find(({ id }) => String(id) === one)?.name ?? '已删除').join('、')

/**
 * An empty limit and 0 both mean no limit, so a rule from 0 to 0 has no range.
 */
const hasRange = ({ from_price, to_price }: DemoRule) => !!(Number(from_price) || Number(to_price))

/** What a price rule depends on: 1 the platform alone, 2 categories or goods, 3 a price range, 4 both. */
function kindOf(rule: DemoRule) {
  // For example, a rule with one category and a range from 10 to 20 is of kind 4, without the
  // category of kind 3, and with neither of kind 1.
  const isNarrow = rule.category_ids.length + rule.goods_ids.length > 0
  if (hasRange(rule)) return isNarrow ? 4 : 3
  return isNarrow ? 2 : 1
}

function showRule(merchant: Merchant, rule: DemoRule) {
  const { tags, channel_ids, category_ids, goods_ids, from_price, to_price, rate, price } = rule
  const { goods } = catalogueOf(merchant)
  // Unbound shops are added so that a rule that still names one shows it as unbound and not as
  // deleted.
  const shops = [
    ...merchant.channels.map((shop) => ({ id: shop.id, name: onlineName(merchant, shop) })),
    ...unboundOf(merchant).map(({ id }) => ({ id, name: '已解绑店铺' })),
  ]
  // Empty parts are left out when the text is joined. A rule for all shops from 10 without an
  // upper limit, with a rate of 5 and a price of 2, reads 全部门店，10至不限元，提价5%再加2元. If a rule names
  // goods, these are shown instead of its categories.
  const parts = [
    namesOf(shops, channel_ids) || '全部门店',
    goods_ids.length ? namesOf(goods, goods_ids) : namesOf(allCategories(merchant), category_ids),
    hasRange(rule) && `${from_price || 0}至${to_price || '不限'}元`,
    `提价${Number(rate || 0)}%${Number(price) ? `再加${price}元` : ''}`,
  ]
  return {
    id: rule.id,
    rule_type: channel_ids.length ? '2' : '1',
    content: parts.filter(Boolean).join('，'),
    tag_names: PRICE_CHANNELS.filter(({ val }) => tags.includes(val))
      .map(({ name }) => name)
      .join('、'),
  }
}

/** Stores all fields of the form. The demo service doesn't use them all, but the client needs them to edit the rule. */
function readRule(fields: Fields) {
  // The lists come after the spread and replace the comma-separated texts of the same names.
  const rule = {
    ...recordOf(fields),
    tags: ids(fields.tags),
    channel_ids: ids(fields.channel_ids),
    category_ids: ids(fields.category_ids),
    goods_ids: ids(fields.goods_ids),
  } as Omit<DemoRule, 'id'>
  const { from_price, to_price, rate, price } = rule
  if (!rule.tags.length) throw refuse('请选择渠道')
  if ([from_price, to_price, rate, price].some((amount) => Number(amount || 0) < 0))
    throw refuse('金额和比例不能为负数')
  // The limits are compared only if there is an upper one: from 10 with an empty end is valid,
  // from 20 to 10 is not.
  if (Number(to_price) && Number(from_price) > Number(to_price))
    throw refuse('价格区间的起始价不能大于结束价')
  // One of the two is enough, but a rule with neither would change nothing.
  if (!Number(rate) && !Number(price)) throw refuse('请填写提价比例或金额')
  return rule
}

function readLock(fields: Fields): Omit<DemoLock, 'id'> {
  // Keeps the day and drops the time after the space. `lockInfo` adds the times again, so loading
  // and saving a lock leaves its days unchanged.
  const [start_time = '', end_time = ''] = [fields.start_time, fields.end_time].map(
    (day) => day?.split(' ')[0],
  )
  const account_ids = ids(fields.account_ids)
  if (!account_ids.length) throw refuse('请选择商户')
  if (!start_time || !end_time) throw refuse('请选择开始和结束时间')
  return {
    account_ids,
    category_ids: ids(fields.category_ids),
    goods_ids: ids(fields.goods_ids),
    channel_ids: ids(fields.channel_ids),
    start_time,
    end_time,
  }
}

const withId = <T extends { id: number }>(rows: T[], id?: string) =>
  found(rows.find((row) => String(row.id) === id))

/** Replaces the record with this id. Without an id the record is new and comes first in the list. */
function keep<T extends { id: number }>(
  merchant: Merchant,
  rows: T[],
  id: string | undefined,
  row: Omit<T, 'id'>,
) {
  // A missing id and 0 both mean a new record. `nextId` is shared by rules, locks and exempt
  // accounts, so an id isn't used twice across the three lists.
  const isNew = !Number(id)
  const record = { ...row, id: isNew ? controlsOf(merchant).nextId++ : Number(id) } as T
  // An existing record keeps its place but is replaced as a whole: fields that `row` lacks are
  // lost, so callers must pass a complete record.
  if (isNew) rows.unshift(record)
  else rows[rows.indexOf(withId(rows, id))] = record
}

function remove<T extends { id: number }>(rows: T[], id?: string) {
  // The row has to be found by `withId` first, because `splice` with an index of -1 would remove
  // the last row.
  rows.splice(rows.indexOf(withId(rows, id)), 1)
}

/** What a chain's head office sets up for the prices of its stores. */
export default area(({ goods }) => {
  // The check comes before the controls are fetched, so a store's account can neither read nor
  // change them through these routes.
  const set = (path: string, answer: (call: Call, controls: ReturnType<typeof controlsOf>) => unknown) =>
    goods.post(`/set/${path}/`, (call) => {
      needHeadOffice(call)
      return answer(call, controlsOf(call.merchant))
    })

  // Price rules

  set('priceList', ({ merchant, fields }, { rules }) => {
    const { channel_id, tag, price_type, rule_type } = fields
    // A filter that is missing, or 0 for the two types, lets all rules pass. The last one uses the
    // same split as `showRule`: 2 for rules with chosen shops, 1 for the others.
    const rows = rules.filter(
      (rule) =>
        (!channel_id || holds(rule.channel_ids, channel_id)) &&
        (!tag || rule.tags.includes(tag)) &&
        (!Number(price_type) || kindOf(rule) === Number(price_type)) &&
        (!Number(rule_type) || Number(rule_type) === (rule.channel_ids.length ? 2 : 1)),
    )
    const { data, ...page } = pageOf(rows, fields)
    return { ...page, data: data.map((rule) => showRule(merchant, rule)) }
  })
  set('priceInfo', ({ fields }, { rules }) => withId(rules, fields.id))
  set('priceSave', ({ merchant, fields }, { rules }) => {
    // Read and checked outside `reprice`, so a form that is refused doesn't touch the rules or the
    // prices.
    const rule = readRule(fields)
    reprice(merchant, () => keep(merchant, rules, fields.id, rule))
  })
  set('quantileInfo', (_call, { cents }) => ({ type: cents }))
  set('quantileSave', ({ merchant, fields }, controls) => {
    // The change is passed as a function so that `reprice` itself runs it. Setting `cents`
    // directly would bypass that.
    reprice(merchant, () => (controls.cents = Number(fields.type)))
  })

  // Shops, categories and goods that a rule or lock can apply to

  set('channelList', ({ merchant, fields }) =>
    shopsOn(merchant, ids(fields.tags)).map((shop) => ({ id: shop.id, name: onlineName(merchant, shop) })),
  )
  // The ids become numbers, because `goods.shops` holds numbers and a text would never be found in
  // it.
  const inShop = ({ merchant, fields }: Call) => goodsOfShops(merchant, ids(fields.channel_id).map(Number))
  // This and the next three routes page their rows but send the bare list, without the page
  // details.
  set('shopCategorys', (call) => pageOf(categoriesOf(call.merchant, inShop(call)), call.fields).data)
  set('shopGoods', (call) => pageOf(goodsIn(inShop(call), call.fields.category_ids), call.fields).data)
  set('merCategorys', (call) => pageOf(categoriesOf(call.merchant, goodsOfStores(call)), call.fields).data)
  set('merGoods', (call) => pageOf(goodsIn(goodsOfStores(call), call.fields.category_ids), call.fields).data)
  // Gives the same answer as `userList` below. The two paths differ only in the case of one
  // letter, so neither can stand in for the other.
  set('userlist', ({ merchant }) => namedStores(merchant))

  // Price locks

  set('lockList', ({ merchant, fields }, { locks }) => {
    // Renames `account_name` to `name`, the field that `namesOf` reads.
    const stores = namedStores(merchant).map(({ id, account_name }) => ({ id, name: account_name }))
    const { data, ...page } = pageOf(locks, fields)
    return {
      ...page,
      data: data.map(({ id, account_ids, category_ids, start_time, end_time }) => ({
        id,
        account_names: namesOf(stores, account_ids),
        category_names: namesOf(allCategories(merchant), category_ids) || '全部分类',
        start_date: start_time,
        end_date: end_time,
      })),
    }
  })
  set('lockInfo', ({ fields }, { locks }) => {
    const { start_time, end_time, ...lock } = withId(locks, fields.id)
    // The stored days are widened to full times, so that the last day counts up to its final
    // second.
    return { ...lock, start_time: `${start_time} 00:00:00`, end_time: `${end_time} 23:59:59` }
  })
  set('lockSave', ({ merchant, fields }, { locks }) => keep(merchant, locks, fields.id, readLock(fields)))
  set('lockDelete', ({ fields }, { locks }) => remove(locks, fields.id))

  // Review of new prices

  set('openinfo', (_call, { is_open }) => ({ is_open }))
  // `void` keeps the assigned number out of the answer.
  set('openSave', ({ fields }, controls) => void (controls.is_open = Number(fields.is_open)))

  const nameOf = (merchant: Merchant, account_id: string) =>
    namedStores(merchant).find(({ id }) => String(id) === account_id)?.account_name ?? ''
  set('accountList', ({ merchant, fields }, { exempt }) => {
    // This list gets its page size as `pagesize`, which is copied to the name that `pageOf` is
    // given elsewhere.
    const { data, ...page } = pageOf(exempt, { ...fields, page_size: fields.pagesize })
    return {
      ...page,
      data: data.map((row) => ({ ...row, account_name: nameOf(merchant, row.account_id) || '已删除' })),
    }
  })
  set('accountInfo', ({ merchant, fields }, { exempt }) => {
    const row = withId(exempt, fields.id)
    return { ...row, account_name: nameOf(merchant, row.account_id) }
  })
  set('userList', ({ merchant }) => namedStores(merchant))
  set('accountSave', ({ merchant, account, fields }, { exempt }) => {
    const { id, account_id = '' } = fields
    // An unknown or missing account has no name, so this one check covers both.
    if (!nameOf(merchant, account_id)) throw refuse('请选择子账号')
    // The record being edited doesn't count as its own duplicate. For a new record `id` is
    // undefined and equals no row's id, so each match is refused.
    if (exempt.some((row) => row.account_id === account_id && String(row.id) !== id))
      throw refuse('该账号已免审')
    // `oper_account_name` is the account that makes the change, not the one that is exempt. Name
    // and time are written anew with each save.
    keep(merchant, exempt, id, {
      account_id,
      oper_account_name: String(account.account_name),
      update_date: stamp(seconds()),
    })
  })
  set('accountDelete', ({ fields }, { exempt }) => remove(exempt, fields.id))
})
