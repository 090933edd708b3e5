import { Config } from '@/config'
import { platform } from '@/platform'
import { loginDevice } from '@/utils/device'
import { Metric } from '@/utils/metric'
import { service } from '@/utils/service'
import { $api } from './index'

/** Neither a page's inputs nor the login token leave the phone with a report. */
const clean = (text = '') => text.replace(/token=[^&\s"')]*/g, 'token=')

export const report = {
  /** Tells the service, once for each version, which version runs here. */
  async version() {
    if (service.getVersionInfo().version === Config.innerVersion) return
    const { cid, ...device } = loginDevice()
    try {
      await $api.call('/app/reportVersion/', { cid, device: JSON.stringify(device) })
      service.setVersionInfo({ version: Config.innerVersion })
    } catch {
      // The next start of the order list tries again.
    }
  },

  error({ path = '', error = '', errorInfo = '' }: { path?: string; error?: string; errorInfo?: string }) {
    const { device } = platform.runtime
    Metric.setMetric('error_log', {
      methodKey: 'error_log',
      path: path.split('?')[0]!,
      error: clean(error),
      error_info: clean(errorInfo),
      os_name: device.osName,
      os_version: device.osVersion,
      os_vendor: device.osVendor,
      device_vendor: device.vendor,
      device_model: device.model,
      device_uuid: device.uuid,
      app_version: Config.innerVersion,
      ua: navigator.userAgent,
    })
  },
}
