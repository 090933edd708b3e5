import { Config } from '@/config'
import { appVersionCode } from '@/config/settings'
import { readDevice, type Device } from './device'

/** Stops a listener. */
export type Off = () => void

export interface Runtime {
  /** `info` and `device` are filled in once this resolves. */
  readonly ready: Promise<void>
  readonly info: { version: string; innerVersion: string; versionCode: string }
  readonly device: Device
  onPause(run: () => void): Off
  onResume(run: () => void): Off
  /** A listener answers true if it handled the step back itself; then the router doesn't move. */
  onBack(run: () => boolean): Off
  /**
   * Called when the user steps back in the browser's history. Asks the listeners, the latest first, and
   * answers whether one of them handled the step.
   */
  pressBack(): boolean
  /**
   * While something is open over a page, catches the back key even on the first page, where a step back would leave the
   * client. `goBack` runs if no listener handles the key. Called without `goBack` it stops catching.
   */
  holdBack(goBack?: () => void): void
  /** Calls `run` with the link that opened the app, then with each later one. */
  onLink(run: (url: string) => void): Off
  clearBadge(): void
  lockOrientation(allowed: OrientationType[]): void
  setUserAgent(agent: string): void
  track(event: string, fields: Record<string, string | number>): void
}

/**
 * The link that opened the app. It is removed from the page's address at once, because the router keeps everything
 * before the "#": after a reload, the same link would open again.
 */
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

/**
 * A browser API that catches the back key before the history moves. Browsers without it only step back in the history.
 */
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
      // A watcher catches only one press of the key, so the next one is set at once.
      runtime.holdBack(goBack)
      if (!runtime.pressBack()) goBack!()
    }
  },

  /** In a browser a later link reloads the page, so there is never a second link. */
  onLink(run) {
    const waiting = link
    link = ''
    if (waiting) run(waiting)
    return () => {}
  },

  clearBadge() {
    navigator.clearAppBadge?.().catch(() => {})
  },

  /** Browsers can lock one orientation or none, and most refuse unless the page is in full screen. */
  lockOrientation(allowed) {
    const screen = window.screen.orientation as
      (ScreenOrientation & { lock?(orientation: string): Promise<void> }) | undefined
    screen?.lock?.(allowed.length === 1 ? allowed[0] : 'any').catch(() => {})
  },

  /** A page can't change the browser's user agent. */
  setUserAgent() {},

  /** Only the phone's native runtime has a statistics service. */
  track(event, fields) {
    if (import.meta.env.DEV) console.info('track', event, fields)
  },
}
