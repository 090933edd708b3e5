import { PlatformError, UNSUPPORTED } from './error'

export interface Updater {
  /** Rejects with a `PlatformError` whose `code` is the HTTP status, or 0 if there was no reply. */
  download(url: string, onProgress?: (percent: number) => void): Promise<Blob>
  install(kind: 'pages' | 'app', file: Blob): Promise<void>
  restart(): void
}

export const updater: Updater = {
  download: async (url, onProgress) => (await import('./download')).download(url, onProgress),

  async install() {
    throw new PlatformError(UNSUPPORTED, '浏览器中无法安装，刷新页面即可使用最新版本')
  },

  restart: () => location.reload(),
}
