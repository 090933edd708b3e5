import { h } from 'vue'
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import TipsBody from '@/components/kit/TipsBody.vue'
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

  /**
   * Shows the message for a refused dispatch without waiting for the user. Gives the error number, or 0. `isHere`: false
   * if the user has left the page or popup of the dispatch, and is only told.
   */
  async function deliveryErrno(failure: Failure, isHere = true) {
    const errno = Number.parseInt(String(failure?.errno)) || 0
    const message = failure?.message ?? ''
    if (errno === WALLET_EMPTY && isHere) void recharge(message)
    else if (errno === NOT_SENT || errno === WALLET_EMPTY) openMsgPopup(message)
    else showFailure(failure)
    return errno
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

  return { deliveryErrno, openMsgPopup }
}
