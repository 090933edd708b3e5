import type { Context, Hono } from 'hono'
import type { AccountInfo } from '@/types/account'
import { writeJson } from '@/utils/data'
import { Envelope, orNone, Refusal, refuse } from './reply'
import { readSigned } from './signed'
import type { Merchant, Session, World } from './world'

/** A call's fields, from its address and body. All are texts, but for the production assistant's JSON. */
export type Fields = Record<string, string>

/** The fields of a form, without those that every call has. */
export function recordOf({ token: _token, uuid: _uuid, v: _version, ...record }: Fields) {
  return record
}

/** A call that needs no login. */
export interface OpenCall<F = Fields> {
  fields: F
  files: File[]
  root: Root
  /** The address at which the client reaches the service. Addresses in replies begin with it. */
  origin: string
  /** The caller's login, if the call has a valid token. */
  session?: Session
  /** The caller's merchant, if somebody is signed in or the call is signed. */
  merchant?: Merchant
  context: Context
}

/** A call by a signed-in staff member. */
export interface Call<F = Fields> extends OpenCall<F> {
  session: Session
  account: AccountInfo
  merchant: Merchant
}

type Register<Kind extends 'call' | 'open'> = <F = Fields>(
  path: string,
  answer: (call: Kind extends 'call' ? Call<F> : OpenCall<F>) => unknown,
) => void

/** One server root. What an answer returns becomes the reply's `data`; `throw refuse(...)` says no. */
export interface Endpoints {
  get: Register<'call'>
  post: Register<'call'>
  /** GET and POST alike. */
  any: Register<'call'>
  /** Calls that need no login. */
  open: { get: Register<'open'>; post: Register<'open'>; any: Register<'open'> }
  /** Pictures, sounds and pages: a browser asks for them without the fields that every call carries. */
  file: (path: string, answer: (call: OpenCall) => Response | Promise<Response>) => void
}

const roots = {
  main: '/demo/main',
  eleme: '/demo/eleme',
  goods: '/demo/goods',
  stock: '/demo/stock',
  im: '/demo/im',
  pick: '/demo/pick',
  make: '/demo/make/v1',
  upload: '/demo/upload',
  cs: '/demo/cs',
  static: '/demo/static',
  site: '/demo/site',
}
export type Root = keyof typeof roots

export interface Service extends Record<Root, Endpoints> {
  /** Both order back ends: main and eleme. */
  orders: Endpoints
  /** The web server itself, for addresses outside the server roots. */
  app: Hono
}

export type Area = (service: Service, world: World) => void
/** An area file's default export: `export default area(({ main }, world) => { ... })` */
export const area = (install: Area) => install

const methods = { get: ['GET'], post: ['POST'], any: ['GET', 'POST'] }

export function createService(app: Hono, world: World): Service {
  const taken = new Set<string>()

  /** Registers endpoints on some roots. `open` calls need no login, `bare` ones no common fields either. */
  function registrar(names: Root[], allowed: string[], access: 'login' | 'open' | 'bare') {
    return (path: string, answer: (call: never) => unknown) => {
      for (const root of names) {
        for (const method of allowed) {
          const place = `${method} ${roots[root]}${path}`
          if (taken.has(place)) throw new Error(`Two answers for ${place}`)
          taken.add(place)
        }
        app.on(allowed, roots[root] + path, async (context) => {
          try {
            const isSigned = root === 'make'
            const { token, ...sent } = await (isSigned ? readSigned(context, world) : readForm(context))
            if (access !== 'bare' && !isSigned) checkCommonFields(sent.fields)
            const session = (isSigned ? world.makeSessions : world.sessions).get(token)
            const isOwn = session && (!('merchant' in sent) || sent.merchant === session.merchant)
            if (access === 'login' && !isOwn) throw expired(root)
            const { account, merchant } = session ?? {}
            const { origin } = new URL(context.req.url)
            return reply(
              context,
              root,
              await answer({ merchant, ...sent, root, origin, context, session, account } as never),
            )
          } catch (error) {
            if (error instanceof Refusal) return refusal(context, root, error)
            throw error
          }
        })
      }
    }
  }

  function endpoints(...names: Root[]): Endpoints {
    const all = (access: 'login' | 'open') => ({
      get: registrar(names, methods.get, access),
      post: registrar(names, methods.post, access),
      any: registrar(names, methods.any, access),
    })
    return { ...all('login'), open: all('open'), file: registrar(names, methods.get, 'bare') } as Endpoints
  }

  const service = Object.fromEntries((Object.keys(roots) as Root[]).map((root) => [root, endpoints(root)]))
  return { ...(service as Record<Root, Endpoints>), orders: endpoints('main', 'eleme'), app }
}

/** Reads a call's fields and files. Endpoints outside the server roots use this too. */
export async function readForm(context: Context) {
  const fields: Fields = context.req.query()
  const files: File[] = []
  if (context.req.method === 'POST') {
    for (const [name, value] of Object.entries(await context.req.parseBody())) {
      if (value instanceof File) files.push(value)
      else fields[name] = String(value)
    }
  }
  return { fields, files, token: fields.token ?? '' }
}

function checkCommonFields(fields: Fields) {
  const missing = ['token', 'uuid', 'v'].filter((name) => fields[name] === undefined)
  if (missing.length) throw refuse(`缺少参数：${missing.join('、')}`, 400)
}

const expired = (root: Root) => refuse('登录已失效，请重新登录', root === 'make' ? 401 : 9999)

function reply(context: Context, root: Root, value: unknown) {
  if (value instanceof Response) return value
  const success = root === 'make' ? { code: 200 } : { errno: 1 }
  const { data, ...more } = value instanceof Envelope ? value.body : { data: value }
  // Fields that are undefined here are sent as null, and an empty list as an empty record.
  const text = writeJson({
    ...success,
    message: '操作成功',
    ...more,
    data: Array.isArray(data) ? orNone(data, {}) : data,
  })
  return context.body(text, 200, { 'content-type': 'application/json' })
}

function refusal(context: Context, root: Root, { message, errno, data }: Refusal) {
  if (root !== 'make') return context.json({ errno, message, data })
  return context.json({ code: errno || 400, message, data }, errno === 401 ? 401 : 200)
}
