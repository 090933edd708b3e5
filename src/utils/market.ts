import { Config } from '@/config'
import { appPackageId, appStoreId } from '@/config/settings'
import { platform } from '@/platform'

/** No message if the app market can't be opened: the user sees that nothing opens. */
const open = (address: string) => platform.system.open(address).catch(() => {})

/** Opens the client's page in the phone's app market. */
export const openMarket = () => open(`market://details?id=${appPackageId}`)

/** Opens the page where users rate the client. */
export const rateApp = () =>
  open(
    Config.device.isAndroid
      ? `market://details?id=${appPackageId}&th_name=need_comment`
      : `itms-apps://itunes.apple.com/app/id${appStoreId}?action=write-review`,
  )
