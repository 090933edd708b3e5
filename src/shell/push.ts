import { useRouter } from 'vue-router'
import { getMsg } from '@/components/message/data/msgCenter'
import { useMessageNotice } from '@/components/message/useMessageNotice'
import { useServiceDialogs } from '@/components/message/useServiceDialogs'
import { useUpdate, type RollbackOrder } from '@/components/update/useUpdate'
import { pageInput } from '@/composables/pageInput'
import type { PushMessage } from '@/platform'
import { useAccountStore } from '@/store/modules/account'
import { useImStore } from '@/store/modules/im'
import { useRootStore } from '@/store/modules/root'
import { useSettingStore } from '@/store/modules/setting'
import type { ImPush, ImReminder, PushPayload, TransferPush } from '@/types/push'
import { eventBus } from '@/utils/eventBus'
import { readJson } from '@/utils/json'
import { player } from '@/utils/player'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'
import { createSpeaker } from './speaker'
import { useSuggestionQueue } from './suggestions'

/** Reads a field that comes as a record or as its JSON text. */
const record = <T extends object>(value: unknown) => readJson<T | undefined>(value) ?? ({} as T)

/** Handles the service's pushes by `type`: `receive` when one arrives, `click` when the user taps it. */
export function usePush() {
  const router = useRouter()
  const suggestions = useSuggestionQueue()
  const { notifyDialog, score } = useServiceDialogs()
  const { rollbackWgt } = useUpdate()
  const { openPush, topNotify } = useMessageNotice()
  const settings = useSettingStore()
  const { speak } = createSpeaker(
    () => router.currentRoute.value.name === 'scan' || Number(settings.getSettingConfig.open_tips ?? 1) <= 0,
  )
  const speakOnce = (text?: string, kind = '') => {
    if (player.checkPlay(kind)) speak(text)
  }

  const received: Record<string, (payload: PushPayload, message: PushMessage) => unknown> = {
    base_notify: (payload) => {
      if (payload.event === 'SUGGESTION' || payload.event === 'TIPS') suggestions.receive(payload)
    },
    update_picker_order: (_payload, message) => eventBus.$emit('update_picker_order', message),
    im: async (payload) => {
      const { type, data } = record<ImPush>(payload.data)
      if (type === 'remind') return speakOnce(record<ImReminder>(data).remind_msg, 'im')
      const im = await getMsg()
      const news = await im.receive({ type, data })
      if (news && type === 'msg') topNotify(news, payload)
    },
    notify: ({ event = '', msg = '' }) => {
      useRootStore().updateNotifyTitle({ title: msg, type: 'notify' })
      eventBus.$emit('refreshOrder', event)
      const times = Number(settings.getSettingConfig[`order_${event}_play_times`] ?? 0)
      if (event !== 'done') speak(msg, times)
    },
    transfer: (payload) => {
      const transfer = record<TransferPush>(payload.msg)
      service.setTransferInfo({ transferOrderNum: transfer.number })
      eventBus.$emit('transferOrder', transfer)
      speakOnce(transfer.msg)
    },
    expect: ({ id, msg = '' }) => {
      if (!(Number(settings.getSettingConfig.is_notify) > 0)) return
      $toast.fixed(msg, () => {
        $toast.close()
        router.push(pageInput('orderDetail', { orderId: id }))
      })
      speakOnce(msg, 'expect')
    },
    message: ({ msg }) => {
      eventBus.$emit('initMessage')
      speakOnce(msg, 'message')
    },
    dialog: () => notifyDialog(),
    // The new settings may load late or not at all. Until then, all pages keep the old ones.
    update_account_setting: settings.renewSetting,
    update_setting: settings.renewSetting,
    update_menu: () => eventBus.$emit('updateMenu'),
    update_account: reloadAccount,
    channel_bind_success: () => eventBus.$emit('channelBindSuccess'),
    app_version: rollback,
    score: ({ id, msg = '' }) =>
      score({
        id,
        title: 'APP评分',
        content: msg,
        buttons: [
          { type: 'DEFAULT', text: '知道了' },
          { type: 'PRIMARY', text: '去评分', event: { type: 'SCORE', url: '' } },
        ],
      }),
    protocol: ({ msg = '' }) => eventBus.$emit('protocol', msg),
  }

  const tapped: typeof received = {
    im: async (payload) => {
      const im = await getMsg()
      const news = await im.receive(record<ImPush>(payload.data))
      if (news) await openPush(payload, news, 'click_notice')
    },
    notify: () => useImStore().notify(),
    app_version: rollback,
  }

  let asked = 0
  let taken = 0

  /** Reads the account again: its name, rights and shops may have changed. */
  async function reloadAccount() {
    const accounts = useAccountStore()
    const { id = 0, shop_id } = accounts.getAccountDetail
    const turn = ++asked
    const account = await accounts.accountDetail(id)
    // Answers can overtake each other, and an earlier one may lack the last change.
    if (turn < taken) return
    taken = turn
    accounts.setAccountDetail(account)
    if (accounts.getAccountDetail.shop_id === shop_id) return
    useImStore().notify()
    // Customers of a new shop may have written long ago: the next list of chats asks for all of them.
    const im = await getMsg()
    im.fallBehind()
  }

  function rollback(payload: PushPayload) {
    const order = record<{ type?: string; data?: unknown }>(payload.data)
    if (order.type === 'rollback') return rollbackWgt(record<RollbackOrder>(order.data))
  }

  /** A push that can't be read is only logged, so that the next one is handled all the same. */
  const handler = (table: typeof received) => async (message: PushMessage) => {
    try {
      const payload = record<PushPayload>(message.payload)
      await table[payload.type ?? '']?.(payload, message)
    } catch (error) {
      console.warn('Push not handled', error)
    }
  }

  return { receive: handler(received), click: handler(tapped), reloadAccount }
}
