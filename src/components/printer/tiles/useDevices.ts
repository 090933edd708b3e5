import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'

/** The devices on a tab of the printer page, loaded again when they may have changed. */
export function useDevices<T>(ask: () => Promise<T>) {
  const devices = useLoad(ask)
  useFresh(devices.load)
  return devices
}
