import { siteBaseUrl } from '@/config/settings'

/** What the browser page is opened with. */
export interface BrowserInput {
  url?: string
  /** Stands in the bar until the web page tells its own. */
  title?: string
  /** Shown in place of the address. */
  html?: string
  hideBack?: boolean
  hideClose?: boolean
  /**
   * "register": the sign-up on the service's web site; "bind", "release": online shops are bound or unbound; "account":
   * a provider's account is opened before it is bound.
   */
  refer?: string
  /** "logistic", or the sales platform on whose pages a shop is bound. */
  channel?: string
  /** The provider whose account is bound, and the shop that it is bound to. */
  logistic_tag?: string
  logistic_name?: string
  shop_id?: string | number
}

const addressFields = ['url', 'logistic_tag', 'shop_id']

/** Anyone can make a link to this page: of what stands in its address only these fields count. */
export function trustedInput(given: BrowserInput, query: object): BrowserInput {
  return Object.fromEntries(
    Object.entries(given).filter(([name]) => !(name in query) || addressFields.includes(name)),
  )
}

const host = siteBaseUrl.split('/')[2] ?? ''
/** "example.com" for "www.example.com" */
const domain = host.slice(host.indexOf('.') + 1)

const providers: Record<string, string | undefined> = {
  dada: `${domain}/logistic/success`,
  vmbs: `${domain}/logistic/success`,
  bingex: `${host}/logistic/bingex`,
  shunfeng: 'type=success',
  shunfengc: 'type=success',
}

const platforms: Record<string, string | undefined> = {
  velmora: 'storemapsuccess',
  eleme: 'tag=eleme',
  weidian: 'channel/?tag=weidian',
}

/** A sign-up or binding has succeeded once the web page leads to an address that holds this text. */
export function endMarker({ refer, channel = '', logistic_tag = '' }: BrowserInput) {
  if (refer === 'register') return `${siteBaseUrl}/login`
  if (channel === 'logistic') {
    return (refer !== 'account' && providers[logistic_tag]) || `${host}/logistic/?id=`
  }
  return platforms[channel]
}
