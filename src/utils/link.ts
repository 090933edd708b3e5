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

/** A full address, in contrast to a path of the client or of the service. */
export const isAddress = (url: string) => /^https?:\/\//i.test(url)

/** For the query of an address. Half an emoji, left where a text was cut, can't be encoded. */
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
/** Where the settings themselves do without encryption. Elsewhere the login never travels in the clear. */
const plainOrigins = new Set(known.filter(({ protocol }) => protocol === 'http:').map(({ origin }) => origin))

const siteDomain = isAddress(siteBaseUrl) ? domainOf(siteBaseUrl) : undefined

/** Whether an address leads to the service itself. Only there may the login token go. */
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

/** The address with one more field, such as "is_app=1". */
export const withField = (address: string, field: string) =>
  `${address}${address.includes('?') ? '&' : '?'}${field}`

/** The address with the login token, when it leads to the service; any other as it is. */
export const withLogin = (address: string) =>
  isOwnHost(address) ? withField(address, `token=${service.getToken()}`) : address

/** A page of the service's web site, such as "/help/page/?id=56", for the one signed in. */
export const getUrl = (path: string) => withLogin(siteBaseUrl + path)

/** The fields behind the "?" of an address, still percent-encoded. */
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
