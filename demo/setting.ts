import type { SettingConfig } from '@/types/setting'
import { seconds } from './time'
import type { Merchant, Session } from './world'

/** Settings of these types are an account's own. They override the merchant's settings. */
const ownTypes = ['account', 'account_setting', 'manage']

const seedOwn = () => new Map<string, SettingConfig>()
const seedStamp = () => ({ time: seconds() })
const seedPrinter = () => ({ order_print_confirm: 2 })

export const printerSetting = (merchant: Merchant): Record<string, number> => merchant.part(seedPrinter)
/** When the merchant's settings changed last. Phones that know an older time load the settings again. */
export const settingStamp = (merchant: Merchant) => merchant.part(seedStamp)

export const settingOf = ({ merchant, account }: Pick<Session, 'merchant' | 'account'>): SettingConfig => ({
  ...merchant.setting,
  ...account.other_access,
  ...merchant.part(seedOwn).get(String(account.id)),
})

/** Tells the merchant's phones that settings have changed, except the one that did it. Returns the new stamp. */
export function tellOfSettings(merchant: Merchant, changer?: Session) {
  const stamp = settingStamp(merchant)
  stamp.time = Math.max(seconds(), stamp.time + 1)
  merchant.push({ type: 'update_setting' }, ({ cid }) => !cid || cid !== changer?.cid)
  return stamp.time
}

/** Saves one key and tells the merchant's other phones. Returns the new stamp. */
export function saveSetting(session: Session, type: string, field: string, value: string) {
  const { merchant, account } = session
  const kept = value !== '' && Number.isFinite(Number(value)) ? Number(value) : value
  if (ownTypes.includes(type)) {
    const own = merchant.part(seedOwn)
    own.set(String(account.id), { ...own.get(String(account.id)), [field]: kept })
  } else {
    merchant.setting[field] = kept
  }
  return tellOfSettings(merchant, session)
}
