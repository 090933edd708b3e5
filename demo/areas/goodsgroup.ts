/*
 * Manages print zones and the goods in them. The zones are one list for the merchant, while each
 * goods in a shop carries the id of its zone, with 0 for none; a goods is therefore in one zone at
 * most. Counts are worked out from the goods when asked for. The calls change these shared lists
 * and goods in place, so a copy would lose the change.
 */
import { countIn, goodsOfShop, isInCategory, named, pageOfGoods, sortingOf } from '../channelGoods'
import { found } from '../reply'
import { area, recordOf } from '../service'
import { onlineName } from '../shops'
import type { Merchant } from '../world'

const zoneOf = (merchant: Merchant, id?: string) =>
  found(
    sortingOf(merchant).zones.find((zone) => String(zone.id) === id),
    '分区不存在',
  )

/**
 * Print zones (分区), such as a shelf: they help staff to find the goods of a printed order. The merchant has one set
 * of them; each online shop has its own goods in them.
 */
export default area(({ main, orders }) => {
  main.get('/goodsgroup/channels/', ({ merchant }) =>
    merchant.channels.map((channel) => ({
      value: channel.id,
      tag: channel.tag,
      name: onlineName(merchant, channel),
      address: merchant.shops.find(({ id }) => id === channel.shop_id)?.address_detail ?? '',
    })),
  )

  orders.get('/goodsgroup/getGoodsGroupMap/', (call) => {
    const goods = goodsOfShop(call, call.fields.channel_id)
    return sortingOf(call.merchant).zones.map((zone) => ({
      ...zone,
      goods_num: countIn(goods, zone.id),
    }))
  })

  orders.get('/goodsgroup/goodsRelate/', (call) => {
    const { id, category, group_id } = call.fields
    const { zones } = sortingOf(call.merchant)
    const all = goodsOfShop(call, id).filter((each) => isInCategory(each, category))
    const zone = Number(group_id)
    // A missing or zero `group_id` shows the goods of all zones. `all` itself stays unfiltered,
    // because the counts in `groups` below must cover every zone.
    const { goods, ...page } = pageOfGoods(zone ? all.filter((each) => each.zone === zone) : all, call.fields)
    return {
      ...page,
      data: goods.map(({ id: goodsId, source_id, name, zone: own }) => ({
        id: goodsId,
        // The second back end names goods by another field.
        ...(call.root === 'eleme' ? { source_id: '', origin_spu_id: source_id } : { source_id }),
        name,
        group_id: own,
        group_name: zones.find((each) => each.id === own)?.name ?? '',
      })),
      groups: [
        { id: 0, name: '全部', num: all.length },
        ...zones.map((each) => ({ id: each.id, name: each.name, num: countIn(all, each.id) })),
      ],
    }
  })

  orders.post('/goodsgroup/bindGoods/', (call) => {
    const { channel_id, ids = '[]', group_ids = '[]' } = call.fields
    // The zone comes as a JSON list, of which only the first entry is used. It must exist, or
    // goods would point to nothing.
    const [zone] = JSON.parse(group_ids)
    found(
      sortingOf(call.merchant).zones.find((each) => each.id === Number(zone)),
      '请选择分区',
    )
    const goods = named(goodsOfShop(call, channel_id), JSON.parse(ids), 'source_id')
    // Overwrites the former zone, so binding also moves a goods from one zone to another.
    for (const each of goods) each.zone = Number(zone)
  })
  orders.post('/goodsgroup/unbindGoods/', (call) => {
    const { channel_id, group_id, goods_id = '[]' } = call.fields
    const goods = named(goodsOfShop(call, channel_id), JSON.parse(goods_id), 'id')
    // Goods that have meanwhile moved to another zone stay there.
    for (const each of goods) if (each.zone === Number(group_id)) each.zone = 0
  })
  orders.post('/goodsgroup/sortGoodsGroupSkus/', (call) => {
    const goods = goodsOfShop(call, call.fields.channel_id)
    const moved = named(goods, JSON.parse(call.fields.source_ids ?? '[]'), 'id')
    // The moved goods swap places among themselves; goods between them stay where they are.
    const places = moved.map((each) => goods.indexOf(each)).sort((a, b) => a - b)
    // With goods A, B, C, D and the new order D, A, the places are 0 and 3, which gives D, B, C,
    // A. All places are found before the first write, as `indexOf` would go wrong halfway through.
    places.forEach((place, index) => (goods[place] = moved[index]!))
  })

  main.post('/goodsgroup/addGroup/', ({ fields, merchant }) => {
    const sorting = sortingOf(merchant)
    // `goods_num` is dropped because it is a count per shop, not part of a zone. Taking `id` out
    // keeps an edit from overwriting the zone's own id.
    const { id, goods_num: _count, ...zone } = recordOf(fields)
    if (id) Object.assign(zoneOf(merchant, id), zone)
    else sorting.zones.push({ name: '', ctime: '', ...zone, id: sorting.nextId++ })
  })
  main.post('/goodsgroup/delGroup/', ({ fields, merchant }) => {
    const { zones, shops } = sortingOf(merchant)
    const zone = zoneOf(merchant, fields.id)
    zones.splice(zones.indexOf(zone), 1)
    // Frees the goods of every shop, as the zones are shared and any shop may have used this one.
    for (const goods of [...shops.values()].flat()) if (goods.zone === zone.id) goods.zone = 0
  })
  main.post('/goodsgroup/sortGroups/', ({ fields, merchant }) => {
    const { zones } = sortingOf(merchant)
    // Ids may come as numbers or texts, so both sides are compared as text. Each zone is sorted by
    // its position in this list.
    const order = (JSON.parse(fields.ids ?? '[]') as unknown[]).map(String)
    zones.sort((a, b) => order.indexOf(String(a.id)) - order.indexOf(String(b.id)))
  })
})
