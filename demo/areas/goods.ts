import { findGoods, ownGoods, ownGroups } from '../orderGoods'
import { area } from '../service'

/** Goods of the merchant's catalogue, as the order form offers them. */
export default area(({ main }) => {
  main.get('/goods/syncThumb/', () => ({ minutes: 0 }))
  main.post('/goods/group/', ({ merchant }) => ownGroups(merchant))
  main.post('/goods/goodsList/', ({ merchant, fields }) => ownGoods(merchant, Number(fields.cate)))
  main.post('/goods/search/', ({ merchant, fields }) => findGoods(ownGoods(merchant), fields))
})
