import { Config } from '@/config'
import { merchantAppAndroid, merchantAppIos } from '@/config/settings'
import { platform } from '@/platform'

/** 抖音来客, the platform's app for merchants. */
const app = { app_pname: 'com.bytedance.ls.merchant', app_scheme: 'snssdk299467://' }

/** Opens the app, or the page where it can be installed. */
export async function openMerchantApp() {
  const { system } = platform
  if (await system.hasApp(app)) await system.launchApp(app)
  else await system.open(Config.device.isAndroid ? merchantAppAndroid : merchantAppIos)
}
