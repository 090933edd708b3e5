/*
 * Gives the address of a binding page and opens aggregated delivery with a courier company for a
 * shop.
 */
import { isAggregated, openJuhe, providerOf } from '../providers'
import { refuse } from '../reply'
import { area } from '../service'
import { accountOf } from '../wallets'

export default area(({ main }) => {
  main.post('/logistic/bindURL/', ({ fields, origin }) => ({
    url: `${origin}/demo/site/bind/?flow=${fields.tag}`,
  }))

  main.post('/logistic/juhe/', ({ fields, merchant }) => {
    // Only the exact text "1" counts as consent; a missing field is refused.
    if (fields.agree_juhe_protocol !== '1') throw refuse('请先同意《聚合配送服务协议》')
    const provider = providerOf(fields.channel)
    if (!isAggregated(provider)) throw refuse(`${provider.name}不支持聚合送`)
    const shop_id = Number(fields.shop_id)
    // An account that the shop already has with the company is reused, so repeating the call opens
    // no second one.
    const account = accountOf(merchant, shop_id, provider.tag) ?? openJuhe(merchant, shop_id, provider.tag)
    return { logistic_id: account.id }
  })
})
