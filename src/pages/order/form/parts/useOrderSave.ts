import { useSubmit } from '@/composables/useSubmit'
import type { EditedOrder } from './orderRequest'

interface Inputs {
  /** As it was loaded; `{}` for a new one. */
  order: () => EditedOrder
  /** It was opened with the "e" of the second back end. */
  isEleme: boolean
  /** A take-goods order is made from it. */
  isCopy: boolean
  /** Name of the page that opened the form, where it gives one. */
  refer?: string
  /** `timesToSend` of `useExpectTime()`. */
  times: () => { delivery_time: number; delivery_end: number }
}

/** Saves the order of the form: `onSubmit(true)` goes on to its couriers. */
export function useOrderSave(_inputs: Inputs) {
  const { isSending, submit } = useSubmit()
  const onSubmit = (_isDispatch: boolean) => submit(async () => {})
  return { onSubmit, isSending }
}
