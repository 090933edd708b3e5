import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'

/** The devices of a tab. */
export function useDevices<T>(ask: () => Promise<T>) {
  const devices = useLoad(ask)
  useFresh(devices.load)
  return devices
}
