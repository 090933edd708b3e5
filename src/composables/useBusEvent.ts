import { onScopeDispose } from 'vue'
import { eventBus, type AppEvents } from '@/utils/eventBus'

/** Listens for the life of the component; a page in the page cache keeps listening. */
export function useBusEvent<E extends keyof AppEvents>(name: E, run: (...args: AppEvents[E]) => void) {
  eventBus.$on(name, run)
  onScopeDispose(() => eventBus.$off(name, run))
}
