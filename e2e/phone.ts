import type { serveClient } from '../demo/serve'

export type Service = Awaited<ReturnType<typeof serveClient>>

export interface Login {
  username: string
  password: string
}

export const superAdmin: Login = { username: 'demo', password: 'demo123' }

/** What a phone has stored after its first use: consent given, guides seen. */
const seen = {
  privacyPrompt: '1',
  saasPrivacy: { date: '29991231' },
  guideInfo: { version: '3.0', order: true, orderIndex: true, setting: true },
  checkSetting: { index_order: 1 },
  goodsCache: { guide: 1 },
  goodsGuide: { flag: true },
  orderPickCache: { guide: 1 },
  reviewsCache: { guide: 1 },
}

async function signIn(service: Service, account: Login) {
  const pushClientId = crypto.randomUUID()
  const body = new URLSearchParams({ ...account, cid: pushClientId, token: '', uuid: '', v: '6.8.9' })
  const reply = await fetch(`${service.url}/demo/main/login/in/`, { method: 'POST', body })
  const { data, message } = await reply.json()
  if (!data) throw new Error(`Sign-in refused: ${message}`)
  const accountInfo = { ...data.accountInfo, token: data.token }
  return { accountInfo, merchantInfo: data.merchantInfo, pushClientId }
}

/** The storage of a phone after its first use, signed in with this account. Records of null are left out. */
export async function phoneRecords(service?: Service, as?: Login, more: Record<string, unknown> = {}) {
  const session = service && as ? await signIn(service, as) : {}
  return Object.entries({ ...seen, ...session, ...more })
    .filter(([, value]) => value !== null)
    .map(([name, value]) => ({ name, value: typeof value === 'string' ? value : JSON.stringify(value) }))
}
