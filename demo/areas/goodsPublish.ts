import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { ShopGroups } from '@/types/goods'
import {
  catalogueOf,
  goodsWith,
  isLocked,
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
    run() {
      const isGone = (each: (typeof goods)[number]) => !catalogueOf(merchant).goods.includes(each)
      const ready = goods.filter((each) => !isGone(each) && !isLocked(call, each))
      // A shop can have been given up meanwhile.
      const open = shops.filter((shop) => merchant.channels.includes(shop))
      publish(
        merchant,
        ready,
        open.map(({ id }) => id),
      )
      for (const each of ready) note(call, each, '同步')
      return [
        ...goods
          .filter((each) => !ready.includes(each))
          .map((each) => `“${each.name}”${isGone(each) ? '已删除' : '已被总部锁定'}`),
        ...shops.filter((shop) => !open.includes(shop)).map(({ name }) => `“${name}”已解绑`),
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
    run() {
      const lists = shops.map(({ id }) => ({ id, products: productsOf(merchant, id) }))
      for (const { id, products } of lists)
        for (const product of products) if (!product.relate_id) takeOver(merchant, id, product)
      return []
    },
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
  goods.post('/goods/import/', importGoods)
  goods.post('/product/import/', (call) => {
    needHeadOffice(call)
    importGoods(call)
  })
})
