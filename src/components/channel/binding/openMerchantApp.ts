import { Config } from '@/config'
import { merchantAppAndroid, merchantAppIos } from '@/config/settings'
import { platform } from '@/platform'

/** The platform's app for merchants. */
const app = { app_pname: 'com.bytedance.ls.merchant', app_scheme: 'snssdk299467://' }

/** Opens it, or the page where it can be had. */
export async function openMerchantApp() {
  const { system } = platform
  if (await system.hasApp(app)) await system.launchApp(app)
  else await system.open(Config.device.isAndroid ? merchantAppAndroid : merchantAppIos)
}
