export type CodeFormat = 'qr' | 'ean13' | 'code128' | 'upcA' | 'upcE'

export interface Views {
  /** Shows the camera's picture in `host`. Rejects if no camera can be opened. */
  scanner(host: HTMLElement, formats: CodeFormat[]): Promise<Scanner>
}

export interface Scanner {
  /** Resolves with the next code that is seen. Call it again for another. */
  read(): Promise<{ format: CodeFormat; code: string }>
  torch(on: boolean): Promise<void>
  close(): void
}

export interface SubPage {
  /** The address of a web page. Addresses other than http(s) show nothing. */
  url: string
  /** Markup to show instead of the page at `url`. */
  html?: string
  /** The page has loaded, or another one that the user has opened from it. */
  onLoad?(): void
  onTitle?(title: string): void
  /**
   * A text in the address to which the web page leads at the end of a task, such as binding a shop. When the user gets
   * there, `onMarker` is called.
   */
  marker?: string
  /** `url` is the address that was reached. */
  onMarker?(url: string): void
}

export interface SubView {
  url(): string
  /**
   * False once the user has stepped back from the first page in the frame. The same step also counts as the
   * phone's back key.
   */
  canGoBack(): boolean
  back(): void
  /** Removes the pages visited in the frame from the history. The router may step back only once this resolves. */
  close(): Promise<void>
}

export const views: Views = {
  scanner: async (host, formats) => (await import('./scanner')).openScanner(host, formats),
}
