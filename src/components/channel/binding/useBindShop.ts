import { onScopeDispose } from 'vue'
import { eventBus } from '@/utils/eventBus'
import { $toast, underMask } from '@/utils/toast'

/**
 * For dialogs that bind a shop without the platform's page. The function given back sends what binds it, says so, and has
 * every list of shops loaded anew. After a failure that is done once the dialog is closed: the shop may be bound all the
 * same, when the answer got lost or a colleague was quicker.
 */
export function useBindShop() {
  const closed = new Promise<void>((resolve) => onScopeDispose(resolve))
  let isUnsure = false

  function reload() {
    isUnsure = false
    eventBus.$emit('channelAuthFinished')
  }

  return async function bindShop(send: () => Promise<unknown>, done: string) {
    try {
      await underMask(send)
    } catch (error) {
      isUnsure = true
      void closed.then(() => isUnsure && reload())
      throw error
    }
    $toast(done)
    reload()
  }
}
