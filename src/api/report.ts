import { Config } from '@/config'
import { platform } from '@/platform'
import { loginDevice } from '@/utils/device'
import { Metric } from '@/utils/metric'
import { service } from '@/utils/service'
import { $api } from './index'

/**
 * Removes the login token from an error text: no report may contain it. `error` below also cuts off the path's query,
 * in which a page gets its inputs.
 */
const clean = (text = '') => text.replace(/token=[^&\s"')]*/g, 'token=')

export const report = {
  /** Tells the service which version runs on this phone, once for each version. */
  async version() {
    if (service.getVersionInfo().version === Config.innerVersion) return
    const { cid, ...device } = loginDevice()
    try {
      await $api.call('/app/reportVersion/', { cid, device: JSON.stringify(device) })
      service.setVersionInfo({ version: Config.innerVersion })
    } catch {
      // `version` is called again at the next start of the order list.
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
