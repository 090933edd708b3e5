import { followed } from '@/composables/listChanges'
import type { Failure } from '@/types/reply'
import { eventBus } from '@/utils/eventBus'
import { $toast } from '@/utils/toast'

/** What fails if the sheet was closed before a question about the shop could be asked, or the platform's page opened. */
export const UNBOUND: Failure = { message: '店铺未绑定，请重新操作' }

/** Sends a request that binds a shop without the platform's page, and toasts `done`. */
export async function bindShop(send: () => Promise<unknown>, done: string) {
  // Lists and filters reload even after a failure: the reply may be lost, or a colleague has bound the shop before.
  await followed(send).finally(() => eventBus.$emit('channelAuthFinished'))
  $toast(done)
}
