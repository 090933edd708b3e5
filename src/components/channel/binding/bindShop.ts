import { followed } from '@/composables/listChanges'
import { eventBus } from '@/utils/eventBus'
import { $toast, underMask } from '@/utils/toast'

/** Sends a request that binds a shop without the platform's page, and toasts `done`. */
export async function bindShop(send: () => Promise<unknown>, done: string) {
  // Lists and filters reload even after a failure: the reply may be lost, or a colleague has bound the shop before.
  await followed(() => underMask(send)).finally(() => eventBus.$emit('channelAuthFinished'))
  $toast(done)
}
