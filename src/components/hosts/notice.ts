import { computed } from 'vue'
import { dialogs } from '@/utils/dialog'
import { isAbove } from '@/utils/layers'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'

/** A text that stays for long has a line of its own below the page, where it lies on no button. */
export const notice = computed(() => (toast.value?.type === 'fixed' ? toast.value : undefined))

/** What lies over the page lies over that line, too: meanwhile the text stands above both. */
export const isCovered = computed(() => [...popups, ...dialogs].some(({ layer }) => isAbove(layer)))
