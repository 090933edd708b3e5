import { computed, ref, watch } from 'vue'
import { wait } from '@/utils/timing'

/**
 * Draws a long list step by step, so that typing never has to wait for it. `rest` is the number of rows still
 * to come; `step` is the number of rows drawn in one go, small enough not to be noticed.
 */
export function useDrawnRows<Row>(rows: () => Row[], step = 5) {
  const count = ref(step)
  const shown = computed(() => rows().slice(0, count.value))
  const rest = computed(() => rows().length - shown.value.length)

  // A different list starts from the beginning; if the same list has only changed, all its drawn rows stay.
  watch(rows, (now, former) => {
    if (!former.some((row) => now.includes(row))) count.value = step
  })
  async function draw() {
    if (!rest.value) return
    await wait(20)
    count.value += step
  }
  watch([count, rest], draw, { immediate: true })

  return { shown, rest }
}
