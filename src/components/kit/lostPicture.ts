import { ref, watch } from 'vue'
import { platform } from '@/platform'

/**
 * The address of a picture that failed to load. It is forgotten once the line is back, so that the picture is asked for
 * again. Lists have many pictures: only those that failed listen for the line.
 */
export function useLostPicture() {
  const lost = ref<string>()
  watch(lost, (address, _former, onCleanup) => {
    if (address) onCleanup(platform.push.onGap(() => (lost.value = undefined)))
  })
  return lost
}
