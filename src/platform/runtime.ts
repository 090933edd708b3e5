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
  /** The link that opened the app, then later ones, each once. */
  onLink(run: (url: string) => void): Off
  clearBadge(): void
  lockOrientation(allowed: OrientationType[]): void
  setUserAgent(agent: string): void
  track(event: string, fields: Record<string, string | number>): void
}

export interface Device {
  uuid: string
  vendor: string
  model: string
  imsi: string
  osName: 'Android' | 'iOS'
  osVendor: string
  osVersion: string
  language: string
}

export interface Push {
  readonly clientId: string
  onReceive(run: (message: PushMessage) => void): Off
  /** A message tapped in the notification bar. */
  onClick(run: (message: PushMessage) => void): Off
}

export interface PushMessage {
  /** JSON text or a record. */
  payload: unknown
}

export interface Updater {
  download(url: string, onProgress?: (percent: number) => void): Promise<Blob>
  install(kind: 'pages' | 'app', file: Blob): Promise<void>
  restart(): void
}
