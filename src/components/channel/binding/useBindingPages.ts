import { showFailure } from '@/api'
import { useChannelStore } from '@/store/modules/channel'
import type { BindingPages } from '@/types/channel'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'

/**
 * Loads the platform's pages for binding while the user reads the dialog. The returned function waits for
 * them, and loads them again after a failure.
 */
export function useBindingPages(channel: string) {
  let asked: Promise<BindingPages> | undefined

  async function ask() {
    try {
      return await useChannelStore().channelRelate({ channel })
    } catch (error) {
      asked = undefined
      throw error
    }
  }

  const ready = () => (asked ??= ask())
  ready().catch(showFailure)
  return () => whileHere(underMask(ready))
}
