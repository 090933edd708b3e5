import type { Failure, Reply } from '@/types/reply'
import { service } from '@/utils/service'
import { wait } from '@/utils/timing'
import { $toast, endLoading } from '@/utils/toast'
import { $api, http } from '.'

/**
 * Milliseconds until the toast in `leave` closes by itself. `leave` doesn't close it, because by then another toast
 * could be on the screen, such as the warning of a late order.
 */
const TIME_TO_READ = 900

/** The running return to the page 我的, shared by all calls that were refused meanwhile. */
let leaving: Promise<void> | undefined

async function leave() {
  service.setMakeConfig({})
  $toast('登录状态失效，请重新登录', 'default', TIME_TO_READ)
  await wait(TIME_TO_READ)
  endLoading()
  await http.leaveMaking()
}

/**
 * Requests to the service of the production assistant (制作助手), where staff have a sign-in of their own. If that has
 * expired, the user returns to the page 我的 and enters the assistant again from there.
 */
export const ApiMake = {
  async callSign<T>(url: string, params: object = {}): Promise<Reply<T>> {
    const { access_token } = service.getMakeConfig()
    try {
      if (!leaving) return await $api.callSign<T>(url, params)
    } catch (error) {
      if ((error as Failure).response?.status !== 401) throw error
      // A late reply to a request from before the present sign-in must not end it.
      const isCurrent = access_token === service.getMakeConfig().access_token
      if (isCurrent) leaving ??= leave().finally(() => (leaving = undefined))
    }
    await leaving
    // The page that sent the call is closed by now: no message.
    throw {} satisfies Failure
  },

  callCancel: $api.callCancel,
}
