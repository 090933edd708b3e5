import { Config } from '@/config'
import { platform } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { useRootStore } from '@/store/modules/root'
import type { UpdateOffer } from '@/types/app'
import { $createDialog } from '@/utils/dialog'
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

const count = (step: string) => Statistic.eventTrig('update', { action: `update__${step}` })

const tell = (content: string) =>
  new Promise<void>((resolve) =>
    $createDialog({ type: 'alert', title: '提示', content, onConfirm: resolve }).show(),
  )

/** The client's pages are code: they come from the service's own hosts, over https (or from this machine). */
function isTrusted(url: string) {
  return isOwnHost(url) && (url.startsWith('https:') || new URL(url).hostname === 'localhost')
}

/** Updates the client's pages or the whole app. */
export function useUpdate() {
  const app = useAppStore()
  const root = useRootStore()

  const download = (url: string) => platform.updater.download(url, root.updateRate)

  async function install(kind: 'pages' | 'app', file: Blob) {
    const waiting = waitingToast(kind === 'pages' ? '安装文件...' : '安装app文件...')
    try {
      await platform.updater.install(kind, file)
    } finally {
      waiting.hide()
    }
  }

  /** Rejects when the file can't be had, so that the user can try again. */
  async function updateWgt({ wgt_url = '' }: { wgt_url?: string }) {
    count('update_wgt')
    let file: Blob
    try {
      if (!isTrusted(wgt_url)) throw new Error('not ours')
      file = await download(wgt_url)
    } catch (error) {
      count('download_wgt__failed')
      await tell('下载失败！')
      throw error
    }
    count('download_wgt__success')
    try {
      await install('pages', file)
    } catch (error) {
      count('install_wgt__failed')
      return tell(`APP更新失败：${(error as Error).message}`)
    }
    count('install_wgt__success')
    await tell('应用资源更新完成！')
    platform.updater.restart()
    count('restart_wgt__success')
  }

  async function updateApp({ android_url = '', ios_url = '', update_source = 'package' }: Partial<UpdateOffer>) {
    count('update_app')
    if (Config.device.isIOS) return platform.system.open(ios_url)
    if (update_source === 'market') return openMarket()

    let file: Blob
    try {
      file = await download(android_url)
    } catch (error) {
      count('download_app__failed')
      await tell('下载app失败！')
      throw error
    }
    count('download_app__success')
    try {
      await install('app', file)
    } catch (error) {
      count('install_app__failed')
      const { code, message } = error as Error & { code?: number }
      return tell(`安装app文件失败[${code}]：${message}`)
    }
    count('install_app__success')
    await tell('应用资源更新完成！')
    platform.updater.restart()
    count('restart_app__success')
  }

  /** Goes back to older pages without a word; whatever fails leaves the client as it is. */
  async function rollbackWgt({ version, update_type = 1, wgt_url = '' }: RollbackOrder) {
    const isOlder = !version || compareVersions(Config.innerVersion, version) > 0
    if (!isOlder || Number(update_type) > 1 || !isTrusted(wgt_url)) return
    try {
      await platform.updater.install('pages', await platform.updater.download(wgt_url))
      platform.updater.restart()
    } catch {
      // The installed pages go on.
    }
  }

  /** Opens the update dialog when the offer is newer than what runs; answers whether it did. */
  function offerUpdate(offer?: UpdateOffer) {
    if (!offer?.version || compareVersions(offer.version, app.versionCode) <= 0) return false
    const popup = Popup.new({
      component: () => import('@/components/update/UpdateDialog.vue'),
      options: { offer },
      background: 'transparent',
      events: { success: () => popup.destroy() },
    })
    popup.show()
    return true
  }

  return { updateWgt, updateApp, rollbackWgt, offerUpdate }
}
