/*
 * Serves the products of a merchant's online shops as the platforms list them: category tree,
 * search, sale status, picture and download into the catalogue. Most product calls first get the
 * chosen shop's products through `productsIn`, and those that change products pick them with
 * `named`. The category tree is rebuilt from the products on each call, so `idOf` remembers the
 * ids it gave out; the product list relies on this to recognise a category that the client got
 * earlier.
 */
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { catalogueOf, download, needRight, productsOf, shopWithId, showProduct, showShop } from '../goods'
import { startTask } from '../goodsTasks'
import { found, pageOf, refuse } from '../reply'
import type { DemoCategory, DemoProduct } from '../seed/goodsCatalogue'
import { area, type Call } from '../service'
import type { Merchant } from '../world'

/** The products of an online shop, as its platform lists them. */
const productsIn = ({ merchant, fields }: Call) =>
  productsOf(merchant, shopWithId(merchant, fields.channel).id)

/** The platforms' ids of categories, by the names on the way to them. */
const seedIds = () => new Map<string, number>()

/**
 * Gives a category path the same number whenever it is asked for again. New paths are numbered in
 * order of first use: 101, then 102. This works because entries are not removed, so the size of
 * the map is always a fresh number.
 */
function idOf(merchant: Merchant, ...path: string[]) {
  const ids = merchant.part(seedIds)
  const key = path.join('/')
  if (!ids.has(key)) ids.set(key, 101 + ids.size)
  return ids.get(key)!
}

/** Sorts names of categories as the merchant's own are sorted. Those that only the platform has come last. */
function inOrder(names: Iterable<string>, own: DemoCategory[] = []) {
  // `findIndex` gives -1 for an unknown name, which becomes 0 and falls through to the last place.
  // With three own categories, the known ones get 1 to 3 and all others 4. The sort is stable, so
  // those others stay in the order they came in.
  const placeOf = (name: string) => own.findIndex((each) => each.name === name) + 1 || own.length + 1
  return [...names].sort((one, other) => placeOf(one) - placeOf(other))
}

/** A platform's category tree. */
function categoriesOf(merchant: Merchant, products: DemoProduct[]) {
  const tree = new Map<string, Set<string>>()
  for (const { category } of products) {
    const [parent = '', child] = category
    // The parent is entered even if the product has no second level, so that it still shows up in
    // the tree.
    tree.set(parent, tree.get(parent) ?? new Set())
    if (child) tree.get(parent)!.add(child)
  }
  const { categories } = catalogueOf(merchant)
  return inOrder(tree.keys(), categories).map((name) => {
    const own = categories.find((each) => each.name === name)
    const child = inOrder(tree.get(name)!, own?.child).map((each) => ({
      id: idOf(merchant, name, each),
      name: each,
    }))
    // A length of 0 spreads to nothing, so a category without children has no `child` field at
    // all.
    return { parent: { id: idOf(merchant, name), name }, ...(child.length && { child }) }
  })
}

/** The products that a call names, by the platform's ids or by "id#source_id". */
function named(call: Call) {
  const products = productsIn(call)
  const keys = call.fields.source_goods_ids?.split(',').filter(Boolean) ?? []
  if (!keys.length) throw refuse('请选择商品')
  // The result follows the order of the keys, and one unknown key refuses the whole call.
  return keys.map((key) =>
    found(
      products.find(({ id, source_id }) => key === source_id || key === `${id}#${source_id}`),
      '商品不存在',
    ),
  )
}

export default area(({ goods }) => {
  goods.get('/channel/shop/', ({ merchant }) => merchant.channels.map((shop) => showShop(merchant, shop)))
  goods.get('/channel/list/', ({ merchant }) => {
    const tags = [...new Set(merchant.channels.map(({ tag }) => tag))]
    return Object.fromEntries(tags.map((tag) => [tag, { tag, name: CHANNEL_NAME_MAP[tag] ?? tag }]))
  })

  goods.post('/product/category/', (call) => categoriesOf(call.merchant, productsIn(call)))
  goods.post('/product/list/', (call) => {
    const { keyword = '', category, page, limit } = call.fields
    const products = productsIn(call)
    // A keyword that equals the code of a SKU also finds the products linked to its goods. The
    // test for an empty keyword keeps goods without a code from matching.
    const coded = catalogueOf(call.merchant).goods.filter(({ skus }) =>
      skus.some(({ code }) => keyword && code === keyword),
    )
    const ids = new Set(coded.map(({ id }) => id))
    const tree = categoriesOf(call.merchant, products)
    const place = tree
      .flatMap(({ parent, child = [] }) => [
        { id: parent.id, path: [parent.name] },
        ...child.map(({ id, name }) => ({ id, path: [parent.name, name] })),
      ])
      .find(({ id }) => String(id) === category)
    // A parent's path has one name and so takes in all its children; a child's path must match on
    // both levels. A category that isn't in the tree filters nothing.
    const rows = products.filter(
      (product) =>
        (product.name.includes(keyword) || ids.has(product.relate_id)) &&
        (!place || place.path.every((name, at) => product.category[at] === name)),
    )
    const { data, isLast } = pageOf(rows, { page, count: limit }, 400)
    // Only the first row tells whether more pages follow, so an empty page carries no such flag.
    return data.map((product, at) => ({
      ...showProduct(call, product),
      ...(!at && { qvr_need_more: isLast ? 0 : 1 }),
    }))
  })
  goods.post('/product/status/', (call) => {
    // `named` has resolved every key before the loop starts, so an unknown product leaves all the
    // others unchanged.
    for (const product of named(call)) product.sale_status = Number(call.fields.status)
  })
  goods.post('/product/thumb/', (call) => {
    needRight(call, 'power_pic')
    const { goodsId: source_goods_ids = '', picUrl } = call.fields
    // This call sends its product under another field, which is renamed here so that `named` can
    // read it. Only the first product gets the picture.
    const [product] = named({ ...call, fields: { ...call.fields, source_goods_ids } })
    product!.thumb = found(picUrl || undefined, '请选择图片')
  })
  goods.post('/product/download/', (call) => {
    const { merchant, fields } = call
    needRight(call, 'power_goods')
    const { id } = shopWithId(merchant, fields.channel)
    const products = named(call)
    startTask(call, {
      title: '下载商品',
      description: products.map(({ name }) => name).join('、'),
      pieces: () =>
        products.map((product) => () => {
          // The products were chosen when the call came in, so each piece checks again that its
          // product is still in the shop. One that has been linked to a goods by then is passed
          // over.
          if (!productsOf(merchant, id).includes(product)) throw refuse(`“${product.name}”已删除`)
          if (!product.relate_id) download(merchant, id, product)
        }),
    })
  })
  /** On this call the real service asks the platform for its products again. Here they are always up to date. */
  goods.post('/goods/clearcache/', (call) => void productsIn(call))
})
