import { h } from 'vue'
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import TipsBody from '@/components/kit/TipsBody.vue'
import { nameOrders } from '@/components/order/changeOrder'
import { nameFailure } from '@/utils/nameFailure'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import { $confirmNew, $createDialog } from '@/utils/dialog'

const WALLET_EMPTY = 8101
const NOT_SENT = 8182

/** Tells why the service refused a dispatch. */
export function useDispatchErrors() {
  const router = useRouter()

  async function recharge(message: string) {
    await $confirmNew({ title: '余额不足', message, confirmBtnText: '去充值' })
    await router.push({ name: 'wallet' })
  }

  /** Shows the message for a refused dispatch without waiting for the user. Gives the error number, or 0. */
  async function deliveryErrno(failure: Failure) {
    const errno = Number.parseInt(String(failure?.errno)) || 0
    const message = failure?.message ?? ''
    if (errno === WALLET_EMPTY) {
      void recharge(message)
    } else if (errno === NOT_SENT) openMsgPopup(message)
    else showFailure(failure)
    return errno
  }

  /** Like `deliveryErrno`, for who has left the page or popup of the dispatch: names the orders, and asks nothing. */
  function tellUnsent(failure: Failure, ids: string[]) {
    const told = nameFailure(failure, `${nameOrders(ids)}未发单`)
    if (Number(told?.errno) === WALLET_EMPTY) openMsgPopup(told.message ?? '')
    else void deliveryErrno(told)
  }

  /** Shows a text in a dialog, which stays until the user has read it. */
  function openMsgPopup(text: string) {
    $createDialog({
      body: () => h(TipsBody, { text }),
      maskClosable: true,
      zIndex: level.dialog,
      confirmBtn: { text: '知道了' },
    }).show()
  }

  return { deliveryErrno, tellUnsent, openMsgPopup }
}
