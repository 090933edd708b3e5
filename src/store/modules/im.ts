import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api, isUnanswered } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { API_IM } from '@/config/settings'
import type {
  ImCounters,
  ImOverview,
  ImSetting,
  ImSettingReply,
  ImSetup,
  ImShops,
  QuickReply,
  ReadConversation,
  StaffFigures,
} from '@/types/im'
import { listOf } from '@/utils/data'
import { askTwice, debounce } from '@/utils/timing'
import { onMerchantEnd } from '../merchant'
import { untilAnswered } from '../untilAnswered'

const ask = <T>(path: string, fields?: Fields) => $api.call<T>(API_IM + path, fields)

const readShops = (platforms: ImShops = {}): ImShops =>
  Object.fromEntries(
    Object.entries(platforms).map(([tag, group]) => [tag, { ...group, data: listOf(group.data) }]),
  )

/** Chat with customers: what the service allows, the number of unread messages, settings and quick replies. */
export const useImStore = defineStore('im', () => {
  /** Pushes to administrators contain the new counters, so the client needn't ask for them. */
  const isAdmin = ref(false)
  const notifyData = ref<ImCounters>({})
  const channel = ref<ImShops>({})
  const platform = ref<Record<string, string>>({})
  const sendMediaChannel = ref<{ audio: string[] }>({ audio: [] })
  const defaultReply = ref<Record<string, string>>({})
  const customReplySeq = ref<QuickReply[]>([])
  const setting = ref<ImSetting>({})

  const getNotify = computed(() => notifyData.value)

  function setInit(setup: ImSetup = {}) {
    isAdmin.value = Number(setup.is_admin) > 0
    channel.value = readShops(setup.channel)
    platform.value = setup.platform ?? {}
    sendMediaChannel.value = { audio: listOf(setup.send_media_channel?.audio) }
  }

  function setNotify(counters: ImCounters = {}) {
    notifyData.value = counters
  }

  function setSetting(reply: ImSettingReply = {}) {
    defaultReply.value = reply.default_reply ?? {}
    customReplySeq.value = listOf(reply.custom_reply_seq)
    setting.value = reply.setting ?? {}
  }

  let starting: Promise<ImSetup> | undefined

  async function start() {
    const { data } = await ask<ImSetup>('/app/init/')
    setInit(data)
    return data ?? {}
  }

  /** Simultaneous calls, as of a chat and the message centre behind it, share one request. */
  const init = () => (starting ??= start().finally(() => (starting = undefined)))

  /** Refreshes the counters; a burst of calls sends one request. */
  const notify = debounce(async () => {
    try {
      const { data } = await askTwice(() => ask<ImCounters>('/im/notify/'))
      setNotify(data)
    } catch {
      // The badge keeps its number. The next push makes the client ask again.
    }
  }, 1500)

  let saved = 0

  async function getSetting(): Promise<ImSettingReply> {
    const before = saved
    const { data = {} } = await ask<ImSettingReply>('/im/getSetting/')
    // A setting was saved during this request, and the reply may still have its old value.
    if (saved !== before) return getSetting()
    setSetting(data)
    return data
  }
  const findOut = untilAnswered(getSetting)

  /** Tells the service that a conversation has been read. */
  const readMsg = ({ shop_id = '', channel_id = '', user_source_id = '' }: Partial<ReadConversation>) =>
    ask('/im/readMsg/', { shop_id, channel_id, user_source_id })

  /** Marks all messages as read. */
  async function clearMsg() {
    await ask('/im/clearMsg/')
    setNotify({ unread: 0, system: 0 })
  }

  async function saveSetting(field: keyof ImSetting, content: string | number) {
    try {
      await ask('/im/saveSetting/', { field, content })
    } catch (error) {
      // The service may have saved it all the same.
      if (isUnanswered(error)) findOut()
      throw error
    }
    saved++
    setting.value = { ...setting.value, [field]: content }
  }

  /** A new quick reply has the id 0. */
  const saveCustomReply = (reply: QuickReply) => ask('/im/saveCustomReply/', { ...reply })
  const delCustomReply = (id: QuickReply['id']) => ask('/im/delCustomReply/', { id })
  const saveCustomReplySeq = (ids: QuickReply['id'][]) =>
    ask('/im/SaveCustomReplySeq/', { seq_ids: JSON.stringify(ids) })

  /** The reply has `data` once the customer has read the message. */
  const getUserReadTime = (fields: { merchant_msg_id: number; user_id: number }) =>
    ask('/im/getUserReadTime/', fields)

  /** Suggests an answer to `content`. */
  const getAiReplyData = (fields: { user_id: number; channel_id: string | number; content: string }) =>
    ask<{ content?: string }>('/im/getAiReplyData/', fields)

  /** Suggests a text for each of several prompts. `content` is their list as JSON text, percent-encoded. */
  const getBulkAiReplyData = (fields: { content: string }) =>
    ask<{ content?: string }[]>('/im/GetBulkAiReplyData/', fields)

  /** Chat figures of the online shops with these ids; [0] stands for all shops. */
  const Merchant = (channel_id: (string | number)[]) => ask<ImOverview>('/report/Merchant/', { channel_id })
  const MerchantAccount = (fields: {
    channel_id: (string | number)[]
    start_date: string
    end_date: string
  }) => ask<StaffFigures[]>('/report/MerchantAccount/', fields)

  onMerchantEnd(() => {
    setInit()
    setNotify()
    setSetting()
  })

  return {
    isAdmin,
    notifyData,
    channel,
    platform,
    sendMediaChannel,
    defaultReply,
    customReplySeq,
    setting,
    getNotify,
    setNotify,
    init,
    notify,
    getSetting,
    readMsg,
    clearMsg,
    saveSetting,
    saveCustomReply,
    delCustomReply,
    saveCustomReplySeq,
    getUserReadTime,
    getAiReplyData,
    getBulkAiReplyData,
    Merchant,
    MerchantAccount,
  }
})
