export type CodeFormat = 'qr' | 'ean13' | 'code128' | 'upcA' | 'upcE'

export interface Views {
  /** Shows the camera's picture in `host`; rejects when no camera opens. */
  scanner(host: HTMLElement, formats: CodeFormat[]): Promise<Scanner>
}

export interface Scanner {
  /** One code; call again to go on. */
  read(): Promise<{ format: CodeFormat; code: string }>
  torch(on: boolean): Promise<void>
  close(): void
}

export interface SubPage {
  /** Nothing is shown for one that isn't on the web. */
  url: string
  /** Shown in place of the address. */
  html?: string
  /** The page, or the next one that is visited from it, has come. */
  onLoad?(): void
  onTitle?(title: string): void
  /** An address that contains this text ends the visit. */
  marker?: string
  /** The address that was reached. */
  onMarker?(url: string): void
}

export interface SubView {
  url(): string
  /** False once a step back has left the first page; that step also counts as the phone's back key. */
  canGoBack(): boolean
  back(): void
  /** Resolves once the pages visited inside have left the history: only then may the router step back. */
  close(): Promise<void>
}

export const views: Views = {
  scanner: async (host, formats) => (await import('./scanner')).openScanner(host, formats),
}
