import { pageOf } from '../reply'
import { cities } from '../seed/places'
import { area } from '../service'

const brands = [
  { id: '91', name: '青禾烘焙' },
  { id: '92', name: '青禾花坊' },
  { id: '93', name: '青禾茶饮' },
]

/** Members of the chain that run on another system: who chooses one has no account there. */
const others = [
  {
    merchant_id: '1003',
    merchant_name: '青禾烘焙（嘉兴南湖月河历史街区旗舰体验店及城市配送中心）',
    address: '浙江省嘉兴市南湖区中基路12号',
    brand: '青禾烘焙',
  },
]

/** The merchants of the chain. */
export default area(({ main }, world) => {
  main.post('/merchant/getChainBrandNames/', () => brands)

  main.post('/merchant/getChainMerchantList/', ({ fields }) => {
    const { keyword = '', brand_id } = fields
    const brand = brands.find(({ id }) => id === brand_id)?.name
    const own = world.merchants.map(({ name, info, shops: [shop] }) => ({
      merchant_id: info.id,
      merchant_name: name,
      address: shop ? `${cities[shop.city]?.name ?? ''}${shop.address_detail}` : '',
      brand: name,
    }))
    const merchants = [...own, ...others].filter(
      (merchant) =>
        (!brand || merchant.brand === brand) && (merchant.merchant_name + merchant.address).includes(keyword),
    )
    return pageOf(merchants, fields)
  })
})
