import { showFailure } from '@/api'
import { useWhileOpen } from '@/composables/useWhileOpen'
import { useChannelStore } from '@/store/modules/channel'
import type { BindingPages } from '@/types/channel'
import { underMask } from '@/utils/toast'

/**
 * The platform's pages, asked for while the user reads. The function given back waits for them, and asks again when they
 * could not be had.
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
