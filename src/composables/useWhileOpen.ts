import { onScopeDispose } from 'vue'

/**
 * For requests that a dialog makes: `await whileOpen(answer)` rejects with "close" if the dialog has
 * been closed in the meantime.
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
