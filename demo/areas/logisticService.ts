import type { Balance } from '@/types/my'
import type { RechargeAccount, RechargeInfo } from '@/types/wallet'
import { isTyped } from '@/components/kit/grids'
import { yuan } from '../deliveryRecords'
import { openPayPage, payable } from '../payment'
import { found, pageOf, refuse } from '../reply'
import { mayRecharge, maySeeBills, needRecharge } from '../rights'
import { seedWallets, type ProviderAccount } from '../seed/logistics'
import { aggregatedCard, priceList, rechargeCards, rechargeGuide } from '../seed/rechargeCards'
import { area, type Call } from '../service'
import { accessShops } from '../shops'
import { balanceOf, weekCost } from '../wallets'

/** Tells nobody what an account with it holds. */
const SILENT = 'bingex'
/** Tells it with the account. */
const QUICK = 'fengniao'
/** Knows shops by the names under which they were registered. */
const FORMAL = 'huolala'

/** Those of the shops that a staff member works for. */
function accountsFor({ merchant, account }: Call) {
  if (!maySeeBills(account)) return []
  const shops = accessShops(merchant, account).map(({ id }) => id)
  return merchant.part(seedWallets).providers.filter(({ shop_id }) => shops.includes(shop_id))
}

/** One for all shops that share the account; the first is the one on show. */
function cardOf({ merchant, account, origin }: Call, users: ProviderAccount[]): RechargeAccount {
  const [{ id, tag, name, wallet }] = users as [ProviderAccount]
  const suffix = tag === FORMAL ? '城市配送中心暨线上体验旗舰店' : ''
  const shops = users.map(({ shop_id }) => ({
    shop_id,
    shop_name: merchant.shops.find((shop) => shop.id === shop_id)!.title + suffix,
    cost_amount: weekCost(merchant, wallet, shop_id, tag) / 100,
  }))
  return {
    logistic_id: id,
    logistic_tag: tag,
    logistic_tag_name: name,
    ...shops[0],
    shops,
    rechargeable: mayRecharge(account) ? 1 : 0,
    ...(tag === QUICK && { balance: yuan(balanceOf(merchant, wallet)) }),
    ...(wallet === merchant.part(seedWallets).juhe
      ? aggregatedCard
      : rechargeCards(`${origin}/demo/site`)[tag]),
  }
}

/** Fen, when the phone lets the amount be chosen. */
function amountOf(card: RechargeAccount, { amount, key }: Call['fields']) {
  if (card.recharge_price_list) {
    const entry = found(
      priceList.find((each) => each.key === key),
      '请选择充值金额',
    )
    return payable(isTyped(entry) ? amount : String(entry.value))
  }
  return card.recharge_mode === 'url_with_params' ? payable(amount) : undefined
}

/** The merchant's own accounts with providers. */
export default area(({ main }, world) => {
  main.post('/logisticService/getBalanceSelectOptions/', (call) => {
    const accounts = accountsFor(call)
    const names = new Map(accounts.map(({ tag, name }) => [tag, name]))
    return {
      shop: call.merchant.shops
        .filter(({ id }) => accounts.some(({ shop_id }) => shop_id === id))
        .map(({ id, title }) => ({ name: title, value: id })),
      logistic: [...names].map(([value, name]) => ({ name, value })),
    }
  })

  main.post('/logisticService/getRechargeList/', (call) => {
    const { logistic_tag, shop_id } = call.fields
    const accounts = accountsFor(call)
      .filter(({ tag }) => !logistic_tag || tag === logistic_tag)
      // The shop that is asked for stands first on its card.
      .sort((a, b) => Number(String(b.shop_id) === shop_id) - Number(String(a.shop_id) === shop_id))
    const asked = accounts.filter((each) => !Number(shop_id) || String(each.shop_id) === shop_id)
    const ids = [...new Set(asked.map(({ id }) => id))]
    const { data, isLast } = pageOf(ids, { page: call.fields.page })
    const cards = data.map((id) =>
      cardOf(
        call,
        accounts.filter((each) => each.id === id),
      ),
    )
    return { data: cards, isLast: isLast ? 1 : 0 }
  })

  main.post('/logisticService/getBalance/', (call): Balance => {
    const { logistic_id, shop_id } = call.fields
    const account = found(
      accountsFor(call).find((each) => `${each.id} ${each.shop_id}` === `${logistic_id} ${shop_id}`),
      '配送账号不存在',
    )
    if (account.tag === SILENT) return { balance: 0, tips: '请到闪送查看' }
    return { balance: yuan(balanceOf(call.merchant, account.wallet)), tips: '' }
  })

  main.post('/logisticService/getRechargeInfo/', (call): RechargeInfo => {
    needRecharge(call.account)
    const { shop_id, tag } = call.fields
    const account = found(
      accountsFor(call).find((each) => each.tag === tag && String(each.shop_id) === shop_id),
      '配送账号不存在',
    )
    const card = cardOf(call, [account])
    if (!card.rechargeable) throw refuse(`${account.name}不支持在线充值`)
    if (card.mode === 2) throw refuse('请在聚合送钱包充值')
    return {
      url: openPayPage(world, call, {
        wallet: account.wallet,
        payee: `${account.name}（${card.shop_name}）`,
        amount: amountOf(card, call.fields),
        platform: '微信支付',
      }),
      app_pname: `cn.${tag}.merchant`,
      app_scheme: `${tag}merchant://`,
      app_open_url: `${call.origin}/demo/site/help/page/?id=56`,
      recharge_guide: rechargeGuide(account.name),
    }
  })
})
