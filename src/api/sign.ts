import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'

/** HMAC-SHA256 in Base64 with "-" and "_", as the service of the production assistant (制作助手) checks it. */
export function sign(text: string, key: string) {
  const encoder = new TextEncoder()
  const mac = hmac(sha256, encoder.encode(key), encoder.encode(text))
  return btoa(String.fromCharCode(...mac))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
}
