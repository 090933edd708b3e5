import { computed, onScopeDispose, ref, watch } from 'vue'
import { wait } from '@/utils/timing'

/** How many rows are drawn without a break that anybody would notice. */
const STEP = 5

/** A long list is drawn bit by bit, so that nobody's typing waits for it. `rest` is how many rows are to come. */
export function useDrawnRows<Row>(rows: () => Row[]) {
  const count = ref(STEP)
  const shown = computed(() => rows().slice(0, count.value))
  const rest = computed(() => rows().length - shown.value.length)

  let turn = 0
  async function draw() {
    const own = ++turn
    count.value = STEP
    while (rest.value) {
      await wait(20)
      if (own !== turn) return
      count.value += STEP
    }
  }
  watch(rows, draw, { immediate: true })
  onScopeDispose(() => turn++)

  return { shown, rest }
}
