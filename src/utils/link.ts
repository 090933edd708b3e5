import { domainOf } from '@/config/domain'
import {
  API_CS,
  API_ELEME,
  API_GOODS,
  API_IM,
  API_MAKE,
  API_PICK,
  API_ROOT,
  API_STOCK,
  API_UPLOAD,
  STATIC_ROOT,
  ownHosts,
  siteBaseUrl,
} from '@/config/settings'
import { service } from './service'

/** Whether this is a full web address, and not a path of the client or the service. */
export const isAddress = (url: string) => /^https?:\/\//i.test(url)

/** Encodes a text for an address. A cut text can end with half an emoji, which can't be encoded and is replaced. */
export const encodeText = (text: string) => encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'))

const roots = [
  API_ROOT,
  API_ELEME,
  API_GOODS,
  API_STOCK,
  API_IM,
  API_PICK,
  API_MAKE,
  API_UPLOAD,
  API_CS,
  STATIC_ROOT,
  siteBaseUrl,
]
const known = roots.filter(isAddress).map((root) => new URL(root))
const hosts = new Set([...known.map(({ host }) => host), ...ownHosts])
/** Servers whose address in the settings begins with "http:". To others the login token is never sent unencrypted. */
const plainOrigins = new Set(known.filter(({ protocol }) => protocol === 'http:').map(({ origin }) => origin))

const siteDomain = isAddress(siteBaseUrl) ? domainOf(siteBaseUrl) : undefined

/** Whether an address belongs to the service. The login token may be sent only there. */
export function isOwnHost(address: string) {
  if (!isAddress(address)) return false
  try {
    const { protocol, origin, host, hostname } = new URL(address)
    if (protocol === 'http:') return plainOrigins.has(origin)
    return hosts.has(host) || (!!siteDomain && `.${hostname}`.endsWith(`.${siteDomain}`))
  } catch {
    return false
  }
}

/** Adds a field such as "is_app=1" to an address. */
export const withField = (address: string, field: string) =>
  `${address}${address.includes('?') ? '&' : '?'}${field}`

/** Adds the login token to an address of the service. Other addresses stay as they are. */
export const withLogin = (address: string) =>
  isOwnHost(address) ? withField(address, `token=${service.getToken()}`) : address

/** The address of a page on the service's web site, such as "/help/page/?id=56", with the login token. */
export const getUrl = (path: string) => withLogin(siteBaseUrl + path)

/** The fields after the "?" of an address, still percent-encoded. */
export function getQueryVariables(address: string): Record<string, string | undefined> {
  const query = address.slice(address.indexOf('?') + 1)
  const pairs = query.split('&').filter(Boolean)
  return Object.fromEntries(
    pairs.map((pair) => {
      const at = pair.indexOf('=')
      return at < 0 ? [pair, undefined] : [pair.slice(0, at), pair.slice(at + 1)]
    }),
  )
}

export const getQueryVariable = (address: string, name: string) => getQueryVariables(address)[name] ?? ''
