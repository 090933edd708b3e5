import { filledOnly, type Entries } from '@/components/goods/property/properties'
import { _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsForm, GoodsSku } from '@/types/goods'
import { arrayUnique } from '@/utils/data'
import { fillTimes } from './goodsRecord'

type Values = Record<string, unknown>

/** Fields that depend on each other: once the user has changed one of them, all are the user's. */
const linked = [
  ['sale_time', 'times'],
  ['weight', 'weight_unit'],
  ['act_stime', 'act_etime'],
]

/** Whether to compare a value field by field. A list of plain values is compared as a text. */
const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' &&
  !!value &&
  !(Array.isArray(value) && value.every((each) => typeof each !== 'object'))

/**
 * Whether two values say the same. The form's pages write numbers and lists as texts, and add fields that are still
 * empty: neither is a change.
 */
function isSame(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (!isRecord(a)) return isRecord(b) ? isSame(b, a) : String(a ?? '') === String(b ?? '')
  if (!isRecord(b) && String(b ?? '')) return false
  const other = isRecord(b) ? b : {}
  for (const field in a) if (!isSame(a[field], other[field])) return false
  for (const field in other) if (!(field in a) && !isSame(undefined, other[field])) return false
  return true
}

const only = <T>(record: Record<string, T> = {}, has: (name: string) => boolean) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => has(name)))

/** What a goods item has on a sales platform: one value, because the properties depend on the category. */
function placeOn(tag: string, { channels, source_cate_map, propertys, skus }: GoodsForm) {
  const filled = (entries?: Entries) => filledOnly(entries ?? {})
  const ofSkus = skus.map((sku, at) => [sku.id || `new${at}`, filled(sku.sale_propertys?.[tag])])
  const category = source_cate_map[tag]?.value
  return [channels.includes(tag), category, filled(propertys[tag]), Object.fromEntries(ofSkus)]
}

/** A SKU's promotion on a sales platform: one value, because a price needs its limits. */
const promotionOn = (tag: string, { act_price, act_quota, act_source_id }: GoodsSku) => ({
  price: act_price[tag],
  quota: act_quota[tag],
  // Once the user has ended a promotion, the same price again means a new one.
  source: act_source_id?.[tag],
})

interface Edit {
  /** The goods item as the user wants it. */
  form: GoodsForm
  /** As it was when the form opened. */
  loaded: GoodsForm
  /** As the service has it now. */
  now: GoodsForm
  /** Whether the user had changed a value in a save that got no answer. */
  isLost: (value: string) => boolean
  /** The platforms to whose shops the user publishes the goods item. */
  published?: string[]
  /** The unit that a SKU's page fills in where none is stored. */
  unit?: string
}

/**
 * What to save: the user's changes, and everything else as the service has it now. `changed` names the values that the
 * user has changed.
 */
export function mergeGoods({ form, loaded, now, isLost, published = [], unit }: Edit) {
  const changed = new Set<string>()
  function isChanged(value: string, differs: boolean) {
    if (!differs && !isLost(value)) return false
    changed.add(value)
    return true
  }
  /** `own` where the user has changed it since `former`, else `latest`. */
  function merge<T extends Values>(own: Values, former: Values, latest: T, place = ''): T {
    const isOwn = (field: string) => {
      const fields = linked.find((each) => each.includes(field)) ?? [field]
      const differs = !fields.every((each) => isSame(own[each], former[each]))
      return isChanged(place + fields[0], differs)
    }
    return { ...latest, ...only(own, isOwn) }
  }

  const tags = arrayUnique(
    [now, form].flatMap(({ channels, source_cate_map }) => [...channels, ...Object.keys(source_cate_map)]),
  )
  /** The platforms that are to be as in the form. */
  const own = new Set(
    tags.filter(
      (tag) =>
        isChanged(`on ${tag}`, !isSame(placeOn(tag, form), placeOn(tag, loaded))) ||
        (published.includes(tag) && !now.channels.includes(tag)),
    ),
  )
  const isOwn = (tag: string) => own.has(tag)
  /** Each platform keeps its place, as the form shows them in this order. */
  const byPlatform = <T>(ofForm: Record<string, T> = {}, latest?: Record<string, T>) =>
    only({ ...latest, ...only(ofForm, isOwn) }, (tag) => !isOwn(tag) || tag in ofForm)
  const categoryOn = (tag: string, { source_cate_map }: GoodsForm) => source_cate_map[tag]?.value
  /** Whether the properties that a colleague has filled in for a new SKU still belong to the platform's category. */
  const fits = (tag: string) => !isOwn(tag) || isSame(categoryOn(tag, form), categoryOn(tag, now))

  const former = new Map(loaded.skus.map((sku) => [String(sku.id), sku]))
  const stored = new Map(
    now.skus.map((sku) => [String(sku.id), { ...sku, sale_propertys: only(sku.sale_propertys, fits) }]),
  )
  const added: GoodsSku[] = []
  for (const [at, sku] of form.skus.entries()) {
    const place = sku.id ? `${sku.id}.` : `new${at}.`
    let { id } = sku
    if (!id) {
      // A save without an answer may have added this SKU, under the name that it had then.
      const isThis = (each: GoodsSku) => !former.has(String(each.id)) && isLost(`${place}as ${each.name}`)
      id = now.skus.find(isThis)?.id
      changed.add(`${place}as ${sku.name}`)
    }
    const latest = stored.get(String(id))
    // A colleague has deleted it.
    if (id && !latest) continue
    const before = former.get(String(id)) ?? _skuTpl()
    // A unit that was only filled in must not undo a colleague's weight.
    const isFilledIn = !before.weight_unit && sku.weight_unit === unit
    const typed = isFilledIn ? { ...sku, weight_unit: '' } : sku
    const { extras, sale_propertys, act_price, act_quota, act_source_id: _ids, ...single } = typed
    const fields = merge(single, before, latest ?? sku, place)
    const isOwnPromotion = (tag: string) =>
      isChanged(`${place}act ${tag}`, !isSame(promotionOn(tag, sku), promotionOn(tag, before)))
    const prices = only(act_price, isOwnPromotion)
    // They may have gone with a promotion that a colleague has ended, but the user's new price needs some.
    const isUndated = Number(fields.act_stime ?? 0) === 0
    const dates = isUndated && Object.keys(prices).length ? sku : fields
    const merged = {
      ...fields,
      weight_unit: fields.weight_unit || sku.weight_unit,
      act_price: { ...fields.act_price, ...prices },
      act_quota: { ...fields.act_quota, ...only(act_quota, isOwnPromotion) },
      act_stime: dates.act_stime,
      act_etime: dates.act_etime,
      extras: merge(extras, before.extras, (latest ?? sku).extras, `${place}extras.`),
      sale_propertys: byPlatform(sale_propertys, latest?.sale_propertys),
    }
    if (!latest) added.push(merged)
    else {
      stored.set(String(id), merged)
      former.set(String(id), before)
    }
  }

  /** What hasn't been merged yet. */
  const rest = ({ skus: _merged, ...goods }: GoodsForm) => ({ ...goods, times: fillTimes(goods.times) })
  const goods: GoodsForm = {
    ...merge(rest(form), rest(loaded), now),
    channels: tags.filter((tag) => (isOwn(tag) ? form : now).channels.includes(tag)),
    source_cate_map: byPlatform(form.source_cate_map, now.source_cate_map),
    propertys: byPlatform(form.propertys, now.propertys),
    tag_id: byPlatform(form.tag_id, now.tag_id),
    skus: [...stored.values(), ...added],
  }
  return { goods, changed }
}
