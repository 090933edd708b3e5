import { followed } from '@/composables/listChanges'
import { eventBus } from '@/utils/eventBus'
import { $toast, underMask } from '@/utils/toast'

/** Binds a shop without the platform's page, and says so. */
export async function bindShop(send: () => Promise<unknown>, done: string) {
  // It may be bound also after a failure: the answer got lost, or a colleague was quicker.
  await followed(() => underMask(send)).finally(() => eventBus.$emit('channelAuthFinished'))
  $toast(done)
}
