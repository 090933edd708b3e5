/*
 * Answers the calls of the goods catalogue: lists and counts by tab and category, changes of
 * single or several goods, merging, prices, and the goods form. Lists start from `goodsBehind`,
 * which picks the goods that the account may see, and `listed` then cuts out a page and dresses it
 * for the client. Changes first fetch the goods with `goodsWith`, check rights and price locks,
 * and then alter the stored objects in place. The form is loaded by `/goods/detail/` and comes
 * back through `readGoods` and `saveGoods`, which merges it with what others have saved meanwhile.
 * The catalogue and the products of the online shops are separate lists linked by `relate_id` and
 * by each goods' `shops`, so deleting and merging must update both.
 */
import type { GoodsCategory, GoodsForm, GoodsSku } from '@/types/goods'
import { takeOff } from '../channelGoods'
import { keepFile, withOrigin } from '../files'
import {
  addGoods,
  askForPrices,
  catalogueOf,
  categoryIds,
  controlsOf,
  goodsWith,
  handIn,
  isHeadOffice,
  isIn,
  isLocked,
  keepBack,
  needRight,
  needUnlocked,
  note,
  powerOf,
  priceTrend,
  productsOf,
  publish,
  removeGoods,
  rename,
  setShelf,
  shopsInGroup,
  shopWithId,
  showGoods,
  skusFor,
  storedSku,
} from '../goods'
import { found, pageOf, refuse } from '../reply'
import { UNFILED, type DemoCategory, type DemoGoods } from '../seed/goodsCatalogue'
import { platformCategories } from '../seed/goodsProperty'
import { area, recordOf, type Call } from '../service'

/** The tabs of the goods catalogue. `filter` is the code that the client sends. */
const tabs: { title: string; filter: number; isPriced?: boolean; has: (goods: DemoGoods) => boolean }[] = [
  { title: '全部', filter: 0, has: () => true },
  { title: '售卖中', filter: 1, has: ({ sale_status }) => sale_status === 1 },
  { title: '已下架', filter: 2, has: ({ sale_status }) => sale_status === 0 },
  { title: '待确认', filter: 3, has: ({ status }) => status === '-5' },
  { title: '已忽略', filter: 4, has: ({ isIgnored }) => isIgnored },
  { title: '未同步', filter: 5, has: ({ shops }) => !shops.size },
  { title: '待提交', filter: 8, isPriced: true, has: ({ price_status }) => price_status === '4' },
  { title: '审核中', filter: 9, isPriced: true, has: ({ price_status }) => price_status === '1' },
  { title: '审核拒绝', filter: 10, isPriced: true, has: ({ price_status }) => price_status === '3' },
]
/**
 * Must equal the `filter` of the tab for ignored goods above, since `goodsBehind` hides ignored
 * goods from the other tabs by this number.
 */
const TAB_IGNORED = 4

/** The goods of a tab and category, without those that are sold only outside the account's shop group. */
function goodsBehind(call: Call, filter: number, category?: string) {
  controlsOf(call.merchant)
  const tab = found(tabs.find((each) => each.filter === filter))
  // The id 0 belongs to the "all goods" entry of the category tree. Like a missing category it
  // gives an empty list, which means no limit by category.
  const categories = Number(category) ? [category!] : []
  const group = new Set(shopsInGroup(call).map(({ id }) => id))
  // Goods that are in no shop yet belong to nobody's group in particular and stay visible. Without
  // the first condition the tab for unsynchronised goods would be empty.
  const isHere = ({ shops }: DemoGoods) => !shops.size || [...shops].some((id) => group.has(id))
  return catalogueOf(call.merchant).goods.filter(
    (goods) =>
      (filter === TAB_IGNORED || !goods.isIgnored) &&
      tab.has(goods) &&
      isIn(categories, goods) &&
      isHere(goods),
  )
}

const listed = (call: Call, goods: DemoGoods[], size = 20) => {
  // Cuts out the page first, so that `showGoods` runs for the goods on that page and not for the
  // whole list.
  const { data, ...page } = pageOf(goods, call.fields, size)
  return { ...page, data: data.map((each) => showGoods(call, each)) }
}

/** Whether two names are much alike: at least half of their pairs of neighbouring characters are the same. */
function isAlike(a: string, b: string) {
  // Text in brackets doesn't count, as in a portion or flavour note. Each character is joined with
  // the next one, and the last, which has no neighbour, is cut off: 牛肉面 gives 牛肉 and 肉面.
  const pairs = (name: string) =>
    new Set(
      [...name.replace(/[（【].*?[）】]/g, '')]
        .map((char, at, all) => char + (all[at + 1] ?? ''))
        .slice(0, -1),
    )
  const [first, second] = [pairs(a), pairs(b)]
  const same = [...first].filter((pair) => second.has(pair)).length
  // Measured against the longer name: 红烧牛肉面 has 4 pairs and 牛肉面 has 2, both of them shared, so 2 *
  // 2 >= 4 and the names are alike. With one more character in the longer name they would no
  // longer be.
  return same * 2 >= Math.max(first.size, second.size)
}

/**
 * The form while it is being read: the values are unknown because some are still texts and others
 * already parsed.
 */
type Sent = Partial<Record<keyof GoodsForm, unknown>>
/**
 * Fields that arrive as JSON texts. `base_skus` isn't among them and stays a text until
 * `saveGoods` parses it.
 */
const jsonFields = [
  'tag_id',
  'channels',
  'category_list',
  'skus',
  'propertys',
  'photos',
  'times',
  'source_cate_map',
]

/** The fields of the goods form, JSON texts parsed. Leaves out those that say where to publish the goods. */
function readGoods({ merchant, fields: sent, origin }: Call) {
  // `targets` and `save_status` are orders for this one call. Left in the record, they would be
  // stored with the goods.
  const { targets: _targets, save_status: _save, ...fields } = recordOf(sent)
  const record: Sent = { ...fields }
  // A missing or empty field is parsed from `""` and becomes an empty text. The server's own
  // origin is cut from file addresses, so that stored goods don't depend on the host under which
  // the demo runs.
  for (const name of jsonFields)
    record[name] = JSON.parse((fields[name] || '""').replaceAll(`"${origin}/demo/`, '"/demo/'))
  // Leaves out categories that another phone has deleted while the form was open.
  const standing = catalogueOf(merchant).categories.flatMap((each) => [each, ...each.child])
  const isStanding = (id: string) => standing.some((each) => String(each.id) === id)
  // Without a category the split gives one empty text, which matches no category, so the result is
  // empty again.
  record.category_id = (fields.category_id ?? '').split(',').filter(isStanding).join()
  record.sale_time = Number(fields.sale_time)
  return record as unknown as GoodsForm
}

/**
 * Each path from the first to the third level, so that a guess by the name of the last level knows
 * its parents too.
 */
const places = platformCategories.flatMap((first) =>
  first.children.flatMap((second) => second.children.map((third) => [first, second, third])),
)
/**
 * The last platform category serves as the fallback, as a path with a single level.
 */
const elsewhere = [platformCategories.at(-1)!]

/** The platforms that sell a goods, and its category on each: as set in the goods form, otherwise guessed. */
function soldOn({ merchant }: Call, { name, shops, channels, source_cate_map }: DemoGoods) {
  // Channels chosen in the form win, together with their categories. The guess below is for goods
  // that have none.
  if (channels.length) return { channels, source_cate_map }
  // Takes the first path whose last level occurs in the goods' name, so the order of
  // `platformCategories` decides between several matches.
  const path = places.find(([, , leaf]) => name.includes(leaf!.name)) ?? elsewhere
  const choice = { name: path.map((each) => each.name).join(' -> '), value: path.map(({ id }) => id).join() }
  // Two shops on the same platform share a tag, and the set keeps it once.
  const tags = [...new Set(merchant.channels.filter(({ id }) => shops.has(id)).map(({ tag }) => tag))]
  return { channels: tags, source_cate_map: Object.fromEntries(tags.map((tag) => [tag, choice])) }
}

/** Saves the goods form. New prices of a chain's store may have to wait for the head office's approval. */
function saveGoods(call: Call) {
  const { merchant, fields } = call
  // `price_status` is kept out of `record`, since `Object.assign` below would otherwise overwrite
  // the state of the approval with what the client sent. The end of this function acts on it
  // instead.
  const { id, skus: sent, base_skus: base, price_status: _status, ...record } = readGoods(call)
  if (!record.name) throw refuse('请填写商品名称')
  // The form also sends SKUs that are switched off. They don't get into `meant`, and because they
  // were sent they don't count as `others` either, so saving removes them.
  const skus = sent.filter(({ status }) => Number(status) === 1)
  if (!skus.length) throw refuse('请添加售卖规格')
  const thumb = record.photos[0]?.url ?? ''

  // A missing id and 0 both mean new goods. They need one right for the whole, while a change
  // below asks for a right for each kind of change.
  if (!Number(id)) {
    needRight(call, 'power_goods')
    const goods = addGoods(merchant, { ...record, thumb, skus: skus as DemoGoods['skus'] })
    note(call, goods, '创建')
    return goods
  }

  const [goods] = goodsWith(call, String(id)) as [DemoGoods]
  needUnlocked(call, goods)
  if (record.name !== goods.name) needRight(call, 'power_name')
  // Compares the addresses in their order, so moving a picture to another place needs the right as
  // well.
  const picturesOf = ({ photos }: GoodsForm) => photos.map(({ url }) => url).join()
  if (picturesOf(record as GoodsForm) !== picturesOf(goods)) needRight(call, 'power_pic')
  const byId = <Sku extends GoodsSku>(list: Sku[]) => new Map(list.map((sku) => [String(sku.id), sku]))
  // Ids become texts on both sides, because those from the form may be texts while the stored ones
  // are numbers.
  const known = byId(goods.skus)
  // The SKUs as the form loaded them: prices and SKUs that somebody else has changed since then stay changed.
  const loaded = byId(JSON.parse(String(base || '[]')) as GoodsSku[])
  // Keeps SKUs that are still stored and SKUs that are new in this form. One that the form had
  // loaded but that is no longer stored was deleted by somebody else meanwhile, and must not come
  // back.
  const meant = skus.filter(({ id }) => known.has(String(id)) || !loaded.has(String(id)))
  // SKUs that the form didn't send at all, such as those added by somebody else while it was open.
  // They survive the save.
  const others = goods.skus.filter(({ id }) => !byId(sent).has(String(id)))
  if (meant.some(({ id }) => !known.has(String(id)))) needRight(call, 'power_skus')
  const prices = new Map<number, string>()
  for (const { id, price } of meant) {
    const stored = known.get(String(id))
    // A price counts as changed when it differs from the one that the form loaded, not from the
    // stored one. If the form loaded 10, somebody else set 12, and the form still sends 10,
    // nothing is asked for and 12 stays. Comparing as numbers makes "10" and "10.0" equal.
    if (stored && Number(price) !== Number(loaded.get(String(id))?.price ?? stored.price))
      prices.set(stored.id, String(price))
  }
  // Has to run before `kept` is built: that copies prices from the stored SKUs, so a price that
  // takes effect at once must be there by then.
  if (prices.size) askForPrices(call, goods, prices)
  // New SKUs count on from the highest id of the goods: after 7 come 8 and 9. `others` is included
  // in that maximum, so no id is given twice.
  let next = Math.max(...goods.skus.map((sku) => sku.id))
  const kept = meant.map((sku) => {
    const stored = known.get(String(sku.id))
    // A new SKU has no earlier price that could stay valid, so the sent one is used at once and is
    // its `origin_price`, too.
    if (!stored) return storedSku({ ...sku, origin_price: sku.price }, ++next)
    // Keeps the prices that are valid now: a store's new prices may have to wait for approval.
    const { id, price, origin_price, act_source_id } = stored
    return storedSku({ ...sku, price, origin_price }, id, act_source_id)
  })
  // Must come before `Object.assign`, after which the old name is gone and the comparison would
  // never see a change.
  if (record.name !== goods.name) rename(merchant, goods, record.name)
  // Who saves imported goods has seen and completed them: they are confirmed.
  Object.assign(goods, record, { thumb, skus: [...kept, ...others], status: '1' })
  note(call, goods, '编辑')
  // The client states what should happen to the new prices: 1 hands them in, 4 holds them back.
  // Both run after the form has been stored, so they work on the saved goods.
  if (fields.price_status === '1') handIn(call, goods)
  if (fields.price_status === '4') keepBack(call, goods)
  return goods
}

export default area(({ goods: service }, world) => {
  service.post('/quote/power/', powerOf)
  service.post('/upload/image/', (call) => keepFile(world, call))

  // Calls that list goods

  const categoryTree = (call: Call, has: (goods: DemoGoods) => boolean = () => true) => {
    // Counted by category id as text. A goods in two categories counts in both, so the numbers can
    // add up to more than there are goods.
    const counts = new Map<string, number>()
    for (const id of goodsBehind(call, 0).filter(has).flatMap(categoryIds))
      counts.set(id, (counts.get(id) ?? 0) + 1)
    const isStore = !isHeadOffice(call)
    // The entry with id 0 stands for all goods and comes first. `/category/config/` relies on this
    // place when it drops it with `slice(1)`.
    return [
      { parent: { id: 0, name: '全部商品', goods_num: 0 } },
      ...catalogueOf(call.merchant).categories.map((parent): GoodsCategory => {
        const { id: parent_id, child, isOffice } = parent
        // Subcategories take `isOffice` from their parent. The flag is 1 only for a store looking
        // at a category of the head office, not for the head office itself.
        const show = ({ id, name }: DemoCategory) => ({
          id,
          name,
          goods_num: counts.get(String(id)) ?? 0,
          is_super_relate: isOffice && isStore ? 1 : 0,
        })
        // For a category without subcategories the spread adds nothing, so the key `child` is
        // absent instead of an empty list.
        return {
          parent: show(parent),
          ...(child.length && { child: child.map((each) => ({ ...show(each), parent_id })) }),
        }
      }),
    ]
  }
  service.any('/category/list/', (call) => categoryTree(call))

  // The tabs about price approval are shown to accounts with one of the two price powers. The
  // number on a tab comes from the same function as its list, so the two agree.
  service.post('/goods/summary/', (call) =>
    tabs
      .filter(({ isPriced }) => !isPriced || powerOf(call).isSuperPrice || powerOf(call).isSuper === '1')
      .map(({ title, filter }) => ({
        title,
        filter,
        val: goodsBehind(call, filter, call.fields.category).length,
      })),
  )
  service.post('/goods/list/', (call) =>
    listed(call, goodsBehind(call, Number(call.fields.filter) || 0, call.fields.category)),
  )
  service.post('/goods/search/', (call) => {
    const keyword = (call.fields.keyword ?? '').trim()
    // A name may contain the keyword anywhere, but a SKU code has to match in full. An empty
    // keyword is part of any name and so finds all goods.
    const has = ({ name, skus }: DemoGoods) =>
      name.includes(keyword) || skus.some(({ code }) => code === keyword)
    return listed(call, goodsBehind(call, 0).filter(has))
  })
  service.post('/goods/searchByUpc/', (call) => {
    // The first check keeps goods without a barcode from matching a call that sends none. Unlike
    // the search above, the answer is the bare list without page details.
    const has = ({ skus }: DemoGoods) => skus.some(({ upc }) => upc && upc === call.fields.upc)
    return listed(call, goodsBehind(call, 0).filter(has)).data
  })

  // Calls that change goods

  service.post('/goods/status/', (call) => {
    const { merchant, fields } = call
    const status = Number(fields.status)
    // Products of online shops are sent as "id#source_id", goods of the catalogue as plain ids.
    // One mark in the text decides for the whole call, so the two kinds can't be mixed.
    const isProduct = fields.ids?.includes('#')
    if (!isProduct) {
      const goods = goodsWith(call, fields.ids)
      // A loop of its own, so that one locked goods refuses the call before any other has changed
      // its shelf.
      for (const each of goods) needUnlocked(call, each)
      for (const each of goods) {
        setShelf(merchant, each, status)
        note(call, each, status ? '上架' : '下架')
      }
      return
    }
    for (const key of fields.ids!.split(',')) {
      const products = merchant.channels.flatMap(({ id }) => productsOf(merchant, id))
      const product = products.find(({ id, source_id }) => `${id}#${source_id}` === key)
      found(product, '商品不存在').sale_status = status
    }
  })
  service.post('/goods/rstatus/', (call) => {
    for (const goods of goodsWith(call, call.fields.ids)) {
      goods.isIgnored = true
      note(call, goods, '忽略')
    }
  })
  service.post('/goods/rollback/', (call) => {
    for (const goods of goodsWith(call, call.fields.ids)) {
      goods.isIgnored = false
      note(call, goods, '恢复')
    }
  })
  service.post('/goods/thumb/', (call) => {
    needRight(call, 'power_pic')
    const [goods] = goodsWith(call, call.fields.goodsId) as [DemoGoods]
    const url = found(call.fields.picUrl || undefined, '请选择图片')
    goods.thumb = url
    // Replaces the first picture and keeps the rest. `saveGoods` takes `thumb` from the first
    // photo, so the next save would undo the change if only `thumb` were set.
    goods.photos = [{ url }, ...goods.photos.slice(1)]
  })
  /** The ids can be those of goods in the catalogue and of products in online shops. */
  service.post('/goods/deletes/', (call) => {
    const { merchant, fields } = call
    needRight(call, 'power_del')
    const ids = new Set(fields.ids?.split(','))
    const isGone = ({ id }: { id: number }) => ids.has(String(id))
    const goods = catalogueOf(merchant).goods.filter(isGone)
    // One list per shop, in the order of `merchant.channels`. The loops below depend on this when
    // they use `shops[at]`.
    const shops = merchant.channels.map(({ id }) => productsOf(merchant, id))
    const products = shops.flat().filter(isGone)
    // An id that matches nothing leaves the sum too small: 3 ids with 1 goods and 1 product found
    // are refused, before anything is removed.
    if (goods.length + products.length < ids.size) throw refuse('商品不存在')
    for (const each of goods) needUnlocked(call, each)
    removeGoods(merchant, goods)
    // Goods that stay in the catalogue forget the shops in which their product is deleted. This
    // reads the deleted products from the shop lists and so has to come before they are emptied
    // below. `own` is missing when the goods itself has just been removed.
    for (const { relate_id } of products) {
      const own = catalogueOf(merchant).goods.find(({ id }) => id === relate_id)
      for (const [at, shop] of merchant.channels.entries())
        if (shops[at]!.some((each) => isGone(each) && each.relate_id === relate_id))
          own?.shops.delete(shop.id)
    }
    for (const [at, { id }] of merchant.channels.entries()) {
      const list = shops[at]!
      takeOff(merchant, id, list.filter(isGone))
      // Rewrites the list in place, because a new array would leave the shop's own list unchanged.
      // `takeOff` gets the products before they vanish from it.
      list.splice(0, list.length, ...list.filter((each) => !isGone(each)))
    }
  })

  // Calls that find and merge goods that are alike

  const alike = (call: Call, id?: string) => {
    // Looked up once here, and the function returned then compares each goods with it.
    const [main] = goodsWith(call, id) as [DemoGoods]
    return (goods: DemoGoods) => goods !== main && isAlike(goods.name, main.name)
  }
  service.get('/import/category/', (call) => ({
    data: categoryTree(call, alike(call, call.fields.goods_id)),
  }))
  service.post('/import/list/', (call) => {
    const { goods_id, keyword = '', category } = call.fields
    // A keyword replaces the test for likeness, so that goods with quite different names can be
    // merged, too.
    const isCandidate = keyword ? ({ name }: DemoGoods) => name.includes(keyword) : alike(call, goods_id)
    const goods = goodsBehind(call, 0, category).filter(
      (each) => String(each.id) !== goods_id && isCandidate(each) && !isLocked(call, each),
    )
    return listed(call, goods, 50)
  })
  service.post('/goods/merge/', (call) => {
    const { merchant, fields } = call
    const [main, ...others] = goodsWith(call, fields.goods) as [DemoGoods, ...DemoGoods[]]
    if (!others.length) throw refuse('请选择要合并的商品')
    for (const goods of [main, ...others]) needUnlocked(call, goods)
    // A SKU without a name takes that of its goods, since after the merge the goods' name no
    // longer tells it apart from the others.
    const named = (goods: DemoGoods) => goods.skus.map((sku) => ({ ...sku, name: sku.name || goods.name }))
    let next = Math.max(...main.skus.map(({ id }) => id))
    // SKUs from the other goods get new ids, because ids are counted per goods and could clash: if
    // the highest id of `main` is 3, they get 4, 5 and so on.
    main.skus = [...named(main), ...others.flatMap(named).map((sku) => ({ ...sku, id: ++next }))]
    // Online products of the merged goods must point to `main` before those goods are removed, or
    // they would refer to goods that no longer exist.
    for (const products of merchant.channels.map(({ id }) => productsOf(merchant, id)))
      for (const product of products)
        if (others.some(({ id }) => id === product.relate_id)) product.relate_id = main.id
    for (const { shops } of others) for (const id of shops) main.shops.add(id)
    removeGoods(merchant, others)
    note(call, main, '合并')
  })

  // Prices

  service.post('/goods/price/', (call) => {
    const [goods] = goodsWith(call, call.fields.id) as [DemoGoods]
    const entries = JSON.parse(call.fields.prices || '[]') as { id: string; price: string }[]
    // An empty price is refused, but "0" passes as a price.
    if (!entries.length || entries.some(({ price }) => price === '')) throw refuse('请填写改价后的价格')
    const prices = new Map(entries.map(({ id, price }) => [Number(id), price]))
    const known = new Set(goods.skus.map(({ id }) => id))
    // One SKU id that isn't part of this goods refuses the whole call, before any price is asked
    // for.
    if ([...prices.keys()].some((id) => !known.has(id))) throw refuse('规格不存在')
    askForPrices(call, goods, prices)
  })
  service.get('/goods/priceTrend/', ({ merchant, fields }) => priceTrend(merchant, Number(fields.saasSkusId)))
  service.get(
    '/goods/priceLog/',
    ({ merchant, fields }) => catalogueOf(merchant).log.get(Number(fields.saasSkusId)) ?? [],
  )

  // Both routes do the same but start from a different state: 4 is a price not yet handed in, 3
  // one that was rejected.
  const handInFrom = (status: string) => (call: Call) => {
    for (const goods of goodsWith(call, call.fields.ids)) {
      if (goods.price_status !== status) throw refuse('该商品无需提交')
      handIn(call, goods)
    }
  }
  service.post('/goods/goodsConfirm/', handInFrom('4'))
  service.post('/goods/subQuote/', handInFrom('3'))

  // Calls of the goods form

  service.get('/goods/detail/', (call) => {
    const [goods] = goodsWith(call, call.fields.goods_id) as [DemoGoods]
    // Internal fields stay out of the answer. `shops` is a Set, which JSON would turn into an
    // empty object.
    const { shops: _shops, isIgnored: _ignored, since: _since, ...record } = goods
    return withOrigin(
      {
        ...record,
        ...soldOn(call, goods),
        skus: skusFor(call, goods),
        price: showGoods(call, goods).price,
        isLock: isLocked(call, goods) ? 1 : 0,
      },
      call.origin,
    )
  })
  service.post('/goods/submit/', (call) => {
    const ids = call.fields.targets?.split(',').filter(Boolean) ?? []
    // Looks up the shops before saving, so that a wrong shop id is noticed while the goods are
    // still unchanged.
    const targets = ids.map((id) => shopWithId(call.merchant, id).id)
    const goods = saveGoods(call)
    if (call.fields.save_status === '3') publish(call.merchant, [goods], targets)
  })
  service.get('/goods/config/', ({ merchant }) => ({
    channelInfo: Object.fromEntries(merchant.channels.map(({ tag, id }) => [tag, id])),
  }))
  service.get('/goods/unit/', () => ['克', '千克', '毫升', '升', '份', '个', '盒'])
  service.get('/category/config/', (call) =>
    categoryTree(call)
      .slice(1)
      .filter(({ parent }) => parent.id !== UNFILED.id)
      .flatMap(({ parent, child = [] }) => [
        // A category with subcategories can't be ticked or unticked, unless it holds goods: they must be able to leave.
        { name: parent.name, value: parent.id, disable: child.length && !parent.goods_num ? 1 : 0 },
        ...child.map(({ id, name }) => ({ name, value: id, disable: 0 })),
      ]),
  )
})
