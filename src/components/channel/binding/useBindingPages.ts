import { showFailure } from '@/api'
import { useWhileOpen } from '@/composables/useWhileOpen'
import { useChannelStore } from '@/store/modules/channel'
import type { BindingPages } from '@/types/channel'
import { underMask } from '@/utils/toast'

/**
 * Loads the platform's pages for binding while the user reads the dialog. The returned function waits for
 * them, and loads them again after a failure.
 */
export function useBindingPages(channel: string) {
  const whileOpen = useWhileOpen()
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
  return () => whileOpen(underMask(ready))
}
