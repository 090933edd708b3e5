import { findGoods, shopGroups } from '../orderGoods'
import { area } from '../service'

/** The goods of online shops, which those of one platform have on the second back end. */
export default area(({ orders }) => {
  orders.post('/product/group/', (call) => shopGroups(call, call.fields.channel))
  orders.post('/product/search/', (call) =>
    findGoods(
      shopGroups(call, call.fields.channel).flatMap(({ goods }) => goods),
      call.fields,
    ),
  )
})
