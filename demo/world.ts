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
  /** What the phone said about itself. */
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
  /** Of both back ends, the newest first. */
  orders: DemoOrder[]
  /** Signs the calls of the production assistant. */
  makeToken: string
  /**
   * An area's own records of this merchant, made by `seed` at the first call and shared by all who pass the
   * same function: `const printers = merchant.part(seedPrinters)`
   */
  part<T>(seed: (merchant: Merchant, random: Random) => T): T
  /** Tells the merchant's signed-in phones, or those that `isMeant` for. */
  push(payload: PushPayload, isMeant?: (session: Session) => boolean): void
}

export type World = ReturnType<typeof createWorld>
export type Phone = Partial<Session['device'] & { cid: string }>

/** How a newcomer began: with nothing, whatever is there by the time that an area makes its records. */
const asNewcomer = (merchant: Merchant): Merchant =>
  Object.create(merchant, { shops: { value: [] }, channels: { value: [] } })

/** All state of one demo service. */
export function createWorld() {
  const sessions = new Map<string, Session>()
  const phones = new Map<string, Set<(payload: PushPayload) => void>>()

  /** Tells every phone, or those that `isMeant` for. */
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
        const signedIn = new Map([...sessions.values()].map((session) => [session.cid, session]))
        push(payload, (cid) => {
          const session = signedIn.get(cid)
          return session?.merchant === merchant && isMeant(session)
        })
      },
    }
    merchant.part(seedOrders)
    return merchant
  }
  const merchants = seedMerchants().map(createMerchant)

  return {
    merchants,
    /** By token. */
    sessions,
    /** Of the production service, by access token. */
    makeSessions: new Map<string, Session>(),
    /** Of the accounts that changed theirs, by account id; the others have "demo123". */
    passwords: new Map<string, string>(),
    /** What phones uploaded, by name. */
    files: new Map<string, File>(),
    /** Parts of the app index that tests and demonstrations put in: an advert, a notice, a newer version. */
    appIndex: {} as AppIndex,
    /** The platforms' pages that phones were given to bind or unbind a shop, by their ticket. */
    bindingPages: new Map<string, BindingPage>(),
    /** The pages that phones were given to fill a wallet, by their ticket. */
    payPages: new Map<string, PayPage>(),
    /** The id of the next dispatch shop: one that was deleted never comes back as another. */
    nextPlaceId: 401,
    /** The id of the next online shop. */
    nextShopId: 50_001,
    /** How the push that tells of a bound shop comes: after so many milliseconds, so many times. */
    bindPush: { delay: 0, times: 1 },
    /** What goes wrong on purpose. */
    faults: [] as Fault[],
    push,

    /** Somebody signs up. */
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
      return session
    },

    /** Answers with the access token of the production service. */
    signInMake(merchant: Merchant, account: AccountInfo) {
      const token = crypto.randomUUID()
      const device = { alias: '', type: '', lang: '', ip: '' }
      this.makeSessions.set(token, { token, account, merchant, cid: '', device, since: seconds() })
      return token
    },

    /** A phone listens for pushes. Returns how to stop. */
    listen(cid: string, receive: (payload: PushPayload) => void) {
      const listeners = phones.get(cid) ?? new Set()
      phones.set(cid, listeners.add(receive))
      return () => {
        listeners.delete(receive)
      }
    },
  }
}
