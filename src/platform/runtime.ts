import { Config } from '@/config'
import { appVersionCode } from '@/config/settings'
import { readDevice, type Device } from './device'

/** Stops a listener. */
export type Off = () => void

export interface Runtime {
  /** The facts below are filled once it resolves. */
  readonly ready: Promise<void>
  readonly info: { version: string; innerVersion: string; versionCode: string }
  readonly device: Device
  onPause(run: () => void): Off
  onResume(run: () => void): Off
  /** True: the listener took the step itself, and the router stays where it is. */
  onBack(run: () => boolean): Off
  /** The user steps back in the browser's history: asks the listeners, latest first. True: one took the step. */
  pressBack(): boolean
  /**
   * While something is open the key comes here even on the first page, where a step back would leave the client. Given
   * is the way back for a press that no listener takes; nothing ends it.
   */
  holdBack(goBack?: () => void): void
  /** The link that opened the app, then later ones, each once. */
  onLink(run: (url: string) => void): Off
  clearBadge(): void
  lockOrientation(allowed: OrientationType[]): void
  setUserAgent(agent: string): void
  track(event: string, fields: Record<string, string | number>): void
}

/** Taken out of the page's address at once: the router keeps what stands before the "#". */
let link = takeLink()

function takeLink() {
  const address = new URL(location.href)
  const found = address.searchParams.get('link') ?? ''
  if (!found) return ''
  address.searchParams.delete('link')
  history.replaceState(history.state, '', address)
  return found.startsWith('quelvor://') ? found : ''
}

function onVisibility(state: DocumentVisibilityState, run: () => void): Off {
  const changed = () => {
    if (document.visibilityState === state) run()
  }
  document.addEventListener('visibilitychange', changed)
  return () => document.removeEventListener('visibilitychange', changed)
}

let backListeners: (() => boolean)[] = []

/** What the browser asks before its history. One that doesn't know it only steps back in that. */
interface CloseWatcher {
  onclose: (() => void) | null
  destroy(): void
}
const { CloseWatcher } = globalThis as { CloseWatcher?: new () => CloseWatcher }
let watcher: CloseWatcher | undefined

export const runtime: Runtime = {
  ready: Promise.resolve(),
  info: { version: Config.innerVersion, innerVersion: Config.innerVersion, versionCode: appVersionCode },
  device: readDevice(navigator),
  onPause: (run) => onVisibility('hidden', run),
  onResume: (run) => onVisibility('visible', run),

  onBack(run) {
    backListeners = [run, ...backListeners]
    return () => {
      backListeners = backListeners.filter((listener) => listener !== run)
    }
  },

  pressBack: () => backListeners.some((run) => run()),

  holdBack(goBack) {
    watcher?.destroy()
    watcher = goBack && CloseWatcher ? new CloseWatcher() : undefined
    if (!watcher) return
    watcher.onclose = () => {
      // Each hears one press, and more may be open.
      runtime.holdBack(goBack)
      if (!runtime.pressBack()) goBack!()
    }
  },

  /** In a browser a later link loads the page anew, so there is never a second one. */
  onLink(run) {
    const waiting = link
    link = ''
    if (waiting) run(waiting)
    return () => {}
  },

  clearBadge() {
    navigator.clearAppBadge?.().catch(() => {})
  },

  /** Browsers take one orientation or all, and most refuse unless the page fills the screen. */
  lockOrientation(allowed) {
    const screen = window.screen.orientation as
      (ScreenOrientation & { lock?(orientation: string): Promise<void> }) | undefined
    screen?.lock?.(allowed.length === 1 ? allowed[0] : 'any').catch(() => {})
  },

  /** A page can't change the agent that the browser sends. */
  setUserAgent() {},

  /** Only the phone's own runtime has a statistics service. */
  track(event, fields) {
    if (import.meta.env.DEV) console.info('track', event, fields)
  },
}
