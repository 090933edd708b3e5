/*
 * Answers the calls that open aggregated delivery for a merchant's shops: one company for one
 * shop, several for one shop, or several for many shops. `openable` gives the candidates of a
 * shop, and `refusalOf` tells why the shop is turned down for one of them. The calls that open
 * something go through `needConsent` first, while the two that only list companies check the right
 * alone.
 */
import type { JuheResult } from '@/types/logistic'
import type { ShopDetail } from '@/types/shop'
import { providerOf } from '../logisticBinding'
import { openable, openJuhe, refusalOf } from '../logisticJuhe'
import { refuse } from '../reply'
import { needProviders } from '../rights'
import { isAggregated, type ProviderSeed } from '../seed/logistics'
import { area, type Call, type Fields } from '../service'
import { shopWith } from '../shops'
import type { Merchant } from '../world'

const offer = ({ tag, name }: ProviderSeed) => ({ tag, name })

/**
 * Empty parts are dropped because splitting a missing `tag` gives one empty text, which would
 * otherwise be looked up as a company.
 */
const askedFor = ({ tag = '' }: Fields) => tag.split(',').filter(Boolean).map(providerOf)

const shopOf = ({ merchant, fields }: Call) => shopWith(merchant, fields.shop_id)

/** The shops for which courier companies are opened: `shop_id` 0 stands for all. */
const shopsOf = (call: Call) => (Number(call.fields.shop_id) ? [shopOf(call)] : call.merchant.shops)

/** The courier companies that the service proposes for a shop: only those that don't refuse it. */
const proposedFor = (merchant: Merchant, shop: ShopDetail) =>
  openable(merchant, shop).filter((provider) => !refusalOf(shop, provider))

function needConsent({ account, fields }: Call) {
  needProviders(account)
  // A missing flag is refused too: only the text '1' counts as consent.
  if (fields.agree_juhe_protocol !== '1') throw refuse('请先同意《聚合配送服务协议》')
}

/** Aggregated delivery (聚合送): courier companies that Quelvor opens in its own name. */
export default area(({ main }) => {
  main.post('/logistic/juhe/', (call) => {
    needConsent(call)
    const { merchant, fields } = call
    const shop = shopOf(call)
    const provider = providerOf(fields.channel)
    if (!isAggregated(provider)) throw refuse(`${provider.name}不支持聚合送`)
    const refusal = refusalOf(shop, provider)
    if (refusal) throw refuse(refusal.msg)
    return { logistic_id: openJuhe(merchant, shop.id, provider.tag).id }
  })

  main.get('/logistic/getJuheMultiOpenList/', (call) => {
    needProviders(call.account)
    return openable(call.merchant, shopOf(call)).map(offer)
  })

  main.post('/logistic/juheMultiOpen/', (call): JuheResult => {
    needConsent(call)
    const { merchant, fields } = call
    const shop = shopOf(call)
    // Companies that aren't openable are dropped without a message, so they don't show up among
    // the failures. `includes` compares objects, so `providerOf` and `openable` must hand out the
    // same ones.
    const wanted = askedFor(fields).filter((provider) => openable(merchant, shop).includes(provider))
    // One refusal doesn't stop the others. With three companies wanted and one refused, two are
    // opened and one row is left, because a success returns an empty list that `flatMap` removes.
    const failures = wanted.flatMap((provider) => {
      const refusal = refusalOf(shop, provider)
      if (!refusal) openJuhe(merchant, shop.id, provider.tag)
      return refusal ? { ...offer(provider), ...refusal } : []
    })
    return {
      data: failures.map(({ tag, name, msg }) => ({ tag, name, msg })),
      modify: failures.some(({ modify }) => modify) ? 1 : 0,
    }
  })

  main.post('/logistic/checkOpenJuhe/', (call) => {
    needProviders(call.account)
    // A missing `shop_id` also means all shops here, since `Number` makes it NaN. Two shops may
    // propose the same company, so the `Set` below keeps it once.
    const proposed = shopsOf(call).flatMap((shop) => proposedFor(call.merchant, shop))
    return {
      tips: '以下配送可以通过<b>聚合送</b>直接开通，无需注册账号，充值一次即可呼叫全部配送。',
      logistic: [...new Set(proposed)].map(offer),
    }
  })

  main.post('/logistic/openAllJuhe/', (call) => {
    needConsent(call)
    const wanted = askedFor(call.fields)
    for (const shop of shopsOf(call)) {
      // Worked out anew for each shop, so the same request may open different companies in
      // different shops. Refused ones are skipped without a message.
      const opened = proposedFor(call.merchant, shop).filter((provider) => wanted.includes(provider))
      for (const { tag } of opened) openJuhe(call.merchant, shop.id, tag)
    }
  })
})
