import { onScopeDispose } from 'vue'
import { eventBus, type AppEvents } from '@/utils/eventBus'

/**
 * Listens to an event as long as the component exists. A page that is kept alive behind another one (`KeepAlive`) keeps
 * listening.
 */
export function useBusEvent<E extends keyof AppEvents>(name: E, run: (...args: AppEvents[E]) => void) {
  eventBus.$on(name, run)
  onScopeDispose(() => eventBus.$off(name, run))
}
