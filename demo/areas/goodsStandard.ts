/*
 * Offers a library of standard goods and makes catalogue goods from it, found by barcode or by id.
 * Both ways of creating end in `create`, while listing and searching pass entries through `show`.
 * Only chains get entries from the list and the search; other merchants get empty answers.
 */
import { withOrigin } from '../files'
import { addGoods, isChain, needRight } from '../goods'
import { found, pageOf } from '../reply'
import { newSku } from '../seed/goodsCatalogue'
import { library, type StandardSeed } from '../seed/standardGoods'
import { area, type Call } from '../service'

const all = library.flatMap(({ list }) => list)

/** Makes a goods of the catalogue from one of the library. */
function create(call: Call, standard: StandardSeed | undefined, missing: string) {
  // The right is checked before the lookup, so staff without it are not told whether the entry
  // exists.
  needRight(call, 'power_goods')
  const { name, sku_name, thumb, upc, yuan } = found(standard, missing)
  // An entry without a picture gets an empty list of photos.
  const photos = thumb ? [{ url: thumb }] : []
  const skus = [newSku(0, sku_name, yuan, { upc })]
  return { goodsId: addGoods(call.merchant, { name, thumb, photos, skus }).id }
}

/**
 * Takes the price out of an entry before it goes to the client.
 */
const show = ({ yuan: _yuan, ...goods }: StandardSeed) => goods

/** The library of standard goods. */
export default area(({ goods }) => {
  goods.post('/goods/createUpc/', (call) =>
    create(
      call,
      all.find(({ upc }) => upc === call.fields.upc),
      '未查询到该条形码的商品',
    ),
  )
  goods.post('/standard/created/', (call) =>
    create(
      call,
      all.find(({ id }) => String(id) === call.fields.standard_id),
      '标品不存在',
    ),
  )
  goods.post('/standard/index/', ({ merchant, origin }) => {
    const groups = isChain(merchant) ? library : []
    return withOrigin(
      groups.map(({ name, list }) => ({ name, list: list.map(show) })),
      origin,
    )
  })
  goods.post('/standard/search/', ({ merchant, fields, origin }) => {
    const { kw = '' } = fields
    // Part of a name is enough for a match, but a barcode must match in full.
    const known = all.filter(({ name, upc }) => isChain(merchant) && (name.includes(kw) || upc === kw))
    return withOrigin(pageOf(known, fields, 20).data.map(show), origin)
  })
})
