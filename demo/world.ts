import type { AccountInfo, MerchantInfo } from '@/types/account'
import type { Order } from '@/types/order'
import type { PushPayload } from '@/types/push'
import type { SettingConfig } from '@/types/setting'
import type { ShopDetail } from '@/types/shop'
import { createRandom, type Random } from './random'
import type { OnlineShop } from './seed/channels'
import { seedMerchants, type MerchantSeed } from './seed/merchants'

/** One login of one phone. */
export interface Session {
  token: string
  account: AccountInfo
  merchant: Merchant
  /** The phone's push client id. */
  cid: string
  /** What the phone said about itself. */
  device: { alias: string; type: string; lang: string; ip: string }
  /** Unix seconds. */
  since: number
}

export interface Merchant {
  info: MerchantInfo
  accounts: AccountInfo[]
  shops: ShopDetail[]
  channels: OnlineShop[]
  setting: SettingConfig
  /** Newest first, of both back ends. */
  orders: Order[]
  /** Signs the calls of the production assistant. */
  makeToken: string
  /**
   * An area's own records of this merchant, made by `seed` at the first call and shared by all who pass the
   * same function: `const printers = merchant.part(seedPrinters)`
   */
  part<T>(seed: (merchant: Merchant, random: Random) => T): T
}

export type World = ReturnType<typeof createWorld>

export const seconds = () => Math.floor(Date.now() / 1000)

/** All state of one demo service. */
export function createWorld() {
  const merchants = seedMerchants().map(createMerchant)
  const sessions = new Map<string, Session>()
  const passwords = new Map<string, string>()
  const listeners = new Map<string, Set<(payload: PushPayload) => void>>()

  return {
    merchants,
    /** By token. */
    sessions,
    /** Of the accounts that changed theirs, by account id; the others have "demo123". */
    passwords,

    signIn(
      account: AccountInfo,
      phone: { cid?: string; alias?: string; type?: string; lang?: string; ip?: string } = {},
    ) {
      const merchant = merchants.find(({ info }) => String(info.id) === String(account.merchant_id))!
      const { cid = '', alias = '', type = '', lang = '', ip = '' } = phone
      const session = {
        token: crypto.randomUUID(),
        account,
        merchant,
        cid,
        device: { alias, type, lang, ip },
        since: seconds(),
      }
      sessions.set(session.token, session)
      return session
    },

    /** A phone listens for pushes. Returns how to stop. */
    listen(cid: string, receive: (payload: PushPayload) => void) {
      const phones = listeners.get(cid) ?? new Set()
      listeners.set(cid, phones.add(receive))
      return () => {
        phones.delete(receive)
      }
    },

    /** Tells the merchant's signed-in phones, or every phone when none is given; the one that caused it knows. */
    push(payload: PushPayload, merchant?: Merchant, causedBy = '') {
      for (const [cid, phones] of listeners) {
        if (causedBy && cid === causedBy) continue
        const latest = [...sessions.values()].findLast((session) => session.cid === cid)
        if (!merchant || latest?.merchant === merchant) for (const receive of phones) receive(payload)
      }
    },
  }
}

function createMerchant(seed: MerchantSeed): Merchant {
  const parts = new Map<unknown, unknown>()
  const merchant: Merchant = {
    ...seed,
    get orders() {
      return merchant.part(seed.seedOrders)
    },
    part<T>(make: (merchant: Merchant, random: Random) => T) {
      if (!parts.has(make)) parts.set(make, make(merchant, createRandom(`${seed.info.id}${make.name}`)))
      return parts.get(make) as T
    },
  }
  return merchant
}
