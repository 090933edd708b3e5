import { $api } from '@/api'
import type { AccountInfo, MerchantInfo } from '@/types/account'
import type { Failure } from '@/types/reply'
import type { SettingConfig } from '@/types/setting'
import { endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { endPopups } from '@/utils/popup'
import { service } from '@/utils/service'
import { localStorage } from '@/utils/storage'
import { $loading, $toast } from '@/utils/toast'
import { useAccountStore } from './modules/account'
import { useAppStore } from './modules/app'
import { useInitStore } from './modules/init'
import { useSettingStore } from './modules/setting'
import { forgetMerchant } from './merchant'

/** Forgets everything of the merchant that the client holds, before another one is shown. */
export function resetMerchant() {
  // Late replies to the former merchant's requests would fill the stores again.
  $api.callCancel()
  // What is asked about the former merchant's orders must not be answered in the next one's.
  endPopups()
  endDialogs()
  $toast.close()
  forgetMerchant()
  service.setMakeConfig({})
  service.setMakeToken({})
  service.setTransferInfo({})
  // A supplier that was being changed when the app ended
  localStorage('orderSubmit', null)
}

/** The phone's half of a logout. Whoever calls it opens "/login" next. */
export function logOut() {
  resetMerchant()
  service.setAccountInfo({})
  service.setMerchantInfo({})
  service.setScanCheck({})
  service.setVersionInfo({})
  service.setPastePopup({})
  service.setOpenTips({})
  $loading.close()
  localStorage('groupTipClosed', null)
}

export interface SignInReply {
  token?: string
  accountInfo?: AccountInfo
  merchantInfo?: MerchantInfo
}

/** Takes over the account that the service has signed in; answers false when the reply names none. */
export function startSession({ token, accountInfo, merchantInfo }: SignInReply = {}) {
  if (!token || !accountInfo?.id) return false
  resetMerchant()
  service.setAccountInfo({})
  useAccountStore().setAccountDetail({ ...accountInfo, token })
  // Without the phone's records nobody stays signed in: the login page would come back without a word.
  if (!service.isLogin()) throw { message: '您开启了秘密浏览或无痕浏览模式，请关闭!' } satisfies Failure
  service.setMerchantInfo(merchantInfo ?? {})
  return true
}

export type SwitchReply = SignInReply & { config?: SettingConfig }

/**
 * The same for another merchant of the chain, whose data are here before any page asks for them. What
 * fails to load is asked for again by the pages that need it.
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
