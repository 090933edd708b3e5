import { PlatformError, REFUSED, UNSUPPORTED } from './error'

/** Another app, as the service names it: the Android package and the iOS address scheme. */
export interface AppLink {
  app_pname: string
  app_scheme: string
}

export type Permission =
  'CAMERA' | 'READ_EXTERNAL_STORAGE' | 'WRITE_EXTERNAL_STORAGE' | 'ACCESS_FINE_LOCATION'

export interface PermissionAnswer {
  granted: Permission[]
  refused: Permission[]
  refusedForever: Permission[]
}

export interface System {
  open(url: string): Promise<void>
  hasApp(app: AppLink): Promise<boolean>
  /** `address` says what the other app is to show, in a format that only that app knows. */
  launchApp(app: AppLink, address?: string): Promise<void>
  dial(number: string): void
  copy(text: string): Promise<void>
  /** '' if the clipboard is empty or can't be read. */
  paste(): Promise<string>
  isWifi(): Promise<boolean>
  /** '' if the name is unknown. */
  wifiName(): Promise<string>
  notificationsAllowed(): Promise<boolean>
  openSettings(page: 'app' | 'notifications'): Promise<void>
  permission(name: Permission): Promise<'granted' | 'denied' | 'undetermined'>
  askPermissions(names: Permission[]): Promise<PermissionAnswer>
}

/** Addresses other than http(s), such as "javascript:", could run a script in the client's own page. */
export const isWebAddress = (url: string) => /^https?:\/\//i.test(url)

const siteSettings = '请在浏览器的网站设置中修改权限'

/** The permissions for storage are missing here: choosing a file is the user's consent. */
const browserNames: Partial<Record<Permission, PermissionName>> = {
  CAMERA: 'camera',
  ACCESS_FINE_LOCATION: 'geolocation',
}

async function permission(name: Permission) {
  const browserName = browserNames[name]
  if (!browserName) return 'granted'
  try {
    const { state } = await navigator.permissions.query({ name: browserName })
    return state === 'prompt' ? 'undetermined' : state
  } catch {
    return 'undetermined'
  }
}

/** Uses the camera or the location once, because only then a browser asks the user for permission. */
async function use(name: Permission) {
  if (name === 'CAMERA') {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true })
    for (const track of stream.getTracks()) track.stop()
  } else if (name === 'ACCESS_FINE_LOCATION') {
    await new Promise((found, failed) => navigator.geolocation.getCurrentPosition(found, failed))
  }
}

export const system: System = {
  async open(url) {
    if (!isWebAddress(url)) throw new PlatformError(UNSUPPORTED, '浏览器中无法打开该地址')
    const page = window.open(url, '_blank')
    if (!page) throw new PlatformError(REFUSED, '浏览器拦截了新窗口')
    page.opener = null
  },

  /** A web page can't find out which apps the phone has. */
  hasApp: async () => false,

  async launchApp() {
    throw new PlatformError(UNSUPPORTED, '浏览器中无法打开其他应用')
  },

  dial(number) {
    const link = document.createElement('a')
    link.href = `tel:${encodeURI(number).replaceAll('#', '%23')}`
    link.click()
  },

  async copy(text) {
    try {
      // `navigator.clipboard` is missing on pages without https, as when a phone opens the client from a
      // computer in the same network.
      if (navigator.clipboard) await navigator.clipboard.writeText(text)
      else (await import('./clipboard')).copySelected(text)
    } catch {
      throw new PlatformError(REFUSED, '复制失败，请长按文字复制')
    }
  },

  async paste() {
    try {
      return await navigator.clipboard.readText()
    } catch {
      return ''
    }
  },

  async isWifi() {
    const { connection, onLine } = navigator as Navigator & { connection?: { type?: string } }
    return onLine && connection?.type !== 'cellular'
  },

  wifiName: async () => '',

  notificationsAllowed: async () => globalThis.Notification?.permission === 'granted',

  async openSettings(page) {
    const answer = page === 'notifications' && (await globalThis.Notification?.requestPermission())
    if (answer !== 'granted') throw new PlatformError(REFUSED, siteSettings)
  },

  permission,

  async askPermissions(names) {
    const answer: PermissionAnswer = { granted: [], refused: [], refusedForever: [] }
    for (const name of names) {
      try {
        await use(name)
        answer.granted.push(name)
      } catch {
        const isFinal = (await permission(name)) === 'denied'
        answer[isFinal ? 'refusedForever' : 'refused'].push(name)
      }
    }
    return answer
  },
}
