import type { Failure, Reply } from '@/types/reply'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { $api, http } from '.'

/** The way to the production service: a sign-in that it no longer knows leads back to where it is renewed. */
export const ApiMake = {
  async callSign<T>(url: string, params: object = {}): Promise<Reply<T>> {
    try {
      return await $api.callSign<T>(url, params)
    } catch (error) {
      if ((error as Failure).response?.status !== 401) throw error
      service.setMakeConfig({})
      $toast('登录状态失效，请重新登录')
      await http.leaveMaking()
      // The page that asked is gone by now.
      throw {} satisfies Failure
    }
  },

  callCancel: $api.callCancel,
}
