import { catalogueOf, needRight, needUnlocked, note, powerOf } from '../goods'
import { found, refuse } from '../reply'
import { area } from '../service'

export default area(({ goods: service }) => {
  service.post('/goods/priceChainMerchant/', (call) => !!powerOf(call).isSuperPrice)

  service.post('/goods/stopAct/', (call) => {
    const { skusId, channel = '' } = call.fields
    const goods = found(
      catalogueOf(call.merchant).goods.find(({ skus }) => skus.some(({ id }) => String(id) === skusId)),
      '规格不存在',
    )
    needRight(call, 'power_act')
    needUnlocked(call, goods)
    const { act_source_id } = goods.skus.find(({ id }) => String(id) === skusId)!
    if (!act_source_id[channel]) throw refuse('活动不存在或已结束')
    delete act_source_id[channel]
    note(call, goods, '结束活动')
  })
})
