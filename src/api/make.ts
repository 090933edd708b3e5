import type { Failure, Reply } from '@/types/reply'
import { service } from '@/utils/service'
import { wait } from '@/utils/timing'
import { $loading, $toast } from '@/utils/toast'
import { $api, http } from '.'

/** Milliseconds. The text ends by itself: what has taken its place, such as the warning of a late order, stays. */
const TIME_TO_READ = 900

/** One way back for all calls that were refused together. */
let leaving: Promise<void> | undefined

async function leave() {
  service.setMakeConfig({})
  $toast('登录状态失效，请重新登录', 'default', TIME_TO_READ)
  await wait(TIME_TO_READ)
  $loading.close()
  await http.leaveMaking()
}

/** The way to the production service: a sign-in that it no longer knows leads back to where it is renewed. */
export const ApiMake = {
  async callSign<T>(url: string, params: object = {}): Promise<Reply<T>> {
    const { access_token } = service.getMakeConfig()
    try {
      if (!leaving) return await $api.callSign<T>(url, params)
    } catch (error) {
      if ((error as Failure).response?.status !== 401) throw error
      // A late reply to a former sign-in must not end the new one.
      const isCurrent = access_token === service.getMakeConfig().access_token
      if (isCurrent) leaving ??= leave().finally(() => (leaving = undefined))
    }
    await leaving
    // The page that asked is gone by now.
    throw {} satisfies Failure
  },

  callCancel: $api.callCancel,
}
