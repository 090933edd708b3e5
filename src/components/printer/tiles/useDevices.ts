import { useBusEvent } from '@/composables/useBusEvent'
import { useLoad } from '@/composables/useLoad'

/** The devices of a tab. Whoever left a form while it was saved finds them as they have become, too. */
export function useDevices<T>(ask: () => Promise<T>) {
  const devices = useLoad(ask)
  useBusEvent('devicesChanged', devices.load)
  return devices
}
