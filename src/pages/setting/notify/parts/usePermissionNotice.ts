import { ref } from 'vue'
import { checkNotifications, getNotificationsEnabled } from '@/components/setting/useNotifyPrompt'
import { useBusEvent } from '@/composables/useBusEvent'

/** Whether the phone shows notifications. Checked again after the user was in the phone's settings. */
export function usePermissionNotice() {
  const isAllowed = ref(false)

  async function look() {
    isAllowed.value = await getNotificationsEnabled()
    await checkNotifications('index_notify')
  }
  void look()
  useBusEvent('appResume', look)

  return { isAllowed }
}
