import { seedServices } from '../paidServices'
import { found, refuse } from '../reply'
import { area } from '../service'

/** Services that a phone can switch off, never on. */
const switchable = ['sms', 'express', 'express_delivery']

/** Paid helpers of the client. */
export default area(({ main }) => {
  main.post('/plugin/getMerchantToken/', ({ fields, merchant }) => {
    if (fields.tag !== 'ORDER_MAKER') throw refuse('插件不存在')
    return merchant.makeToken
  })

  main.post('/plugin/switch/', ({ fields, merchant }) => {
    const { tag = '', status } = fields
    const service = merchant.part(seedServices).find(({ flag }) => flag === tag && switchable.includes(tag))
    if (status !== '0') throw refuse('请联系客服，并通过电脑端开通')
    found(service, '服务不存在').open_status = 0
    return {}
  })
})
