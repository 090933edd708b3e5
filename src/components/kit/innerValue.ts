import { ref, watch, type Ref } from 'vue'

/** A value that both the component and its parent can change. `report` is called after each change. */
export function useInnerValue<T>(value: () => T, report: (value: T) => void) {
  const inner = ref(value()) as Ref<T>
  watch(value, (given) => (inner.value = given))
  watch(inner, report, { flush: 'sync' })
  return inner
}
