import { onScopeDispose } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { platform } from '@/platform'

/** Runs when pushes may have been missed: the app slept, or the line was down. */
export function useMissed(run: () => void) {
  useBusEvent('appResume', run)
  onScopeDispose(platform.push.onGap(run))
}
