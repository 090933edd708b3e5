import { seedServices } from '../paidServices'
import { found, refuse } from '../reply'
import { seedMake } from '../seed/make'
import { area } from '../service'

/** Extra services of the client that cost money. */
export default area(({ main }) => {
  main.post('/plugin/getMerchantToken/', ({ fields, merchant }) => {
    if (fields.tag !== 'ORDER_MAKER') throw refuse('插件不存在')
    return merchant.makeToken
  })

  /** The client can switch services off but not on. Only the production assistant can be switched on, too. */
  main.post('/plugin/switch/', ({ fields, merchant }) => {
    if (fields.tag === 'orderproduction') {
      merchant.part(seedMake).isOpen = fields.status === '1'
      return {}
    }
    if (fields.status !== '0') throw refuse('请联系客服，并通过电脑端开通')
    const switched = merchant.part(seedServices).filter(({ open_status }) => open_status !== undefined)
    const service = found(
      switched.find(({ flag }) => flag === fields.tag),
      '服务不存在',
    )
    service.open_status = 0
    return {}
  })
})
