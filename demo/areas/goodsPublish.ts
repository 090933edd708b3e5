import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { ShopGroups } from '@/types/goods'
import {
  askForPrices,
  catalogueOf,
  goodsWith,
  isLocked,
  mustAsk,
  needHeadOffice,
  needRight,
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
import { onlineName } from '../shops'

/** The online shops that a call names, with commas between their ids. */
function shopsWith({ merchant }: Call, ids = '') {
  if (!ids) throw refuse('请选择店铺')
  return [...new Set(ids.split(','))].map((id) => shopWithId(merchant, id))
}

/** Goods go to online shops, at once or at the time that the call names. */
function publishGoods(call: Call) {
  const { merchant, fields } = call
  const goods = [...new Set(goodsWith(call, fields.ids))]
  const shops = shopsWith(call, fields.cids)
  startTask(call, {
    title: '同步商品',
    description: `${goods.length}个商品同步到${shops.length}家店铺`,
    at: timeOf(fields.times),
    pieces() {
      // A shop can have been given up meanwhile.
      const isOpen = (shop: (typeof shops)[number]) => merchant.channels.includes(shop)
      const open = shops.filter(isOpen).map(({ id }) => id)
      return [
        ...goods.map((each) => () => {
          if (!catalogueOf(merchant).goods.includes(each)) return `“${each.name}”已删除`
          if (isLocked(call, each)) return `“${each.name}”已被总部锁定`
          publish(merchant, [each], open)
          note(call, each, '同步')
        }),
        ...shops.map((shop) => () => (isOpen(shop) ? undefined : `“${shop.name}”已解绑`)),
      ]
    },
  })
}

/** The catalogue takes over what online shops sell and it doesn't know yet. */
function importGoods(call: Call) {
  const { merchant, fields } = call
  needRight(call, 'power_goods')
  const shops = shopsWith(call, fields.channels)
  startTask(call, {
    title: '导入商品',
    description: `导入${shops.length}家店铺的商品`,
    pieces: () =>
      shops.flatMap(({ id }) =>
        productsOf(merchant, id).map((product) => () => {
          if (!product.relate_id) takeOver(merchant, id, product)
          return undefined
        }),
      ),
  })
}

/** Prices change in online shops: of these goods, or of all that the shops sell. */
function changePrices(call: Call) {
  const { merchant, fields } = call
  needRight(call, 'power_price')
  const amount = Number(fields.price)
  if (!amount) throw refuse('请正确输入改价幅度')
  if (!fields.goods_ids && !fields.channel_ids) throw refuse('请选择店铺')
  const goods = fields.goods_ids ? goodsWith(call, fields.goods_ids) : undefined
  const shops = fields.channel_ids ? shopsWith(call, fields.channel_ids) : shopsInGroup(call)
  const isRaised = fields.price_type === '1'
  const isPercent = fields.price_way === '1'
  const change = (price: number | string) => {
    const step = isPercent ? (Number(price) * amount) / 100 : amount
    return Math.round((Number(price) + (isRaised ? step : -step)) * 100) / 100
  }
  const asked = new Set<DemoGoods>()

  function changePrice(product: DemoProduct) {
    const own = catalogueOf(merchant).goods.find(({ id }) => id === product.relate_id)
    if (own && isLocked(call, own)) return `“${own.name}”已被总部锁定`
    // A store's prices wait for the head office, for all its shops at once.
    const isAsked = own && mustAsk(call)
    if (isAsked && asked.has(own)) return
    const prices = new Map(
      isAsked ? own.skus.map(({ id, price }) => [id, change(price)]) : [[0, change(product.price)]],
    )
    if (Math.min(...prices.values()) <= 0) return `“${product.name}”降价后不足0.01元`
    const texts = new Map([...prices].map(([id, price]) => [id, price.toFixed(2)]))
    if (!isAsked) return void (product.price = texts.get(0)!)
    asked.add(own)
    askForPrices(call, own, texts)
  }

  startTask(call, {
    title: '批量改价',
    description: `${shops.length}家店铺的${goods ? `${goods.length}个` : '全部'}商品${isRaised ? '涨' : '降'}价${fields.price}${isPercent ? '%' : '元'}`,
    pieces: () =>
      shops
        .flatMap(({ id }) => productsOf(merchant, id))
        .filter(({ relate_id }) => !goods || goods.some(({ id }) => id === relate_id))
        .map((product) => () => changePrice(product)),
  })
}

export default area(({ goods }) => {
  goods.post('/channel/group/', (call) => {
    const { merchant, fields } = call
    const asked = fields.goodsId ? goodsWith(call, fields.goodsId) : []
    const groups: ShopGroups = {}
    for (const shop of shopsInGroup(call)) {
      const { tag, id } = shop
      groups[tag] ??= { name: CHANNEL_NAME_MAP[tag] ?? tag, channels: [] }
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
