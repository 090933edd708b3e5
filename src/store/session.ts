import { $api } from '@/api'
import type { AccountInfo, MerchantInfo } from '@/types/account'
import type { Failure } from '@/types/reply'
import type { SettingConfig } from '@/types/setting'
import { endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { endPopups } from '@/utils/popup'
import { service } from '@/utils/service'
import { localStorage } from '@/utils/storage'
import { $toast, endLoading } from '@/utils/toast'
import { useAccountStore } from './modules/account'
import { useAppStore } from './modules/app'
import { useInitStore } from './modules/init'
import { useSettingStore } from './modules/setting'
import { forgetMerchant } from './merchant'

/** Deletes the merchant's data from the client before another merchant's are shown. */
export function resetMerchant() {
  // Late replies to the former merchant's requests would fill the stores again.
  $api.callCancel()
  // An open question about the former merchant's orders must not be answered for the next merchant.
  endPopups()
  endDialogs()
  $toast.close()
  forgetMerchant()
  service.setMakeConfig({})
  service.setMakeToken({})
  service.setTransferInfo({})
  // A supplier that was being edited when the app was closed.
  localStorage('orderSubmit', null)
}

/** Deletes the login from this phone. The caller opens "/login" next. */
export function logOut() {
  resetMerchant()
  service.setAccountInfo({})
  service.setMerchantInfo({})
  service.setScanCheck({})
  service.setVersionInfo({})
  service.setPastePopup({})
  service.setOpenTips({})
  endLoading()
  localStorage('groupTipClosed', null)
}

export interface SignInReply {
  token?: string
  accountInfo?: AccountInfo
  merchantInfo?: MerchantInfo
}

/** Starts with the account that the service has signed in. Answers false if the reply has none. */
export function startSession({ token, accountInfo, merchantInfo }: SignInReply = {}) {
  if (!token || !accountInfo?.id) return false
  resetMerchant()
  service.setAccountInfo({})
  useAccountStore().setAccountDetail({ ...accountInfo, token })
  // The browser doesn't store anything: the login would be lost, and the login page would come back without an
  // explanation.
  if (!service.isLogin()) throw { message: '您开启了秘密浏览或无痕浏览模式，请关闭!' } satisfies Failure
  service.setMerchantInfo(merchantInfo ?? {})
  return true
}

export type SwitchReply = SignInReply & { config?: SettingConfig }

/**
 * Like `startSession`, for another merchant of the chain. Its settings and start-up data are loaded before
 * any page needs them. Whatever fails to load is requested again by the pages that use it.
 */
export async function switchMerchant(reply: SwitchReply = {}) {
  const settings = useSettingStore()
  const { show_order_filter } = settings.getSettingConfig
  if (!startSession(reply)) return false
  settings.setSetting({ ...reply.config, show_order_filter })
  const init = useInitStore()
  await Promise.allSettled([
    init.initSetting(true).then(init.startIm),
    useAppStore().appIndex({ reset: true }),
  ])
  eventBus.$emit('loginSwitch')
  return true
}
