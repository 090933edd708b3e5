import { onScopeDispose } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { platform } from '@/platform'

/** Calls `run` when pushes may have been missed: the app was asleep, or the connection was lost. */
export function useMissed(run: () => void) {
  useBusEvent('appResume', run)
  onScopeDispose(platform.push.onGap(run))
}
