import { found, refuse } from '../reply'
import { providers, seedWallets } from '../seed/logistics'
import { area } from '../service'

export default area(({ main }) => {
  main.post('/logistic/bindURL/', ({ fields, origin }) => ({
    url: `${origin}/demo/site/bind/?flow=${fields.tag}`,
  }))

  main.post('/logistic/juhe/', ({ fields, merchant }) => {
    if (fields.agree_juhe_protocol !== '1') throw refuse('请先同意《聚合配送服务协议》')
    const provider = found(
      providers.find(({ tag }) => tag === fields.channel),
      '配送平台不存在',
    )
    const wallets = merchant.part(seedWallets)
    const shop_id = Number(fields.shop_id)
    const opened = wallets.providers.filter(({ tag }) => tag === provider.tag)
    const own = opened.find((account) => account.shop_id === shop_id)
    if (own) return { logistic_id: own.id }
    const id =
      opened.find(({ wallet }) => wallet === wallets.juhe)?.id ??
      Math.max(...wallets.providers.map((account) => account.id)) + 1
    wallets.providers.push({ ...provider, id, shop_id, wallet: wallets.juhe })
    return { logistic_id: id }
  })
})
