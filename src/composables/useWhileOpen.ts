import { onScopeDispose } from 'vue'

/**
 * For what a dialog asks of the service on its way: `await whileOpen(answer)` rejects, as a question that is left, once the
 * dialog has been closed.
 */
export function useWhileOpen() {
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  return async function whileOpen<T>(answer: Promise<T>) {
    const given = await answer
    if (!isOpen) throw 'close'
    return given
  }
}
