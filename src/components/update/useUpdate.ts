import { Config } from '@/config'
import { platform, type PlatformError } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { useRootStore } from '@/store/modules/root'
import { level } from '@/styles/tokens'
import type { UpdateOffer } from '@/types/app'
import { $confirmNew } from '@/utils/dialog'
import { isOwnHost } from '@/utils/link'
import { openMarket } from '@/utils/market'
import { Popup } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { waitingToast } from '@/utils/toast'
import { compareVersions } from '@/utils/version'

export interface RollbackOrder {
  /** The version to return to. */
  version?: string
  update_type?: number | string
  wgt_url?: string
}

const packages = {
  wgt: {
    kind: 'pages',
    installing: '安装文件...',
    notLoaded: '下载失败！',
    notInstalled: ({ message }: PlatformError) => `APP更新失败：${message}`,
  },
  app: {
    kind: 'app',
    installing: '安装app文件...',
    notLoaded: '下载app失败！',
    notInstalled: ({ code, message }: PlatformError) => `安装app文件失败[${code}]：${message}`,
  },
} as const

const report = (step: string) => Statistic.eventTrig('update', { action: `update__${step}` })
const tell = (message: string) => $confirmNew({ type: 'alert', message, messageAlign: 'center' })

/** The client's pages are code, so only the service's own hosts may send them, and only over https. */
async function loadPages(url: string, onProgress?: (percent: number) => void) {
  if (!isOwnHost(url)) throw new Error('Not an address of the service')
  const { protocol, origin } = new URL(url)
  if (protocol !== 'https:' && origin !== location.origin) throw new Error('Not a safe address')
  return platform.updater.download(url, onProgress)
}

/** Updates the client's pages, or the whole app. */
export function useUpdate() {
  const app = useAppStore()
  const root = useRootStore()

  /** Rejects when the file can't be downloaded: then the user may try again. */
  async function install(name: keyof typeof packages, load: () => Promise<Blob>) {
    const { kind, installing, notLoaded, notInstalled } = packages[name]
    let file: Blob
    try {
      root.updateRate(0)
      file = await load()
    } catch (error) {
      report(`download_${name}__failed`)
      await tell(notLoaded)
      throw error
    }
    report(`download_${name}__success`)

    const waiting = waitingToast(installing)
    try {
      await platform.updater.install(kind, file)
    } catch (error) {
      report(`install_${name}__failed`)
      return tell(notInstalled(error as PlatformError))
    } finally {
      waiting.hide()
    }
    report(`install_${name}__success`)
    await tell('应用资源更新完成！')
    platform.updater.restart()
    report(`restart_${name}__success`)
  }

  function updateWgt({ wgt_url = '' }: UpdateOffer) {
    report('update_wgt')
    return install('wgt', () => loadPages(wgt_url, root.updateRate))
  }

  async function updateApp({ android_url = '', ios_url = '', update_source }: UpdateOffer) {
    report('update_app')
    if (Config.device.isIOS) return platform.system.open(ios_url).catch(() => {})
    if (update_source === 'market') return openMarket()
    return install('app', () => platform.updater.download(android_url, root.updateRate))
  }

  /** Goes back to older pages without telling the user. If anything fails, the installed pages stay. */
  async function rollbackWgt({ version, update_type = 1, wgt_url = '' }: RollbackOrder) {
    if (Number(update_type) > 1 || (version && compareVersions(Config.innerVersion, version) <= 0)) return
    try {
      await platform.updater.install('pages', await loadPages(wgt_url))
      platform.updater.restart()
    } catch {
      // The service will ask for the rollback again.
    }
  }

  /** Opens the update dialog if the offered version is newer than the running one. Returns whether it is. */
  function offerUpdate(offer?: UpdateOffer) {
    if (!offer?.version || compareVersions(offer.version, app.versionCode) <= 0) return false
    const popup = Popup.new({
      component: () => import('./UpdateDialog.vue'),
      options: { offer },
      events: { success: () => popup.destroy() },
      background: 'transparent',
      stays: true,
      zIndex: level.dialog,
      closeOnBack: Number(offer.force_update) !== 1,
    })
    popup.show()
    return true
  }

  return { updateWgt, updateApp, rollbackWgt, offerUpdate }
}
