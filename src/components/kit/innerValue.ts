import { ref, watch, type Ref } from 'vue'

/** A value that the widget edits and its caller may replace; either change is reported. */
export function useInnerValue<T>(value: () => T, report: (value: T) => void) {
  const inner = ref(value()) as Ref<T>
  watch(value, (given) => (inner.value = given))
  watch(inner, report, { flush: 'sync' })
  return inner
}
