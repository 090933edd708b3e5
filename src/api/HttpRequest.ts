import { Config } from '@/config'
import { API_ROOT, SITE_DOMAIN } from '@/config/settings'
import type { Failure, Reply } from '@/types/reply'
import { readJson } from '@/utils/json'
import { encodeText, isAddress } from '@/utils/link'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'

type Value = string | number | boolean | null | readonly (string | number)[]

/** Fields of a form: each must have a value. */
export type Fields = Record<string, Value>
/** Fields of a query: absent ones are left out. */
export type Query = Record<string, Value | undefined>

export interface RequestOptions {
  /** A path of the main service, or a full address. */
  url: string
  method?: string
  params?: Query
  data?: Fields | FormData
  /** "jwt": the body goes as JSON, with the access token of the production assistant (制作助手). */
  request_mode?: 'jwt'
  /** Its `abort` cancels the request. */
  controller?: AbortController
}

interface Session {
  isLoginPage: () => boolean
  /** Called when the service no longer accepts the login. Resolves once the login page is open. */
  onExpired: () => void | Promise<void>
  /** Leads from the production assistant's pages back to 我的, where the user signs in to it again. */
  leaveMaking: () => Promise<void>
}

const LOGIN_EXPIRED = 9999
const OFFLINE = '网络开小差'

export const fullAddress = (url: string) => (isAddress(url) ? url : API_ROOT + url)

/** Writes lists with commas, and a missing value as an empty text. */
export const fieldText = (value: Value | undefined) => (value === undefined ? '' : String(value))

const encodeFields = (fields: Query) =>
  Object.entries(fields)
    .map(([name, value]) => `${encodeText(name)}=${encodeText(fieldText(value))}`)
    .join('&')

function withQuery(address: string, params: Query = {}) {
  const present = Object.entries(params).filter(([, value]) => value !== undefined && value !== null)
  if (!present.length) return address
  return `${address}${address.includes('?') ? '&' : '?'}${encodeFields(Object.fromEntries(present))}`
}

/** The phone, as the main service wants it described: Base64 of JSON. */
function describeDevice() {
  const { vendor, osName, language, model } = Config.device
  const facts = {
    os_vendor: vendor,
    os_name: osName,
    device_lang: language,
    device_vendor: vendor,
    device_model: model,
    ip: '',
  }
  return btoa(String.fromCharCode(...new TextEncoder().encode(JSON.stringify(facts))))
}

function createRequest({ url, method = 'post', params, data, request_mode }: RequestOptions) {
  const address = withQuery(fullAddress(url), params)
  const headers = new Headers()
  if (SITE_DOMAIN && address.includes(SITE_DOMAIN)) headers.set('x-device', describeDevice())
  let body: BodyInit | undefined
  if (data instanceof FormData) {
    body = data
  } else if (request_mode === 'jwt') {
    headers.set('Authorization', service.getMakeConfig().access_token || '')
    headers.set('Content-Type', 'application/json;charset=UTF-8')
    body = JSON.stringify(data)
  } else if (data) {
    headers.set('Content-Type', 'application/x-www-form-urlencoded')
    body = encodeFields(data)
  }
  return { address, init: { method: method.toUpperCase(), headers, body } }
}

function parse(text: string): unknown {
  try {
    const body = readJson<Reply | undefined>(text)
    // The service sends an empty text for "no data".
    if (body?.data === '') body.data = undefined
    return body
  } catch {
    return text
  }
}

/** Sends every request, and applies the rules that hold for all servers of the service. */
export class HttpRequest {
  /** How to end each pending request. Several may share one controller. */
  private readonly pending = new Set<() => void>()
  private session: Session = { isLoginPage: () => false, onExpired() {}, leaveMaking: async () => {} }

  /**
   * `main.ts` says what happens when a login ends: it needs router and stores, which lower layers such as this one may
   * not import.
   */
  setSession(session: Partial<Session>) {
    Object.assign(this.session, session)
  }

  leaveMaking = () => this.session.leaveMaking()

  /** Ends every pending request of the app. */
  cancel() {
    for (const end of this.pending) end()
  }

  /** Resolves with the reply's body, or with `undefined` if the request was cancelled or has ended the login. */
  async request(options: RequestOptions): Promise<unknown> {
    const token = service.getToken()
    const answer = await this.send(options)
    if (!answer) return
    const { response, body } = answer
    const reply = (body ?? {}) as Reply
    if (!response.ok) {
      const { status } = response
      const message = reply.message || `服务暂时不可用，请稍后再试（${status}）`
      throw { message, response: { status, data: body } } satisfies Failure
    }
    const accessToken = response.headers.get('Authorization')
    if (accessToken && options.request_mode === 'jwt') {
      service.setMakeConfig({ ...service.getMakeConfig(), access_token: accessToken })
    }

    if ((reply.errno || reply.code) !== LOGIN_EXPIRED) return body
    // A late reply to a request from before this login must not end it.
    if (token !== service.getToken()) return
    if (this.session.isLoginPage()) return body
    // Until then the caller waits, or its page would show a failure before it goes.
    await this.session.onExpired()
  }

  private async send(options: RequestOptions) {
    const { address, init } = createRequest(options)
    const { controller = new AbortController() } = options
    const { signal } = controller
    const end = () => controller.abort()
    this.pending.add(end)
    // `onLine` can be wrongly true, but false is certain: then the request has never left the phone, and can't have
    // been carried out.
    let isUnsent = !navigator.onLine
    try {
      const response = await fetch(address, { ...init, signal })
      isUnsent = false
      const body = parse(await response.text())
      if (!signal.aborted) return { response, body }
    } catch {
      if (signal.aborted) return
      $toast(OFFLINE)
      throw { message: OFFLINE, isUnsent: isUnsent && !navigator.onLine } satisfies Failure
    } finally {
      this.pending.delete(end)
    }
  }
}

export const http = new HttpRequest()
