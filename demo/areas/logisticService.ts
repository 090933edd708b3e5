/*
 * Shows the balances of a merchant's courier accounts, the ways to recharge them, and opens the
 * pay page for a recharge. Each call draws its accounts from `accountsFor`, so an account of a
 * shop that the staff member can't access is treated as if it didn't exist. An account shared by
 * several shops appears there once per shop, with the same `id` and another `shop_id`; the
 * recharge list joins these into one card, while the other calls pick one of them by its shop.
 */
import type { Balance } from '@/types/my'
import type { RechargeAccount, RechargeInfo } from '@/types/wallet'
import { isTyped } from '@/components/kit/grids'
import { openPayPage, payable } from '../payment'
import { found, pageOf, refuse } from '../reply'
import { accessShops, mayRecharge, maySeeBills, needRecharge } from '../rights'
import { seedWallets, type ProviderAccount } from '../seed/logistics'
import { priceList, rechargeCard, rechargeGuide } from '../seed/rechargeCards'
import { area, type Call } from '../service'
import { balanceOf, weekCost, yuan } from '../wallets'

/** This courier company doesn't tell anybody the balance of an account. */
const SILENT = 'bingex'

/** The accounts with courier companies in the shops that the staff member works for. */
function accountsFor({ merchant, account }: Call) {
  // An empty list rather than a refusal: without the right the lists come back empty, and a single
  // account is reported as not found.
  if (!maySeeBills(account)) return []
  const shops = accessShops(merchant, account).map(({ id }) => id)
  return merchant.part(seedWallets).providers.filter(({ shop_id }) => shops.includes(shop_id))
}

/** The amount to recharge, in fen. Undefined if it is chosen on the pay page, not in the client. */
function amountOf({ recharge_price_list, recharge_mode }: RechargeAccount, { amount, key }: Call['fields']) {
  if (!recharge_price_list) return recharge_mode === 'url_with_params' ? payable(amount) : undefined
  // The list on the card only tells that there is a choice; the chosen entry is looked up by `key`
  // in the shared `priceList`.
  const price = found(
    priceList.find((each) => each.key === key),
    '请选择充值金额',
  )
  // The `amount` that the client sends counts only for the entry where it is typed in. For a fixed
  // price it is ignored.
  return payable(isTyped(price) ? amount : String(price.value))
}

/** The merchant's own accounts with courier companies. */
export default area(({ main }, world) => {
  main.post('/logisticService/getBalanceSelectOptions/', (call) => {
    const accounts = accountsFor(call)
    // Several shops may use one company, so the map keeps one entry for each tag.
    const names = new Map(accounts.map(({ tag, name }) => [tag, name]))
    return {
      shop: call.merchant.shops
        .filter(({ id }) => accounts.some(({ shop_id }) => shop_id === id))
        .map(({ id, title }) => ({ name: title, value: id })),
      logistic: [...names].map(([value, name]) => ({ name, value })),
    }
  })

  main.post('/logisticService/getRechargeList/', (call) => {
    const { merchant, account, origin, fields } = call
    // Without a shop number all shops match. Otherwise the ids are compared as text, because form
    // fields are texts: shop 12 matches '12'.
    const isAsked = ({ shop_id }: { shop_id: number }) =>
      !Number(fields.shop_id) || String(shop_id) === fields.shop_id

    /** Shops that share an account have one card together. */
    function cardOf(users: ProviderAccount[]): RechargeAccount {
      // Needs at least one user, which holds because the ids below are taken from the same
      // accounts that are grouped here.
      const [{ id, tag, name }] = users as [ProviderAccount]
      const shops = users.map((user) => ({
        shop_id: user.shop_id,
        shop_name: merchant.shops.find((shop) => shop.id === user.shop_id)!.title,
        cost_amount: weekCost(merchant, user) / 100,
      }))
      // The shop asked for, or the first one if none was, also gives its fields to the card
      // itself. `rechargeCard` is spread last, so where it sets `rechargeable` it overrules the
      // staff member's right.
      return {
        logistic_id: id,
        logistic_tag: tag,
        logistic_tag_name: name,
        ...shops.find(isAsked),
        shops,
        rechargeable: mayRecharge(account) ? 1 : 0,
        ...rechargeCard(users[0]!, origin),
      }
    }

    const accounts = accountsFor(call).filter(({ tag }) => [tag, ''].includes(fields.logistic_tag ?? ''))
    // The asked shop only picks the ids; the cards are then built from all accounts with these
    // ids. If shops 1 and 2 share an account, asking for shop 2 gives one card that lists both.
    // Pages count cards, not shops.
    const ids = [...new Set(accounts.filter(isAsked).map(({ id }) => id))]
    const { data, isLast } = pageOf(ids, { page: fields.page })
    const cards = data.map((id) => cardOf(accounts.filter((each) => each.id === id)))
    return { data: cards, isLast: isLast ? 1 : 0 }
  })

  main.post('/logisticService/getBalance/', (call): Balance => {
    const { logistic_id, shop_id } = call.fields
    // Both ids are needed, since shops can share an account. The space keeps them apart: account 1
    // of shop 23 would otherwise read the same as account 12 of shop 3.
    const { tag, wallet } = found(
      accountsFor(call).find((each) => `${each.id} ${each.shop_id}` === `${logistic_id} ${shop_id}`),
      '配送账号不存在',
    )
    // The 0 isn't a real balance; the tip tells the reader to look it up with the company itself.
    if (tag === SILENT) return { balance: 0, tips: '请到闪送查看' }
    return { balance: yuan(balanceOf(call.merchant, wallet)), tips: '' }
  })

  main.post('/logisticService/getRechargeInfo/', (call): RechargeInfo => {
    needRecharge(call.account)
    const { shop_id, tag } = call.fields
    const account = found(
      accountsFor(call).find((each) => each.tag === tag && String(each.shop_id) === shop_id),
      '配送账号不存在',
    )
    // Both refusals come before `openPayPage`, so no page is opened for them. Only an explicit 0
    // blocks the recharge: a card without `rechargeable` passes.
    const card = rechargeCard(account, call.origin)
    if (card.rechargeable === 0) throw refuse(`${account.name}不支持在线充值`)
    if (card.mode === 2) throw refuse('请在聚合送钱包充值')
    // `amountOf` runs before the page is opened, so an unknown price key is refused first.
    return {
      url: openPayPage(world, call, account.wallet, { amount: amountOf(card, call.fields) }),
      app_pname: `cn.${tag}.merchant`,
      app_scheme: `${tag}merchant://`,
      app_open_url: `${call.origin}/demo/site/help/page/?id=company`,
      recharge_guide: rechargeGuide(account.name),
    }
  })
})
