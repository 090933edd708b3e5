import { computed, ref, watch } from 'vue'
import { wait } from '@/utils/timing'

/** How many rows are drawn without a break that anybody would notice. */
const STEP = 5

/** A long list is drawn bit by bit, so that nobody's typing waits for it. `rest` is how many rows are to come. */
export function useDrawnRows<Row>(rows: () => Row[]) {
  const count = ref(STEP)
  const shown = computed(() => rows().slice(0, count.value))
  const rest = computed(() => rows().length - shown.value.length)

  // Another list begins anew; one that grows or shrinks goes on.
  watch(rows, () => (count.value = STEP))
  async function draw() {
    if (!rest.value) return
    await wait(20)
    count.value += STEP
  }
  watch([count, rest], draw, { immediate: true })

  return { shown, rest }
}
