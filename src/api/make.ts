import type { Failure, Reply } from '@/types/reply'
import type { MakeConfig } from '@/types/records'
import { service } from '@/utils/service'
import { wait } from '@/utils/timing'
import { $loading, $toast } from '@/utils/toast'
import { $api, http } from '.'

/** One way back for all calls that were refused together: each would lead a page further. */
let leaving: Promise<unknown> | undefined

async function leave(isOpen: MakeConfig['isOpen']) {
  $toast('登录状态失效，请重新登录')
  // Time to read why.
  await wait(900)
  $toast.close()
  $loading.close()
  // Only the hub notes this: whoever went back at once has come in again from there.
  if ('isOpen' in service.getMakeConfig() || (await http.leaveMaking())) return
  // Who is elsewhere comes back to a board that signs in, not to the guide that opens the assistant.
  service.setMakeConfig({ ...service.getMakeConfig(), isOpen })
}

/** The way to the production service: a sign-in that it no longer knows leads back to where it is renewed. */
export const ApiMake = {
  async callSign<T>(url: string, params: object = {}): Promise<Reply<T>> {
    const { access_token, isOpen } = service.getMakeConfig()
    try {
      return await $api.callSign<T>(url, params)
    } catch (error) {
      if ((error as Failure).response?.status !== 401) throw error
      // A late reply to a former sign-in must not end the new one.
      if (access_token === service.getMakeConfig().access_token) {
        service.setMakeConfig({})
        leaving ??= leave(isOpen).finally(() => (leaving = undefined))
      }
      await leaving
      // The page that asked is gone by now.
      throw {} satisfies Failure
    }
  },

  callCancel: $api.callCancel,
}
