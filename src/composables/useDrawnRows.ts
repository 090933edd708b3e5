import { computed, ref, watch } from 'vue'
import { wait } from '@/utils/timing'

/**
 * A long list is drawn bit by bit, so that nobody's typing waits for it. `rest` is how many rows are to come, `step` how
 * many are drawn without a break that anybody would notice.
 */
export function useDrawnRows<Row>(rows: () => Row[], step = 5) {
  const count = ref(step)
  const shown = computed(() => rows().slice(0, count.value))
  const rest = computed(() => rows().length - shown.value.length)

  // Another list begins anew; what has only changed stays on show.
  watch(rows, (now, [first]) => {
    if (first === undefined || !now.includes(first)) count.value = step
  })
  async function draw() {
    if (!rest.value) return
    await wait(20)
    count.value += step
  }
  watch([count, rest], draw, { immediate: true })

  return { shown, rest }
}
