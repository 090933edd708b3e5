import { computed, ref, watch } from 'vue'
import { useConversations } from '@/components/message/list/useConversations'
import { setMsgTop } from '@/components/message/setMsgTop'
import { channelsText } from '@/components/message/shops/channelsText'
import { sendFrom } from '@/composables/sendButtons'
import { useBusEvent } from '@/composables/useBusEvent'
import { useAccountStore } from '@/store/modules/account'
import { useImStore } from '@/store/modules/im'
import { level } from '@/styles/tokens'
import type { Conversation, ImSetup } from '@/types/im'
import { stillIn } from '@/utils/data'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'
import { afterPaint } from '@/utils/timing'

const all = { name: '全部', value: 'all' } as const
const unread = { name: '未读', value: 'unread' } as const
const unreply = { name: '已读未回复', value: 'unreply' } as const

export type SubFlag = 'all' | 'unread' | 'unreply'

/** What the message centre lists: chats or notices, filtered by state and by the chosen online shops. */
export function useMessageCentre() {
  const im = useImStore()
  const flag = ref<'im' | 'system'>('im')
  const subFlag = ref<SubFlag>('all')
  const channels = ref(service.getMessageFilterParamsAction() as Record<string, string>)

  const tabs = computed(() => {
    const { unread: waiting = 0, system = 0 } = im.getNotify
    return [
      {
        name: '聊天消息',
        flag: 'im' as const,
        count: waiting - system || 0,
        subTabs: [all, unread, unreply],
      },
      { name: '系统消息', flag: 'system' as const, count: Number(system), subTabs: [all, unread] },
    ]
  })
  const current = computed(() => tabs.value.findIndex((tab) => tab.flag === flag.value))
  const subTabs = computed(() => tabs.value[current.value]!.subTabs)
  const title = computed(() => channelsText(channels.value))

  const conversations = useConversations(() => ({
    msgType: flag.value,
    flag: subFlag.value,
    channelIds: Object.keys(channels.value),
  }))
  const list = {
    ...conversations,
    next() {
      hideTopPopup()
      return conversations.next()
    },
  }

  function onChangeTab(tab: { flag: 'im' | 'system' }) {
    flag.value = tab.flag
    if (!subTabs.value.some(({ value }) => value === subFlag.value)) subFlag.value = 'all'
    void list.restart()
  }

  function onChangeSubTab(value: SubFlag) {
    if (value === subFlag.value) return
    subFlag.value = value
    void list.restart()
  }

  function onSelectChannel(chosen: Record<string, string>) {
    channels.value = chosen
    void list.restart()
  }

  /** Drops chosen shops that the account lacks: a colleague has chosen them on this phone, or they were unbound. */
  function forgetLostShops({ channel }: ImSetup) {
    const shops = Object.values(im.channel).flatMap(({ data }) => data.map(({ id }) => id))
    const chosen = Object.keys(channels.value)
    const left = stillIn(channel === undefined ? channel : shops, chosen)
    if (left.length === chosen.length) return
    const kept = Object.fromEntries(left.map((id) => [id, channels.value[id]!]))
    service.setMessageFilterParamsAction(kept)
    onSelectChannel(kept)
  }

  /** On the first visit on this phone a hint tells how to pin a conversation, until the next tap. */
  const showTopPopup = ref(!service.getIM().firstOpen)
  const hideTopPopup = () => void (showTopPopup.value = false)
  if (showTopPopup.value) service.setIM({ ...service.getIM(), firstOpen: true })
  const hintId = computed(() =>
    showTopPopup.value && flag.value === 'im'
      ? list.rows.value.find(({ is_top }) => !(Number(is_top) > 0))?.id
      : undefined,
  )

  function longPress(row: Conversation) {
    hideTopPopup()
    return openSheet<void>((sheet) => {
      const { confirm, beforeClose } = sendFrom(sheet, (isTop: 0 | 1) => setMsgTop(row.id, isTop))
      return {
        component: () => import('./SetTopCard.vue'),
        options: { itemData: row },
        title: '操作',
        titleCenter: true,
        zIndex: level.sheet,
        beforeClose,
        events: { setTop: confirm, close: () => void beforeClose().then(() => sheet.close()) },
      }
    })
  }

  /** Loads the online shops that can be chosen. */
  const loadShops = () => im.init().then(forgetLostShops, () => {})
  useBusEvent('appResume', () => {
    void loadShops()
    // A user who comes back to the app wants to see which customers have written.
    if (flag.value === 'system') onChangeTab({ flag: 'im' })
  })

  function start() {
    void list.restart()
    void afterPaint().then(loadShops)
  }
  start()
  const accounts = useAccountStore()
  // An account that gets or loses a shop has other customers. After a logout there is none.
  watch(
    () => accounts.getAccountDetail.shop_id,
    (shops) => shops && start(),
  )

  return {
    tabs,
    current,
    subTabs,
    subFlag,
    channels,
    title,
    list,
    hintId,
    hideTopPopup,
    onChangeTab,
    onChangeSubTab,
    onSelectChannel,
    longPress,
  }
}
