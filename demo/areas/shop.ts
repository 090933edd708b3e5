import { found, pageOf } from '../reply'
import { area } from '../service'
import { accessShops } from '../shops'

const named = (ids = '') => {
  const list = ids.split(',').filter(Boolean)
  return ({ id }: { id: number }) => !list.length || list.includes('0') || list.includes(String(id))
}

export default area(({ main }) => {
  main.any('/shop/list/', ({ fields, merchant }) => merchant.shops.filter(named(fields.shop_ids)))

  main.post('/shop/pageList/', ({ fields, merchant, account }) => {
    const { keyword = '', city = '' } = fields
    const shops = accessShops(merchant, account).filter(
      (shop) => shop.title.includes(keyword) && (!city || shop.city === city),
    )
    return pageOf(shops, fields)
  })

  main.post('/shop/getAccessShops/', ({ fields, merchant, account }) =>
    accessShops(merchant, account).filter(named(fields.shop_ids)),
  )

  main.get('/shop/detail/', ({ fields, merchant }) =>
    found(
      merchant.shops.find(({ id }) => String(id) === fields.id),
      '门店不存在',
    ),
  )
})
