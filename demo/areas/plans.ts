import { goodsOfShop, isInCategory, named, pageOfGoods, sortingOf } from '../channelGoods'
import { found } from '../reply'
import { area } from '../service'

/** Which goods of an online shop each print plan (打印方案) prints. */
export default area(({ orders }) => {
  orders.any('/plans/category/', (call) => {
    const names = new Set(goodsOfShop(call, call.fields.id).map(({ category }) => category))
    // The ids are empty: not every platform numbers its categories.
    return [...names].map((name) => ({ id: '', name }))
  })

  orders.get('/plans/goods/', (call) => {
    const { id, category } = call.fields
    const { plans } = sortingOf(call.merchant)
    const plan = Number(call.fields.plan_id)
    const all = goodsOfShop(call, id).filter((each) => isInCategory(each, category))
    // A plan shows its own goods first, then those that belong to no plan and can be added.
    const free = all.filter((each) => !each.plan)
    const rows = plan ? [...all.filter((each) => each.plan === plan), ...free] : all
    const { goods, ...page } = pageOfGoods(rows, call.fields)
    return {
      ...page,
      goods: goods.map(({ id: goodsId, source_id, name, plan: own }) => ({
        id: goodsId,
        source_id,
        name,
        plan_id: own,
        plan_name: plans.filter((each) => each.id === own).map(({ title }) => title),
      })),
    }
  })

  orders.post('/plans/relate/', (call) => {
    const { ids = '', plan_id, channel_id } = call.fields
    const plan = found(
      sortingOf(call.merchant).plans.find((each) => String(each.id) === plan_id),
      '请选择打印方案',
    )
    const goods = named(goodsOfShop(call, channel_id), ids.split(',').filter(Boolean), 'source_id')
    for (const each of goods) each.plan = plan.id
  })
})
