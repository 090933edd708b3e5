import { Config } from '@/config'
import { appPackageId, appStoreId } from '@/config/settings'
import { platform } from '@/platform'

/** A market that can't be opened goes unnoticed: the user sees that nothing opens. */
const open = (address: string) => platform.system.open(address).catch(() => {})

/** The client's own page in the phone's app market. */
export const openMarket = () => open(`market://details?id=${appPackageId}`)

/** The page on which the client is rated. */
export const rateApp = () =>
  open(
    Config.device.isAndroid
      ? `market://details?id=${appPackageId}&th_name=need_comment`
      : `itms-apps://itunes.apple.com/app/id${appStoreId}?action=write-review`,
  )
