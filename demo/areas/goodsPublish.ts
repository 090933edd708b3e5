/*
 * Moves goods and prices between the catalogue and the online shops: publishing, importing and
 * changing prices in bulk. Each of these resolves its shops and goods first, so bad input refuses
 * the call itself, and then hands `startTask` a list of small pieces of work. State that can
 * change meanwhile, such as bindings, locks and deletions, is checked inside the pieces. The group
 * call only reads: it lists shops by platform and marks those that sell the given goods.
 */
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { ShopGroups } from '@/types/goods'
import { toFen } from '@/utils/money'
import {
  askForShopPrice,
  catalogueOf,
  goodsWith,
  mustAsk,
  needHeadOffice,
  needPresent,
  needRight,
  needUnlocked,
  note,
  productsOf,
  publish,
  shopsInGroup,
  shopWithId,
  takeOver,
} from '../goods'
import { startTask, timeOf } from '../goodsTasks'
import { refuse } from '../reply'
import type { DemoGoods, DemoProduct } from '../seed/goodsCatalogue'
import { area, type Call } from '../service'
import { onlineName, unboundOf } from '../shops'

/**
 * The online shops with these ids, separated by commas. Shops that another phone has unbound and goods that
 * it has deleted meanwhile don't stop the call: the task reports them.
 */
function shopsWith({ merchant }: Call, ids = '') {
  if (!ids) throw refuse('请选择店铺')
  // Unbound shops are looked up too, so that `inShops` can report them by name later. The set
  // drops repeated ids, which would otherwise do the work twice.
  const known = [...merchant.channels, ...unboundOf(merchant)]
  return [...new Set(ids.split(','))].map((id) => shopWithId(merchant, id, known))
}

/**
 * Includes deleted goods, so the result may hold some that are no longer in the catalogue. Pieces
 * that work on them must call `needPresent` first.
 */
function goodsFor(call: Call, ids?: string) {
  const { goods, deleted } = catalogueOf(call.merchant)
  return [...new Set(goodsWith(call, ids, [...goods, ...deleted]))]
}

type Shop = ReturnType<typeof shopsWith>[number]

/** A task's work in online shops. For a shop that was unbound before the task began, the work fails. */
const inShops = ({ merchant }: Call, shops: Shop[], work: (shop: number) => (() => unknown)[]) =>
  shops.flatMap((shop) => {
    // An unbound shop yields one failing piece in place of its whole list of work, and the other
    // shops go on. `flatMap` takes either an array or a single function. Shops are compared as
    // objects, so `shops` must hold the merchant's own entries.
    if (merchant.channels.includes(shop)) return work(shop.id)
    return () => {
      throw refuse(`“${onlineName(merchant, shop)}”已解绑`)
    }
  })

/** Puts goods into online shops, at once or at the time that the call names. */
function publishGoods(call: Call) {
  const { merchant, fields } = call
  const goods = goodsFor(call, fields.ids)
  const shops = shopsWith(call, fields.cids)
  const noted = new Set<DemoGoods>()
  startTask(call, {
    title: '同步商品',
    description: `${goods.length}个商品同步到${shops.length}家店铺`,
    at: timeOf(fields.times),
    // Three goods and two shops make six pieces. `noted` is shared by them, so a goods gets one
    // note, after its first successful publishing, however many shops it goes to.
    pieces: () =>
      inShops(call, shops, (shop) =>
        goods.map((each) => () => {
          needPresent(call, each)
          needUnlocked(call, each)
          publish(merchant, [each], [shop])
          if (!noted.has(each)) note(call, each, '同步')
          noted.add(each)
        }),
      ),
  })
}

/** Adds what online shops sell to the catalogue, except for products that are already in it. */
function importGoods(call: Call) {
  const { merchant, fields } = call
  needRight(call, 'power_goods')
  const shops = shopsWith(call, fields.channels)
  startTask(call, {
    title: '导入商品',
    description: `导入${shops.length}家店铺的商品`,
    // The shop's products are read when the pieces are made, not when the call comes in. Products
    // already linked to a goods are left alone.
    pieces: () =>
      inShops(call, shops, (shop) =>
        productsOf(merchant, shop).map(
          (product) => () => product.relate_id || takeOver(merchant, shop, product),
        ),
      ),
  })
}

/** Changes prices in online shops: of the goods in `goods_ids`, or of everything that the shops sell. */
function changePrices(call: Call) {
  const { merchant, fields } = call
  needRight(call, 'power_price')
  const amount = Number(fields.price)
  // Refuses a missing amount, a text that is no number, and zero.
  if (!amount) throw refuse('请正确输入改价幅度')
  const goods = fields.goods_ids ? goodsFor(call, fields.goods_ids) : undefined
  const shops = shopsWith(call, fields.channel_ids)
  const isRaised = fields.price_type === '1'
  const isPercent = fields.price_way === '1'
  const asked = new Set<DemoGoods>()

  function changePrice(product: DemoProduct, shop: number) {
    // A product that is not in the catalogue has no goods and therefore no lock to check. Its
    // price can still be changed directly, but not sent for approval.
    const own = catalogueOf(merchant).goods.find(({ id }) => id === product.relate_id)
    if (own) needUnlocked(call, own)
    const former = Number(product.price)
    const step = isPercent ? (former * amount) / 100 : amount
    // The amount is a percentage or yuan: 20.00 lowered by 10 becomes "18.00" as a percentage and
    // "10.00" in yuan. Going through fen keeps the price to two decimals.
    const price = (toFen(former + (isRaised ? step : -step)) / 100).toFixed(2)
    if (Number(price) <= 0) throw refuse(`“${product.name}”降价后不足0.01元`)
    // Without the need for approval the price changes at once. Otherwise the product keeps its old
    // price and only a request is recorded for the goods.
    if (!mustAsk(call)) return (product.price = price)
    if (!own) throw refuse(`“${product.name}”不在商品库，不能送审`)
    askForShopPrice(call, own, shop, price)
    asked.add(own)
  }

  startTask(call, {
    title: '批量改价',
    description: `${shops.length}家店铺的${goods ? `${goods.length}个` : '全部'}商品${isRaised ? '涨' : '降'}价${fields.price}${isPercent ? '%' : '元'}`,
    pieces: () => [
      ...inShops(call, shops, (shop) =>
        productsOf(merchant, shop)
          .filter(({ relate_id }) => !goods || goods.some(({ id }) => id === relate_id))
          .map((product) => () => changePrice(product, shop)),
      ),
      ...(goods ?? []).map((each) => () => {
        needPresent(call, each)
        if (!shops.some(({ id }) => each.shops.has(id))) throw refuse(`“${each.name}”未在所选店铺售卖`)
      }),
    ],
    // A goods counts once here, even if new prices were asked for in several shops.
    outcome: () => (asked.size ? `${asked.size}个商品的新价格待总部审核` : ''),
  })
}

export default area(({ goods }) => {
  goods.post('/channel/group/', (call) => {
    const { merchant, fields } = call
    const asked = fields.goodsId ? goodsFor(call, fields.goodsId) : []
    const groups: ShopGroups = {}
    for (const shop of shopsInGroup(call)) {
      const { tag, id } = shop
      groups[tag] ??= { name: CHANNEL_NAME_MAP[tag] ?? tag, channels: [] }
      // A shop is ticked only if it sells all the given goods. The length is tested because
      // `every` is true for an empty list, which would tick every shop.
      const checked = asked.length && asked.every(({ shops }) => shops.has(id)) ? 1 : 0
      groups[tag].channels.push({ id, name: onlineName(merchant, shop), checked })
    }
    return groups
  })

  goods.post('/goods/sync/', publishGoods)
  goods.post('/goods/superSync/', (call) => {
    needHeadOffice(call)
    publishGoods(call)
  })
  goods.post('/goods/syncPrice/', changePrices)
  goods.post('/goods/import/', importGoods)
  goods.post('/product/import/', (call) => {
    needHeadOffice(call)
    importGoods(call)
  })
})
