import { Config } from '@/config'
import { appPackageId, appStoreId } from '@/config/settings'
import { platform } from '@/platform'

/** Opens the client's rating page in the phone's app market; one that can't be opened goes unnoticed. */
export function rateApp() {
  const address = Config.device.isAndroid
    ? `market://details?id=${appPackageId}`
    : `itms-apps://itunes.apple.com/app/id${appStoreId}?action=write-review`
  platform.system.open(address).catch(() => {})
}
