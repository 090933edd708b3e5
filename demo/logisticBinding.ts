import type { LogisticEntry, LogisticList } from '@/types/logistic'
import { found } from './reply'
import {
  emptyWallet,
  isAggregated,
  isJuhe,
  providers,
  seedWallets,
  type ProviderAccount,
  type ProviderSeed,
} from './seed/logistics'
import type { Call } from './service'
import { accountOf, accountsOf } from './wallets'
import type { Merchant } from './world'

export const providerOf = (tag = '') =>
  found(
    providers.find((provider) => provider.tag === tag),
    '配送平台不存在',
  )

const ACCOUNT = 1_000_000
/** The id of a shop's binding to a courier company. A new binding gets a new id, so that old pages can't change it. */
export const bindingId = ({ shop_id, tag, former = 0 }: ProviderAccount) =>
  former * ACCOUNT + shop_id * 100 + providers.findIndex((provider) => provider.tag === tag)
/** The id of a shop's first binding to a courier company, which stands for all later ones. */
export const firstBinding = (id: number) => id % ACCOUNT

/** An account with a courier company. Several shops can share one. */
type Account = Pick<ProviderAccount, 'id' | 'wallet' | 'login'>

export const nextAccountId = (merchant: Merchant) =>
  Math.max(90_000, ...merchant.part(seedWallets).providers.map(({ id }) => id)) + 1

/**
 * Binds a courier company to a shop. The account replaces one that the shop already has with it. What `own` doesn't name
 * is that of a new account, opened with the shop's phone number.
 */
export function bindProvider(merchant: Merchant, shop_id: number, tag: string, own: Partial<Account> = {}) {
  const provider = providerOf(tag)
  const { mobile = '' } = merchant.shops.find((shop) => shop.id === shop_id) ?? {}
  const { id = nextAccountId(merchant), login = mobile } = own
  const { wallet = emptyWallet(`${tag}-${id}`, provider.name) } = own
  const account: ProviderAccount = { ...provider, id, shop_id, status: 1, wallet, login }
  const former = accountOf(merchant, shop_id, tag)
  if (former) return Object.assign(former, account, { former: (former.former ?? 0) + 1 })
  const count = merchant.part(seedWallets).providers.push(account)
  if (count === 1) merchant.push({ type: 'update_menu' })
  return account
}

/** Binds a company with an account that the merchant has had for a long time, and in which some money is left. */
export function bindOldAccount(merchant: Merchant, shop_id: number, tag: string, login?: string) {
  const { wallet } = bindProvider(merchant, shop_id, tag, { login })
  wallet.recharges.push({ time: 0, amount: providerOf(tag).fee * 25, platform: '', no: '' })
}

/** Unbinds a courier company from a shop. Orders that are under way stay with it. */
export function releaseProvider(merchant: Merchant, account: ProviderAccount) {
  const wallets = merchant.part(seedWallets)
  wallets.providers = wallets.providers.filter((each) => each !== account)
}

type Asker = Pick<Call, 'merchant' | 'origin'>

/** A courier company as the client lists it for a shop. */
export function entryOf({ merchant, origin }: Asker, shop_id: number, provider: ProviderSeed): LogisticEntry {
  const { tag, name, auth_type = 'MULTI_AUTH', hasAgreement } = provider
  const account = accountOf(merchant, shop_id, tag)
  return {
    id: account ? bindingId(account) : 0,
    tag,
    name,
    icon_name: tag,
    badge: account && isJuhe(account) ? '聚合送' : '',
    status: account?.status ?? 0,
    is_open: account ? 1 : 0,
    is_juhe: 0,
    auth_mode: auth_type,
    is_protocol: hasAgreement ? 1 : 0,
    protocol_url: hasAgreement ? `${origin}/demo/site/agreement/provider` : '',
    customer_service_phone: '4008001234',
  }
}

/** A shop's courier companies: the bound ones, then those that work everywhere, then those of a few cities only. */
export function providerList(asker: Asker, shop_id: number): LogisticList {
  const bound = accountsOf(asker.merchant, shop_id)
  const free = providers.filter(({ tag }) => !bound.some((account) => account.tag === tag))
  const show = (provider: ProviderSeed) => entryOf(asker, shop_id, provider)
  return {
    bind: bound.map(show),
    city: free.filter(({ isLocal }) => !isLocal).map(show),
    other: free.filter(({ isLocal }) => isLocal).map(show),
    juhe_multi_open_enable: free.some(isAggregated),
  }
}
