import { showFailure } from '@/api'
import { platform } from '@/platform'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'

/** Whether the phone shows the client's notifications. */
export const getNotificationsEnabled = () => platform.system.notificationsAllowed()

export const openNotificationsSetting = () => platform.system.openSettings('notifications').catch(showFailure)

/**
 * Without notifications the merchant misses orders, so this offers to allow them. It asks only once on this
 * phone for each `index`, the name of the place that asks, such as "index_notify".
 */
export async function checkNotifications(index: string) {
  if (await getNotificationsEnabled()) return
  const asked = service.getOpenSetting()
  if (asked[index]) return
  service.setOpenSetting({ ...asked, [index]: 1 })
  await openSheet<void>((sheet) => ({
    component: () => import('./OpenNotifications.vue'),
    events: { confirm: () => sheet.answer(), close: () => sheet.close() },
    title: '开通通知权限',
    showHeader: false,
    zIndex: level.drawer,
  }))
  await openNotificationsSetting()
}
