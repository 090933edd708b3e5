import type { LogisticEntry, LogisticList } from '@/types/logistic'
import { found } from './reply'
import {
  providers,
  seedWallets,
  type ProviderAccount,
  type ProviderSeed,
  type Wallet,
} from './seed/logistics'
import type { Call } from './service'
import { accountOf, accountsOf } from './wallets'
import type { Merchant } from './world'

/** Can't be reached through the service's own account. */
const OWN_ACCOUNTS_ONLY = 'vmbs'

export const providerOf = (tag = '') =>
  found(
    providers.find((provider) => provider.tag === tag),
    '配送平台不存在',
  )

/** Whether the service can book its couriers for the merchant. */
export const isAggregated = ({ tag, isLocal }: ProviderSeed) => !isLocal && tag !== OWN_ACCOUNTS_ONLY

const ACCOUNT = 1_000_000
/** Tells a shop's binding from its former ones, and from those of other shops, which may share the account. */
export const bindingId = ({ shop_id, tag, former = 0 }: ProviderAccount) =>
  former * ACCOUNT + shop_id * 100 + providers.findIndex((provider) => provider.tag === tag)
/** The first of a shop's bindings to a provider stands for them all. */
export const firstBinding = (id: number) => id % ACCOUNT

interface Binding {
  /** Fen that the merchant has with the provider already. */
  balance?: number
  /** Of another shop, whose account is shared; or the one that pays for all aggregated couriers. */
  from?: Pick<ProviderAccount, 'id' | 'wallet'>
}

/** From now on the shop can call the provider's couriers. Who had an account with it has this one in its place. */
export function bindProvider(
  merchant: Merchant,
  shop_id: number,
  tag: string,
  { balance = 0, from }: Binding = {},
) {
  const wallets = merchant.part(seedWallets)
  found(
    merchant.shops.find(({ id }) => id === shop_id),
    '门店不存在',
  )
  const provider = providerOf(tag)
  const id = Math.max(90_000, ...wallets.providers.map((account) => account.id)) + 1
  const own: Wallet = { key: `${tag}-${id}`, name: provider.name, recharges: [], charges: [] }
  if (balance) own.recharges.push({ time: 0, amount: balance, platform: '', no: '' })
  const { id: accountId, wallet } = from ?? { id, wallet: own }
  const account: ProviderAccount = { ...provider, id: accountId, shop_id, status: 1, wallet }
  const former = accountOf(merchant, shop_id, tag)
  if (former) return Object.assign(former, account, { former: (former.former ?? 0) + 1 })
  wallets.providers.push(account)
  return account
}

/** The same through the service's own account with the provider. */
export function openJuhe(merchant: Merchant, shop_id: number, tag: string) {
  const { juhe, providers: accounts } = merchant.part(seedWallets)
  const opened = accounts.find((account) => account.tag === tag && account.wallet === juhe)
  const id = opened?.id ?? Math.max(90_000, ...accounts.map((account) => account.id)) + 1
  return bindProvider(merchant, shop_id, tag, { from: { id, wallet: juhe } })
}

/** Orders that are under way stay. */
export function releaseProvider(merchant: Merchant, account: ProviderAccount) {
  const wallets = merchant.part(seedWallets)
  wallets.providers = wallets.providers.filter((each) => each !== account)
}

type Asker = Pick<Call, 'merchant' | 'origin'>

/** A provider as the phone lists it for a shop. */
export function entryOf({ merchant, origin }: Asker, shop_id: number, provider: ProviderSeed): LogisticEntry {
  const { tag, name, auth_type = 'MULTI_AUTH', hasAgreement } = provider
  const account = accountOf(merchant, shop_id, tag)
  return {
    id: account ? bindingId(account) : 0,
    tag,
    name,
    icon_name: tag,
    badge: account?.wallet.key === 'juhe' ? '聚合送' : '',
    status: account?.status ?? 0,
    is_open: account ? 1 : 0,
    is_juhe: 0,
    auth_mode: auth_type,
    is_protocol: hasAgreement ? 1 : 0,
    protocol_url: hasAgreement ? `${origin}/demo/site/agreement/provider` : '',
    customer_service_phone: '4008001234',
  }
}

/** The providers of a shop: bound ones, those of its city and the others. */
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
