import { onScopeDispose, ref, shallowRef } from 'vue'
import { $api, isUnanswered, showFailure } from '@/api'
import { mayBeDone } from '@/components/order/changeOrder'
import { watchCodes } from '@/components/scan/newCodes'
import { followed } from '@/composables/listChanges'
import { API_ELEME } from '@/config/settings'
import type { CodeFormat } from '@/platform'
import { useSettingStore } from '@/store/modules/setting'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { escapeText } from '@/utils/markup'
import { player } from '@/utils/player'
import { Statistic } from '@/utils/statistic'

/** The two lines of text below the camera. */
interface Lines {
  text: string
  note: string
  /** A tap on the note opens the page where the default courier companies are chosen. */
  isLink?: boolean
}

const chooseDefault = { note: '点击设置默认配送', isLink: true }

const NO_DEFAULT = 9006
const MUST_BE_READ = 8182
/** The order's state doesn't allow a dispatch (any more). Here the service's message says enough. */
const stateErrors = [8181, 9001, 9004, 9005, 9011, 9012, 9013, 9014, 9015, 9016]

function explain(failure: Failure): Lines {
  const { message = '' } = failure
  const errno = Number(failure.errno)
  // A user who takes a missing answer for a failure would call a second courier from the order list.
  if (isUnanswered(failure)) return { text: '可能已发单，请先核对订单', note: message }
  if (errno === NO_DEFAULT) return { text: message, ...chooseDefault }
  return stateErrors.includes(errno) ? { text: message, note: '' } : { text: '发单失败', note: message }
}

/** The codes on tickets of the second back end's orders begin like this. */
const elemeCode = /^00?[24]/

/** The service finds the order by the code, and calls the merchant's default courier companies. */
async function dispatch(code: string, format: CodeFormat) {
  const isEleme = elemeCode.test(code)
  const path = isEleme ? '/order/autoForApp/' : '/order/auto/'
  const report = (result: string) =>
    Statistic.eventTrig('request', { name: 'OrderScan', action: `OrderScan__${path}__${result}` })
  const { scan_delivery: scan } = useSettingStore().getSettingConfig
  try {
    const fields = { code, type: format === 'qr' ? 2 : 1, scan }
    const { message = '' } = await followed(() => $api.call((isEleme ? API_ELEME : '') + path, fields, 'get'))
    report('success')
    return message
  } catch (error) {
    report('failed')
    throw error
  } finally {
    // The user may be back at the order list, which still offers to dispatch this order until it reloads.
    eventBus.$emit('refreshOrder')
  }
}

/** Dispatches the orders whose tickets the scanner reads, one by one. `restart` starts the next scan. */
export function useTickets(restart: () => void) {
  const lines = shallowRef<Lines>({ text: '扫码后将呼叫默认配送', ...chooseDefault })
  const isSending = ref(false)
  const isNew = watchCodes(restart)
  let isLeft = false
  /** The scanner goes on below an open alert. Further refusals must not open more alerts. */
  let isAlerted = false
  onScopeDispose(() => (isLeft = true))

  async function take(code: string, format: CodeFormat) {
    if (!isNew(code)) return
    isSending.value = true
    // The result of the former ticket could be taken for this one's.
    lines.value = { text: '发单中...', note: '' }
    try {
      const text = await dispatch(code, format).finally(() => (isSending.value = false))
      if (isLeft) return
      lines.value = { text, note: '继续扫描下一张小票' }
      player.playLocalAudio('scan').catch(() => {})
    } catch (error) {
      if (isLeft) {
        // Most users go back to the order list, which still offers to dispatch the order: they must hear of a
        // failure. Without an answer `mayBeDone` warns them.
        if (!mayBeDone(error, code)) showFailure(error)
        return
      }
      await tell(error as Failure)
    }
    restart()
  }

  /** Shows why a ticket failed, and speaks the reason, because the user is looking at the tickets. */
  async function tell(failure: Failure) {
    const { errno, message } = failure
    lines.value = explain(failure)
    if (Number(errno) === MUST_BE_READ && !isAlerted) {
      isAlerted = true
      const end = () => (isAlerted = false)
      const text = escapeText(message)
      $confirmNew({ type: 'alert', title: '提示', message: text, confirmBtnText: '知道了' }).then(end, end)
    }
    if (message) await player.play(message).catch(() => {})
  }

  return { lines, isSending, take }
}
