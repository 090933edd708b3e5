import { API_IM, API_UPLOAD, STATIC_ROOT, ownHosts } from '@/config/settings'
import { isAddress, isOwnHost, withLogin } from './link'

/** Where an address leads below a root of the service, without the first slash; nowhere when it lies elsewhere. */
function placeBelow(root: string, { host, pathname }: URL) {
  const top = isAddress(root) ? new URL(root.replace(/\/*$/, '/')) : undefined
  return top?.host === host && pathname.startsWith(top.pathname)
    ? pathname.slice(top.pathname.length)
    : undefined
}

/**
 * Whether an address that strangers may have chosen is a file of the service. With the login token, anything else that
 * it could name there would be done as if staff had asked for it.
 */
function isOwnFile(address: string) {
  if (!isOwnHost(address)) return false
  const url = new URL(address)
  // Of the plain signs only some need encoding in the name of a file. Any other hides where the address leads.
  if (/%(?!2[0-46-9a-d]|40|5[bd]|[89a-f])/i.test(url.pathname)) return false
  if (/^\/*(app|im)(\/|$)/i.test(placeBelow(API_IM, url) ?? '')) return false
  const isBelow = (root: string) => placeBelow(root, url) !== undefined
  return ownHosts.includes(url.host) || [API_IM, API_UPLOAD, STATIC_ROOT].some(isBelow)
}

/** The address of a picture or voice that somebody has sent, with the login token when it is a file of the service. */
export const withFileLogin = (address: string) => (isOwnFile(address) ? withLogin(address) : address)
