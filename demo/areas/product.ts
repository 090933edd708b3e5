import { findGoods, shopGroups } from '../orderGoods'
import { area } from '../service'

/** The goods of online shops. Those of one platform come from the second back end. */
export default area(({ orders }) => {
  orders.post('/product/group/', (call) => shopGroups(call, call.fields.channel))
  orders.post('/product/search/', (call) =>
    findGoods(
      shopGroups(call, call.fields.channel).flatMap(({ goods }) => goods),
      call.fields,
    ),
  )
})
