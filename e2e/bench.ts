import type { Page } from 'playwright-core'
import { phoneRecords, type Service } from './phone'

export { serveClient } from '../demo/serve'
export { findBrowser } from './browser'

interface Scene {
  name: string
  path: string
  /** Drawn when the user has what they came for; the bare page holds it too. */
  ready: string
  /** A page that shows the same with nothing but a request and plain HTML. */
  bare: string
  storage: (service: Service) => Promise<{ name: string; value: string }[]>
  limits: Record<string, number>
  /** Further figures, taken on the open page. */
  after?: (page: Page) => Promise<Record<string, number>>
}

const bare = (body: string) => `<!doctype html><meta name="viewport" content="width=device-width">${body}`

export const scenes: Scene[] = [
  {
    name: 'Login page',
    path: '/login',
    ready: '[type=submit]',
    bare: bare(`<h1>沃岚</h1><form><input placeholder="请输入手机号"><input placeholder="请输入验证码">
      <button type="submit">登录</button></form>`),
    storage: () => phoneRecords(),
    limits: { ratio: 2, size: 70 },
  },
]
