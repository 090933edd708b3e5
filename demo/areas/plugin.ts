import { refuse } from '../reply'
import { area } from '../service'

/** Paid helpers of the client. */
export default area(({ main }) => {
  main.post('/plugin/getMerchantToken/', ({ fields, merchant }) => {
    if (fields.tag !== 'ORDER_MAKER') throw refuse('插件不存在')
    return merchant.makeToken
  })
})
