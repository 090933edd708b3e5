import type { AccountInfo, MerchantInfo } from '@/types/account'
import type { AppIndex } from '@/types/app'
import type { PushPayload } from '@/types/push'
import type { SettingConfig } from '@/types/setting'
import type { ShopDetail } from '@/types/shop'
import type { BindingPage } from './channelBinding'
import type { Fault } from './faults'
import type { DemoOrder } from './orders'
import type { PayPage } from './payment'
import { createRandom, type Random } from './random'
import type { DemoShop } from './seed/channels'
import { newMerchant, seedMerchants, type MerchantSeed } from './seed/merchants'
import { seedOrders } from './seed/orders'
import { seconds } from './time'

/** One login of one phone. */
export interface Session {
  token: string
  account: AccountInfo
  merchant: Merchant
  /** The phone's push client id. */
  cid: string
  /** What the phone told about itself at the login. */
  device: { alias: string; type: string; lang: string; ip: string }
  /** Unix seconds. */
  since: number
}

export interface Merchant {
  name: string
  info: MerchantInfo
  accounts: AccountInfo[]
  shops: ShopDetail[]
  channels: DemoShop[]
  setting: SettingConfig
  /** The orders of both back ends, the newest first. */
  orders: DemoOrder[]
  /** Names the merchant in the calls of the production assistant. */
  makeToken: string
  /**
   * An area's own records of this merchant, made by `seed` at the first call and shared by all who pass the
   * same function: `const printers = merchant.part(seedPrinters)`
   */
  part<T>(seed: (merchant: Merchant, random: Random) => T): T
  /** Sends a push to the merchant's signed-in phones, or only to those for which `isMeant` is true. */
  push(payload: PushPayload, isMeant?: (session: Session) => boolean): void
}

export type World = ReturnType<typeof createWorld>
export type Phone = Partial<Session['device'] & { cid: string }>

/**
 * A new merchant without its shops. An area makes its records at the first call, when there may already be shops: for
 * these it would make up a past that the merchant doesn't have.
 */
const asNewcomer = (merchant: Merchant): Merchant =>
  Object.create(merchant, { shops: { value: [] }, channels: { value: [] } })

/** All state of one demo service. */
export function createWorld() {
  const sessions = new Map<string, Session>()
  const phones = new Map<string, Set<(payload: PushPayload) => void>>()
  /** The login whose pushes a phone gets, by push client id: the one with which it has signed in or started last. */
  const reached = new Map<string, Session>()

  /** Sends a push to every phone, or only to those for which `isMeant` is true. */
  function push(payload: PushPayload, isMeant: (cid: string) => boolean = () => true) {
    for (const [cid, listeners] of phones) if (isMeant(cid)) for (const receive of listeners) receive(payload)
  }

  function createMerchant(seed: MerchantSeed) {
    const parts = new Map<unknown, unknown>()
    const isNewcomer = !seed.shops.length
    const merchant: Merchant = {
      ...seed,
      orders: [],
      part<T>(make: (merchant: Merchant, random: Random) => T) {
        if (!parts.has(make)) {
          const random = createRandom(`${seed.info.id}${make.name}`)
          parts.set(make, make(isNewcomer ? asNewcomer(merchant) : merchant, random))
        }
        return parts.get(make) as T
      },
      push(payload, isMeant = () => true) {
        push(payload, (cid) => {
          const session = reached.get(cid)
          return session?.merchant === merchant && sessions.has(session.token) && isMeant(session)
        })
      },
    }
    merchant.part(seedOrders)
    return merchant
  }
  const merchants = seedMerchants().map(createMerchant)

  return {
    merchants,
    /** Logins, by token. */
    sessions,
    /** Logins at the production service, by access token. */
    makeSessions: new Map<string, Session>(),
    /** Passwords that were changed, by account id. All other accounts have "demo123". */
    passwords: new Map<string, string>(),
    /** Uploaded files, by name. */
    files: new Map<string, File>(),
    /** Parts that tests and demonstrations put into the reply of "/app/index/": an advert, a notice ... */
    appIndex: {} as AppIndex,
    /** The binding pages of sales platforms and courier companies, by the ticket in their address. */
    bindingPages: new Map<string, BindingPage>(),
    /** The pages on which wallets are recharged, by the ticket in their address. */
    payPages: new Map<string, PayPage>(),
    /** The id of the next employee's account. What a deleted account has left behind stays with its own id. */
    nextAccountId: 2101,
    /** The id of the next shop. The id of a deleted shop isn't used again. */
    nextPlaceId: 401,
    /** The id of the next online shop. */
    nextShopId: 50_001,
    /** The push about a newly bound shop comes `delay` milliseconds later and `times` times. */
    bindPush: { delay: 0, times: 1 },
    /** Faults that tests and demonstrations have switched on. */
    faults: [] as Fault[],
    push,

    /** A new merchant signs up. */
    addMerchant(about: Parameters<typeof newMerchant>[1]) {
      const ids = merchants.map(({ info }) => Number(info.id))
      const merchant = createMerchant(newMerchant(Math.max(3000, ...ids) + 1, about))
      merchants.push(merchant)
      return merchant
    },

    signIn(account: AccountInfo, { cid = '', alias = '', type = '', lang = '', ip = '' }: Phone = {}) {
      const merchant = merchants.find(({ info }) => String(info.id) === String(account.merchant_id))!
      const device = { alias, type, lang, ip }
      const session: Session = {
        token: crypto.randomUUID(),
        account,
        merchant,
        cid,
        device,
        since: seconds(),
      }
      sessions.set(session.token, session)
      reached.set(cid, session)
      return session
    },

    /** A phone says that it can be reached under this push client id. */
    announce(session: Session, cid: string) {
      session.cid = cid
      reached.set(cid, session)
    },

    /** Signs in to the production service, and returns the access token. */
    signInMake(merchant: Merchant, account: AccountInfo) {
      const token = crypto.randomUUID()
      const device = { alias: '', type: '', lang: '', ip: '' }
      this.makeSessions.set(token, { token, account, merchant, cid: '', device, since: seconds() })
      return token
    },

    /** A phone listens for pushes. Returns the function that ends this. */
    listen(cid: string, receive: (payload: PushPayload) => void) {
      const listeners = phones.get(cid) ?? new Set()
      phones.set(cid, listeners.add(receive))
      return () => {
        listeners.delete(receive)
      }
    },
  }
}
