import { choose, flags, logisticShops } from '../autoDispatch'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { area } from '../service'

export default area(({ main }) => {
  main.get('/logistic/shops/', ({ merchant }) => logisticShops(merchant))

  /** `ids` is the complete new choice for the setting `field`: courier companies and own people of all shops. */
  main.post('/logistic/setting/', ({ account, merchant, fields }) => {
    needAccess(account, 49)
    const { field = '', ids = '' } = fields
    if (!flags.some((flag) => flag === field)) throw refuse('设置项不存在')
    const known = logisticShops(merchant).flatMap(({ logistic }) => logistic.map(({ id }) => String(id)))
    const chosen = ids ? ids.split(',') : []
    if (!chosen.every((id) => known.includes(id))) throw refuse('配送已解绑，请刷新后重新选择')
    choose(merchant, field, chosen.map(Number))
    return {}
  })
})
