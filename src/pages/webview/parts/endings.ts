import { siteBaseUrl } from '@/config/settings'

/** The input of the browser page. */
export interface BrowserInput {
  url?: string
  /** Stands in the title bar until the web page reports its own title. */
  title?: string
  /** HTML that is shown instead of the page at `url`. */
  html?: string
  hideBack?: boolean
  hideClose?: boolean
  /**
   * "register": the sign-up on the service's web site; "bind", "release": online shops are bound or unbound;
   * "account": an account at a courier company is opened before it is bound.
   */
  refer?: string
  /** "logistic" for courier companies, or the sales platform on whose pages a shop is bound. */
  channel?: string
  /** The courier company whose account is bound, and the shop for which it is bound. */
  logistic_tag?: string
  logistic_name?: string
  shop_id?: string | number
}

const addressFields = ['url', 'logistic_tag', 'shop_id']

/** Anyone can make a link to this page. It may only set these fields: with `html`, for example, it could fake one. */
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

/** A text in the address to which the web page leads after a successful sign-up or binding: then the visit ends. */
export function endMarker({ refer, channel = '', logistic_tag = '' }: BrowserInput) {
  if (refer === 'register') return `${siteBaseUrl}/login`
  if (channel === 'logistic') {
    return (refer !== 'account' && providers[logistic_tag]) || `${host}/logistic/?id=`
  }
  return platforms[channel]
}
