/*
 * Checks a signed call and turns it into fields, token and merchant. The caller signs five values
 * joined in a fixed order; `readSigned` has `signatureOf` build the same signature and compares
 * the two. The fields in `data` are parsed only after app, signature, clock and merchant have been
 * accepted.
 */
import { createHmac, timingSafeEqual } from 'node:crypto'
import type { Context } from 'hono'
import { refuse } from './reply'
import type { Fields } from './service'
import type { World } from './world'

/** How far the caller's clock may be off, in seconds. */
const tolerance = 600

interface SignedBody {
  app_key: string
  data: string
  timestamp: number
  token: string
  signature: string
  request_id: string
}

export function signatureOf(
  command: string,
  { app_key, data, timestamp, token }: Omit<SignedBody, 'signature' | 'request_id'>,
) {
  const text = `app_key=${app_key},command=${command},data=${data},timestamp=${timestamp},token=${token}`
  const key = import.meta.env.VITE_MAKE_SIGN_KEY ?? ''
  // Base64 in its URL form: `+` becomes `-` and `/` becomes `_`, while a `=` at the end stays.
  return createHmac('sha256', key).update(text).digest('base64').replaceAll('+', '-').replaceAll('/', '_')
}

/** Reads a production assistant's call: the signed text `data` has its fields, `token` names the merchant. */
export async function readSigned(context: Context, { merchants }: World) {
  const body = await context.req.json<SignedBody>().catch(() => {
    throw refuse('请求格式错误', 400)
  })
  // For a path that ends in a slash this is its last name: `/a/b/` splits into '', a, b and ''.
  const command = context.req.path.split('/').at(-2) ?? ''
  const expected = Buffer.from(signatureOf(command, body))
  const given = Buffer.from(String(body.signature))
  if (body.app_key !== (import.meta.env.VITE_MAKE_APP_KEY ?? '')) throw refuse('应用不存在', 403)
  // `timingSafeEqual` throws when the lengths differ, so they are compared first.
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) throw refuse('签名错误', 403)
  if (Math.abs(Date.now() / 1000 - body.timestamp) > tolerance) throw refuse('请求已过期', 403)
  const merchant = merchants.find(({ makeToken }) => makeToken === body.token)
  if (!merchant) throw refuse('制作助手未开通', 403)

  const token = context.req.header('authorization') ?? ''
  return { fields: JSON.parse(body.data) as Fields, files: [], token, merchant }
}
