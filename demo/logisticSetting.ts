/*
 * Keeps, for each shop, the order of its courier companies and the settings of its accounts. The
 * state lives in the merchant's `seedProviderSettings` part: `orders` by shop id, `settings` by
 * shop, courier and account. Which settings exist isn't stored: it follows from a template that is
 * built at each call, and saving checks field names against it. A dispatch reads the saved extra
 * services back through `bookedOffers`. Whether a courier is on is kept on the account itself, not
 * among the settings.
 */
import type { DispatchEntry, Extra } from '@/types/delivery'
import type { TemplateField } from '@/types/logistic'
import type { ProviderSetting, SettingItem, SettingOption } from '@/types/logisticSetting'
import { seedTerms } from './deliveryPrices'
import { bindingId } from './logisticBinding'
import { refuse } from './reply'
import { isJuhe, providers, type ProviderAccount } from './seed/logistics'
import { seedProviderSettings, settingTemplate } from './seed/logisticSetting'
import { authModes } from './seed/providerAuth'
import { accountsOf } from './wallets'
import type { Merchant } from './world'

const RECOMMENDED = 1
const CHEAP = 2
const OWN = 3

/**
 * A shop that has saved nothing gets the recommended mode and no custom order.
 */
const orderOf = (merchant: Merchant, shop_id: number) =>
  merchant.part(seedProviderSettings).orders.get(shop_id) ?? { mode: RECOMMENDED, tags: [] }

/** Sorts courier companies as the shop has chosen, or by another sort mode. */
export function sortProviders<Provider extends { tag: string }>(
  merchant: Merchant,
  shop_id: number,
  list: Provider[],
  mode = orderOf(merchant, shop_id).mode,
) {
  const { tags } = orderOf(merchant, shop_id)
  const terms = merchant.part(seedTerms)
  const usual = (tag: string) => providers.findIndex((each) => each.tag === tag)
  const ranks: Record<number, (tag: string) => number> = {
    [RECOMMENDED]: usual,
    // Ranks by the fee after the coupon: 800 with a coupon of 300 counts as 500 and comes before
    // 600 without one.
    [CHEAP]: (tag) => terms[tag]!.fee - (terms[tag]!.coupon ?? 0),
    // Couriers missing from the saved order follow it in their usual order. With two saved tags,
    // these rank 0 and 1, and an unsaved courier at position 3 of `providers` ranks 2 + 3 = 5.
    [OWN]: (tag) => (tags.includes(tag) ? tags.indexOf(tag) : tags.length + usual(tag)),
  }
  // `toSorted` leaves the caller's list as it is, and couriers of equal rank keep their sequence.
  return list.toSorted((a, b) => ranks[mode]!(a.tag) - ranks[mode]!(b.tag))
}

export function sortModes(merchant: Merchant, shop_id: number) {
  const modes = [
    { mode: RECOMMENDED, title: '智能推荐', tip: '接单快的排在前面' },
    { mode: CHEAP, title: '价格优先', tip: '起步价低的排在前面' },
    { mode: OWN, title: '自定义', tip: '拖动调整顺序' },
  ]
  const accounts = accountsOf(merchant, shop_id)
  return modes.map((each) => ({
    ...each,
    is_checked: each.mode === orderOf(merchant, shop_id).mode,
    items: sortProviders(merchant, shop_id, accounts, each.mode).map((account) => ({
      id: bindingId(account),
      name: account.name,
      label: account.status ? '' : '已关闭',
    })),
  }))
}

/** Saves how a shop's courier companies are sorted. `ids` lists them as the merchant has arranged them by hand. */
export function saveOrder(merchant: Merchant, shop_id: number, mode: number, ids: number[]) {
  if (![RECOMMENDED, CHEAP, OWN].includes(mode)) throw refuse('请选择排序方式')
  const accounts = accountsOf(merchant, shop_id)
  // An id that no account of the shop has becomes an empty tag, which the check for the custom
  // mode then catches.
  const sorted = ids.map((id) => accounts.find((account) => bindingId(account) === id)?.tag ?? '')
  if (mode === OWN && (sorted.length !== accounts.length || !sorted.every(Boolean))) {
    throw refuse('配送已变化，请重新排序')
  }
  // The other modes ignore `ids` and keep the former custom order, so it is still there when the
  // merchant returns to it.
  const tags = mode === OWN ? sorted : orderOf(merchant, shop_id).tags
  merchant.part(seedProviderSettings).orders.set(shop_id, { mode, tags })
}

/** The extra services of a courier company. */
const extrasOf = (merchant: Merchant, tag: string) =>
  Object.keys(merchant.part(seedTerms)[tag]?.offers ?? {}).map((name) => name.slice('is_'.length) as Extra)

/**
 * Built anew at each call, so a changed category or another kind of account shows at once.
 */
export const templateOf = (merchant: Merchant, account: ProviderAccount) => {
  const { tag, name } = account
  return settingTemplate({
    isJuhe: isJuhe(account),
    business: merchant.info.category,
    extras: extrasOf(merchant, tag),
    form: authModes(tag, name).find((mode) => mode.tag === 'auth_with_params')?.auth_tpl as TemplateField[],
  })
}

const itemsOf = (merchant: Merchant, account: ProviderAccount) =>
  templateOf(merchant, account).flatMap(({ item }) => item as (SettingItem & { options?: SettingOption[] })[])

/** The stored settings of an account. A new account starts without any. */
function storedSetting(merchant: Merchant, { id, shop_id, tag }: ProviderAccount) {
  const { settings } = merchant.part(seedProviderSettings)
  // The shop id is needed because accounts in aggregated delivery can share one id between shops.
  // The account id makes a courier that is bound again under a new id start empty.
  const key = `${shop_id} ${tag} ${id}`
  // Callers write straight into the returned object, so it has to be in the map before they get
  // it.
  if (!settings.has(key)) settings.set(key, {})
  return settings.get(key)!
}

/**
 * Later spreads win: blanks for each field of the template, then what was saved, then the
 * account's own values, which a stored setting can't override. The keys also serve
 * `saveProviderSetting` as the list of names that may be saved.
 */
export function providerSettingOf(merchant: Merchant, account: ProviderAccount): ProviderSetting {
  const items = itemsOf(merchant, account)
  const options = items.flatMap((item) => item.options ?? [])
  const fields = [...items, ...options, ...options.flatMap(({ children = [] }) => children)]
  return {
    ...Object.fromEntries(fields.flatMap(({ field }) => (field ? [[field, '']] : []))),
    service_pkg: '',
    ...storedSetting(merchant, account),
    id: bindingId(account),
    shop_id: account.shop_id,
    status: account.status,
    account_no: account.id,
  }
}

/** Saves one setting, or several with commas between their names. Each extra service also has a field of its own. */
export function saveProviderSetting(
  merchant: Merchant,
  account: ProviderAccount,
  field: string,
  val: string,
) {
  const stored = storedSetting(merchant, account)
  const [fields, values] = [field.split(','), val.split(',')]
  const known = providerSettingOf(merchant, account)
  if (!fields.every((each) => each in known)) throw refuse('该设置项不存在')
  // Switching on or off changes the account and can be refused, so it doesn't go into `stored`.
  if (field === 'status') return turn(merchant, account, Number(val))
  // Finds the checkbox group that a name belongs to, whether the client sent the group's name or
  // those of its options.
  const service = itemsOf(merchant, account).find(
    (item) =>
      item.type === 'checkbox' && [item, ...item.options!].some((each) => fields.includes(each.field ?? '-')),
  )
  if (service) {
    // The group keeps the whole text, and each option gets its own flag. With options 2, 3 and 4,
    // the text `2,4` sets their flags to 1, 0 and 1, so unticked ones are cleared.
    stored[service.field] = val
    for (const option of service.options!) {
      if (option.field) stored[option.field] = values.includes(String(option.value)) ? 1 : 0
    }
  } else if (fields.length === 1) stored[field] = val
  else for (const [index, name] of fields.entries()) stored[name] = values[index] ?? ''
}

/** Switches a courier company on or off. One must stay on, or no order could be delivered. */
function turn(merchant: Merchant, account: ProviderAccount, status: number) {
  // Compares objects, so `account` must be the very one that `accountsOf` returns; a copy would
  // count as another courier.
  const others = accountsOf(merchant, account.shop_id).filter((each) => each !== account)
  if (!status && !others.some((each) => each.status)) throw refuse('请至少保留一家启用的配送')
  account.status = status
}

/** The extra services that an account books for every order: a new dispatch starts with them ticked. */
export function bookedOffers(
  merchant: Merchant,
  account: ProviderAccount | undefined,
): Partial<DispatchEntry> {
  if (!account) return {}
  const stored = storedSetting(merchant, account)
  // A service that was never saved gives `NaN`, which isn't above 0, and so isn't booked.
  const booked = extrasOf(merchant, account.tag).filter((extra) => Number(stored[`extra_is_${extra}`]) > 0)
  return Object.fromEntries(booked.map((extra) => [`is_${extra}`, 2]))
}
