import { computed, reactive, watch } from 'vue'
import { listOf } from '@/utils/data'

/** Suggested texts that the user can tick; `chosen` has the ticked ones. New suggestions begin without ticks. */
export function useSuggested(suggest: () => string[] | undefined) {
  const texts = computed(() => listOf(suggest()))
  const places = reactive(new Set<number>())
  watch(texts, () => places.clear())

  const isChosen = (at: number) => places.has(at)
  const toggle = (at: number) => void (places.delete(at) || places.add(at))
  const chosen = computed(() => texts.value.filter((_text, at) => isChosen(at)))
  return { texts, isChosen, toggle, chosen }
}
