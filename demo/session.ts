import type { AccountInfo } from '@/types/account'
import { seconds, stamp } from './time'
import type { Merchant, Phone, Session, World } from './world'

type Login = Pick<Session, 'cid' | 'device' | 'since'>

const day = 86_400

/** Earlier logins of phones, by account id, the latest first. A new merchant has none. */
const seedPast = (merchant: Merchant) =>
  new Map<string, Login[]>(
    (merchant.shops.length ? merchant.accounts : []).map(({ id }) => [
      String(id),
      [
        {
          cid: `${id}a`,
          device: { alias: '店里的平板', type: 'HUAWEI MatePad 11', lang: 'zh-CN', ip: '' },
          since: seconds() - 3 * day,
        },
        {
          cid: `${id}b`,
          device: { alias: 'Apple iOS', type: 'Apple iPhone 13', lang: 'zh-CN', ip: '' },
          since: seconds() - 12 * day,
        },
      ],
    ]),
  )

const sessionsOf = ({ sessions }: World, { id }: AccountInfo) =>
  [...sessions.values()].filter(({ account }) => account.id === id).reverse()

/** The phones on which an account has signed in: first those that still are, then the others. */
export function devicesOf(world: World, { account, merchant, cid }: Session) {
  const past = merchant.part(seedPast).get(String(account.id)) ?? []
  const online = sessionsOf(world, account)
  const seen = new Set<string>()
  return [...online, ...past]
    .filter((login) => !seen.has(login.cid) && seen.add(login.cid))
    .map((login) => ({
      deviceAlias: login.device.alias.trim() || '未知设备',
      time: stamp(login.since),
      address: '浙江省杭州市',
      deviceType: login.device.type.trim() || '未知型号',
      version: '6.8.9',
      is_current: login.cid === cid ? 1 : 0,
      status: online.includes(login as Session) ? 1 : 0,
      cid: login.cid,
    }))
}

/** The code that every phone number gets by text message. */
export const smsCode = '123456'

/** Signs a phone in. Returns the reply that it gets. */
export function signIn(world: World, account: AccountInfo, phone: Phone) {
  const { token, merchant } = world.signIn(account, phone)
  return { token, accountInfo: account, merchantInfo: merchant.info }
}

/**
 * Signs an account out everywhere, from the production service too. Its phones, but for the one that asks for this,
 * are told that the account has changed: they read it again, and so learn that they are signed out.
 */
export function endSessions(world: World, account: AccountInfo, caller?: Session) {
  const sessions = sessionsOf(world, account)
  for (const session of sessions) endSession(world, session)
  const phones = sessions.map(({ cid }) => cid)
  world.push({ type: 'update_account' }, (cid) => cid !== caller?.cid && phones.includes(cid))
  for (const session of world.makeSessions.values()) {
    if (session.account === account) world.makeSessions.delete(session.token)
  }
}

export function endSession(world: World, { token, account, merchant, cid, device, since }: Session) {
  world.sessions.delete(token)
  const past = merchant.part(seedPast)
  const others = (past.get(String(account.id)) ?? []).filter((login) => login.cid !== cid)
  past.set(String(account.id), [{ cid, device, since }, ...others])
}
