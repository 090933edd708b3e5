import { computed } from 'vue'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'

const isPageCovered = () =>
  dialogs.length > 0 || popups.some(({ options }) => options.position !== 'notify-top')

/**
 * A text that stays for long has a line of its own below the page, where it lies on no button. Only while something
 * covers the page it lies above that.
 */
export const notice = computed(() =>
  toast.value?.type === 'fixed' && !isPageCovered() ? toast.value : undefined,
)
