import { platform } from '@/platform'
import { eventBus } from '@/utils/eventBus'
import { onMerchantEnd } from '@/store/merchant'
import { service } from '@/utils/service'
import { ImMessage } from './imMessage'

let im: ImMessage | undefined

const fallBehind = () => im?.fallBehind()
eventBus.$on('appResume', fallBehind)
platform.push.onGap(fallBehind)
onMerchantEnd(() => {
  im?.end()
  im = undefined
})

/** The chat of the account that is signed in now, once its database is open. */
export async function getMsg() {
  const account = service.getAccountInfo()
  if (!im?.isOf(account)) im = new ImMessage(account)
  const current = im
  await current.open()
  return current
}
