/*
 * Manages the items kept in stock, their categories, and the cards that say which items a product
 * is made of. Items and categories live in the stock state, while products come from the
 * merchant's catalogue or an online shop and are only read. The two sides meet in state.cards, a
 * map under keys from cardKey: the consume submit route writes it, and the product lists and the
 * detail route read it. Changes are checked first and applied last, so a refused call leaves
 * items, categories and cards as they were.
 */
import { catalogueOf, categoryIds, productsOf, shopWithId } from '../goods'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { CostCardGoods, CostCardSku } from '@/types/stock'
import { withOrigin } from '../files'
import { found, pageOf, refuse } from '../reply'
import type { DemoCategory } from '../seed/goodsCatalogue'
import { stockOf } from '../seed/stock'
import { area, recordOf, type Call } from '../service'
import { onlineName } from '../shops'
import {
  categoryRows,
  idsIn,
  itemsNamed,
  itemWith,
  quantityOf,
  type DemoItem,
  type StockState,
} from '../stock'

/**
 * Leaves out cost and price, and joins the set of warehouses to text such as "1,2", because a Set
 * would become an empty object in JSON.
 */
const showItem = ({ warehouses, cost: _cost, price: _price, ...item }: DemoItem) => ({
  ...item,
  unit: item.stock_unit,
  warehouses: [...warehouses].join(),
})

/** An item that isn't deleted. */
const listedItem = ({ items }: StockState, id?: string) =>
  found(
    items.find((item) => String(item.id) === id),
    '物品不存在',
  )

/**
 * Splitting an empty string gives one empty entry, which the filter removes; so no ids means an
 * empty list.
 */
const split = (text = '') => text.split(',').filter(Boolean)

function categoryWith({ categories }: StockState, id = '') {
  // 99 is the category that takes the items of deleted ones, so it can be neither renamed nor
  // deleted.
  if (id === '99') throw refuse('该分类不可修改')
  return found(
    categories.find((each) => String(each.id) === id),
    '分类不存在',
  )
}

/**
 * Adds a category, or changes the one whose id is given. The checks on parent keep the tree at two
 * levels, on which the category list and its nesting rely.
 */
function saveCategory(call: Call) {
  const state = stockOf(call)
  const { id, name = '', parent_id } = call.fields
  const parent = Number(parent_id) || 0
  if (name.length < 2 || name.length > 20) throw refuse('名称长度应介于2和20之间')
  // The category itself is left out of the comparison, so it can be saved again under its own
  // name.
  if (state.categories.some((each) => each.name === name && String(each.id) !== id))
    throw refuse('分类名称已存在')
  if (parent && !state.categories.some((each) => each.id === parent && !each.parent))
    throw refuse('只能选择一级分类')
  if (!id) return void state.categories.push({ id: state.nextId++, name, parent })
  const category = categoryWith(state, id)
  // A category that has children can't be put below another one, as its children would then form a
  // third level.
  if (parent && state.categories.some((each) => each.parent === category.id))
    throw refuse('请先移走该分类的二级分类')
  Object.assign(category, { name, parent })
}

/**
 * Adds an item, or changes a listed one if an id is given. Fields other than those checked here
 * are taken over as recordOf returns them.
 */
function saveItem(call: Call) {
  const state = stockOf(call)
  const { id, name = '', category_id, ...given } = recordOf(call.fields)
  if (!name.trim()) throw refuse('请填写物品名称')
  if (!state.categories.some((each) => String(each.id) === category_id)) throw refuse('请选择物品类别')
  const own = { ...given, name, category_id: Number(category_id) }
  if (id) {
    const item = listedItem(state, id)
    // The form of a new item, saved a second time, doesn't know the code yet.
    return { data: { id: Object.assign(item, own, { code: given.code || item.code }).id } }
  }
  // The number is drawn once and used for both id and code: 120 gives the code WP120 if the user
  // entered none.
  const next = state.nextId++
  const code = given.code || `WP${next}`
  // The fixed values follow the spread, so the request can't set stock places or costs for a new
  // item. It belongs to no warehouse until the sync route assigns some.
  const item = { ...own, id: next, code, warehouses: new Set(), cost: 0, price: 0 }
  state.items.unshift(item as unknown as DemoItem)
  return { data: { id: next } }
}

/**
 * A string is used because a Map would compare arrays or objects by identity. It also makes ids
 * from the catalogue (numbers) and from a call (strings) meet: 12 and '12' give the same key.
 */
const cardKey = (goods: unknown, sku: unknown) => `${goods}|${sku}`

/** The goods of the catalogue, each SKU with how many items it is made of. */
function localGoods(call: Call): (CostCardGoods & { places: string[] })[] {
  const { cards } = stockOf(call)
  return catalogueOf(call.merchant).goods.map((goods) => ({
    id: goods.id,
    name: goods.name,
    thumb: String(goods.thumb),
    code: String(goods.skus[0]?.code ?? ''),
    skus: goods.skus.map(({ id, name, upc }) => {
      // A SKU's card is filed under its UPC if it has one, otherwise under its id: goods 12 with
      // SKU 120 and no UPC is looked up as "12|120". The number is the count of lines on the card,
      // not the sum of their quantities.
      const code = String(upc ?? '')
      return {
        id,
        name: name || goods.name,
        code,
        number: cards.get(cardKey(goods.id, code || id))?.length ?? 0,
      }
    }),
    local: 0,
    places: categoryIds(goods),
  }))
}

/** What an online shop sells. Products that aren't in the catalogue only have the platform's ids. */
function onlineGoods(call: Call): (CostCardGoods & { place: string })[] {
  const { merchant, fields } = call
  const { cards } = stockOf(call)
  const { id: shop, tag } = shopWithId(merchant, fields.channelId)
  return productsOf(merchant, shop).map((product, at) => {
    // A product linked to the catalogue uses the catalogue's ids, with a SKU id of ten times its
    // own: 12 gives 120. One without a link uses the platform's id with a 1 appended: "A7" gives
    // "A71".
    const isKnown = product.relate_id > 0
    const id = isKnown ? product.id : product.source_id
    const sku: CostCardSku = { id: isKnown ? product.id * 10 : `${product.source_id}1`, name: product.name }
    sku.vm_id = isKnown ? '' : sku.id
    sku.number = cards.get(cardKey(id, sku.id))?.length ?? 0
    // The mark local depends on the position in the shop's list alone: 17, 46, 75 and so on get 1.
    // The place is the product's first category, so a product must have at least one.
    return {
      id,
      name: product.name,
      thumb: product.thumb,
      code: '',
      skus: [sku],
      local: at % 29 === 17 ? 1 : 0,
      tag,
      source_id: product.source_id,
      place: product.category[0]!,
    }
  })
}

/**
 * Takes the keyword first and returns the test for a row. Without a keyword, or with one of spaces
 * only, all rows match.
 */
const isFound =
  (keyword = '') =>
  (row: CostCardGoods) =>
    !keyword || [row.name, row.code].some((text) => text?.includes(keyword.trim()))

/** Items that are kept in stock, and the goods that are made of them. */
export default area(({ stock }) => {
  stock.get('/goods/list/', (call) => {
    const state = stockOf(call)
    const { category, keyword } = call.fields
    const categories = Number(category) ? idsIn(state, Number(category)) : undefined
    const rows = itemsNamed(state, keyword).filter(
      ({ category_id }) => !categories || categories.has(category_id),
    )
    const page = pageOf(rows, call.fields)
    return withOrigin({ ...page, data: page.data.map(showItem) }, call.origin)
  })
  stock.get('/goods/category/', (call) => {
    const state = stockOf(call)
    return categoryRows(state, state.items)
  })
  stock.get('/goods/detail/', (call) =>
    withOrigin(showItem(listedItem(stockOf(call), call.fields.id)), call.origin),
  )
  stock.post('/goods/submit/', saveItem)
  stock.post('/goods/sync/', (call) => {
    const state = stockOf(call)
    const item = listedItem(state, call.fields.ids)
    const next = new Set(split(call.fields.wids).map(Number))
    // The ids sent replace the whole set, so a warehouse that isn't among them is dropped. One
    // that still holds the item blocks the change, since its stock would no longer belong to a
    // listed place.
    const left = [...item.warehouses].find((id) => !next.has(id) && quantityOf(state, item.id, id) > 0)
    if (left) throw refuse(`${state.warehouses.find(({ id }) => id === left)!.name}还有库存，不可取消同步`)
    item.warehouses = next
  })
  stock.post('/goods/deletes/', (call) => {
    const state = stockOf(call)
    // All ids are looked up before anything is removed, so one unknown id or one item with stock
    // stops the whole deletion.
    const gone = split(call.fields.ids).map((id) => listedItem(state, id))
    if (!gone.length) throw refuse('请选择物品')
    const kept = gone.find(({ id }) => quantityOf(state, id) > 0)
    if (kept) throw refuse(`${kept.name}还有库存，不可删除`)
    state.items = state.items.filter((item) => !gone.includes(item))
    state.deleted.push(...gone)
  })

  stock.get('/category/list/', (call) => {
    const state = stockOf(call)
    const { categories, items } = state
    const show = ({ id, name, parent }: StockState['categories'][number]) => ({
      id,
      name,
      parent_id: parent || '',
      stock_goods_num: items.filter(({ category_id }) => idsIn(state, id).has(category_id)).length,
    })
    return categories
      .filter(({ parent }) => !parent)
      .map((each) => ({
        parent: show(each),
        child: categories.filter(({ parent }) => parent === each.id).map(show),
      }))
  })
  stock.post('/category/submit/', saveCategory)
  /** Items of the deleted category become uncategorised. */
  stock.post('/category/delete/', (call) => {
    const state = stockOf(call)
    const ids = idsIn(state, categoryWith(state, call.fields.id).id)
    state.categories = state.categories.filter(({ id }) => !ids.has(id))
    // Uses the ids collected before the categories were removed. Only listed items are moved;
    // those in state.deleted keep their former category id.
    for (const item of state.items) if (ids.has(item.category_id)) item.category_id = 99
  })

  stock.get('/consume/category/', (call) => {
    const { categories, goods } = catalogueOf(call.merchant)
    // Counts the goods of a category together with those of its children: 3 with children 31 and
    // 32 looks for '3', '31' and '32'. Goods that are in several of these count once. The ids
    // become strings because categoryIds returns strings.
    const show = ({ id, name, child }: DemoCategory, parent_id: number | '' = '') => {
      const ids = [id, ...child.map((each) => each.id)].map(String)
      const number = goods.filter((each) => categoryIds(each).some((own) => ids.includes(own))).length
      return { name, value: id, parent_id, number }
    }
    return [
      { name: '全部', value: 0, parent_id: '', number: goods.length },
      ...categories.flatMap((parent) => [show(parent), ...parent.child.map((each) => show(each, parent.id))]),
    ]
  })
  stock.get('/consume/list/', (call) => {
    const { category, keyword } = call.fields
    const { categories } = catalogueOf(call.merchant)
    // For a top-level category this holds its children, so their goods are listed too. A
    // second-level one isn't found here, which leaves only goods with exactly that id.
    const below =
      categories.find(({ id }) => String(id) === category)?.child.map(({ id }) => String(id)) ?? []
    const isIn = (places: string[]) =>
      !Number(category) || places.some((id) => id === category || below.includes(id))
    const rows = localGoods(call).filter((row) => isIn(row.places) && isFound(keyword)(row))
    return withOrigin(pageOf(rows, call.fields), call.origin)
  })
  stock.get('/consume/detail/', (call) => {
    const state = stockOf(call)
    const card = state.cards.get(cardKey(call.fields.goods_id, call.fields.sku_id)) ?? []
    // The quantity from the card is written last, so that it wins over a field of that name from
    // the item.
    const goods = card.map(({ item, number }) => ({ ...showItem(itemWith(state, item)), number }))
    return withOrigin({ goods }, call.origin)
  })
  stock.post('/consume/submit/', (call) => {
    const state = stockOf(call)
    const { goods_id, sku_id, goods = '[]' } = call.fields
    if (!goods_id || !sku_id) throw refuse('请选择商品')
    const lines = JSON.parse(goods) as { id: number; number: string | number }[]
    const card = lines.map(({ id, number }) => ({ item: itemWith(state, id).id, number }))
    // Replaces the whole card, so the client has to send all lines. An empty list leaves an empty
    // card, which the product lists count as 0.
    state.cards.set(cardKey(goods_id, sku_id), card)
  })

  stock.post('/online/allChannel/', ({ merchant }) =>
    Object.entries(CHANNEL_NAME_MAP).flatMap(([tag, name]) => {
      const list = merchant.channels
        .filter((shop) => shop.tag === tag)
        .map((shop) => ({ id: shop.id, name: onlineName(merchant, shop) }))
      // Platforms on which the merchant has no shop are dropped, because flatMap adds nothing for
      // an empty array.
      return list.length ? [{ name, list }] : []
    }),
  )
  // The distinct categories in order of first appearance. Their position is their id for the
  // client, so the category route and the list route must both take them from here.
  const placesOf = (call: Call) => [...new Set(onlineGoods(call).map(({ place }) => place))]
  stock.get('/online/onlineCategory/', (call) => [
    { name: '全部', value: 0, parent_id: '' },
    ...placesOf(call).map((name, at) => ({ name, value: at + 1, parent_id: '' })),
  ])
  stock.get('/online/onlineList/', (call) => {
    // Category '2' is position 1. For 0, none or a number past the end there is no place, and the
    // products of all categories are listed.
    const place = placesOf(call)[Number(call.fields.category) - 1]
    const rows = onlineGoods(call).filter(
      (row) => (!place || row.place === place) && isFound(call.fields.keyword)(row),
    )
    return withOrigin(pageOf(rows, call.fields), call.origin)
  })
})
