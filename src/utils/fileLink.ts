import { API_IM, API_UPLOAD, STATIC_ROOT, ownHosts } from '@/config/settings'
import { isAddress, isOwnHost, withLogin } from './link'

/**
 * The part of an address after a root of the service, without the first slash; undefined if the address is elsewhere.
 */
function placeBelow(root: string, { host, pathname }: URL) {
  const top = isAddress(root) ? new URL(root.replace(/\/*$/, '/')) : undefined
  return top?.host === host && pathname.startsWith(top.pathname)
    ? pathname.slice(top.pathname.length)
    : undefined
}

/**
 * Whether an address is a file of the service. Strangers may have chosen it: if it were a command of the
 * service, the login token would make the service carry it out as if staff had asked for it.
 */
function isOwnFile(address: string) {
  if (!isOwnHost(address)) return false
  const url = new URL(address)
  // Only a few ASCII characters need encoding in a file name. Any other encoded one could hide that the address leads
  // to a command.
  if (/%(?!2[0-46-9a-d]|40|5[bd]|[89a-f])/i.test(url.pathname)) return false
  if (/^\/*(app|im)(\/|$)/i.test(placeBelow(API_IM, url) ?? '')) return false
  const isBelow = (root: string) => placeBelow(root, url) !== undefined
  return ownHosts.includes(url.host) || [API_IM, API_UPLOAD, STATIC_ROOT].some(isBelow)
}

/**
 * The address of a picture or voice message that somebody has sent. The login token is added if it is a file
 * of the service.
 */
export const withFileLogin = (address: string) => (isOwnFile(address) ? withLogin(address) : address)
