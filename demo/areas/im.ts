/*
 * Answers the messaging client: its setup, the chat list, the messages of a chat, sending, read
 * marks, pinning and uploads. Chats are either looked up singly with `chatOf` or filtered from
 * those visible to the account, and the stored records are changed in place. Clients fetch in
 * steps: they name the highest id they hold and get what lies above it. What goes out passes
 * through `withOrigin` where it may hold file addresses, and a message is checked completely
 * before `answer` stores it.
 */
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_TEXT, IM_MSG_TYPE_VOICE } from '@/lib/const/im'
import type { ChatMessage, ImSetup, ImShops, OutgoingMessage, ServiceConversation } from '@/types/im'
import { addChat, isSystem, isUnread, type Chat } from '../chatRecords'
import { answer, chatOf, chatsOf, countersOf, readChats, showChat, visibleChats } from '../chats'
import { keepFile, withOrigin } from '../files'
import { ownOrders } from '../orderList'
import { found, refuse } from '../reply'
import { seedChats } from '../seed/chats'
import { area, type Call } from '../service'
import { ownOnlineShops } from '../shops'
import voice from '../voice.amr?url&inline'

/** Platforms whose customers take voice messages. */
const voicePlatforms = ['velmora', 'eleme']

/**
 * Pinned chats come first, then the latest time, then the higher id as a tie-break. Times are
 * compared as text, which works only while their format sorts like time itself.
 */
const newestFirst = (a: ServiceConversation, b: ServiceConversation) =>
  Number(b.is_top) - Number(a.is_top) || b.send_time!.localeCompare(a.send_time!) || b.id - a.id

/** Which chats stand under a tab of the chat list, by the tab's name. */
const flags: Record<string, (chat: Chat) => boolean> = {
  // Only the newest message decides. A chat without messages belongs to neither tab.
  unread: ({ messages }) => !!messages.at(-1) && isUnread(messages.at(-1)!),
  // The newest message must have been read but not answered, so a chat is never under both tabs at
  // once.
  unreply: ({ messages, is_reply }) => !is_reply && !!messages.at(-1) && !isUnread(messages.at(-1)!),
}

function setupOf(call: Call): ImSetup {
  // Shops are grouped by platform tag, and a group is created when its first shop turns up.
  // `platform` is derived from these groups, so it names just the platforms on which the merchant
  // has a shop.
  const channel: ImShops = {}
  for (const { id, name, tag, is_online } of ownOnlineShops(call)) {
    const group = (channel[tag] ??= { name: CHANNEL_NAME_MAP[tag]!, data: [] })
    // A shop that isn't online is marked with 1.
    group.data.push({ id, name, tag, new_bind: is_online ? 0 : 1 })
  }
  return {
    is_admin: call.account.type === '1' ? 1 : 0,
    channel,
    platform: Object.fromEntries(Object.entries(channel).map(([tag, { name }]) => [tag, name])),
    send_media_channel: { audio: voicePlatforms },
  }
}

/**
 * Throws on the first rule that is broken and returns nothing otherwise. It must run before
 * `answer`, so that a refused message leaves no trace in the chat.
 */
function checkOutgoing(chat: Chat, { msg_type, msg_content = '', user_source_id }: OutgoingMessage) {
  if (isSystem(chat)) throw refuse('系统消息不能回复')
  // The message names its customer a second time, and that must agree with the chat found by
  // `user_id`.
  if (String(user_source_id) !== chat.about.user_source_id) throw refuse('顾客不存在')
  // The type may come as a number or as text. Pictures and recordings carry an address that starts
  // with http: or https:, while text has limits of its own.
  const type = Number(msg_type)
  if (type === IM_MSG_TYPE_VOICE && !voicePlatforms.includes(chat.about.channel_tag!))
    throw refuse('该平台不支持语音消息')
  if (type === IM_MSG_TYPE_TEXT) {
    if (!msg_content.trim()) throw refuse('消息不能为空')
    // 500 characters pass and 501 don't. Surrounding blanks count here, although a text of blanks
    // alone is already refused as empty.
    if (msg_content.length > 500) throw refuse('消息不能超过500字')
  } else if (![IM_MSG_TYPE_IMAGE, IM_MSG_TYPE_VOICE].includes(type)) throw refuse('不支持的消息类型')
  else if (!/^https?:/.test(msg_content)) throw refuse('文件不存在')
}

export default area(({ im }, world) => {
  im.any('/app/init/', setupOf)

  im.any('/im/notify/', ({ account, merchant }) => countersOf(visibleChats(merchant, account)))

  /** The chats that a phone hasn't stored yet: ids above `user_id`. Phones without a database get all, filtered. */
  im.post('/App/GetUserList/', ({ fields, account, merchant, origin }) => {
    // No `channelIds` means the chats of all shops.
    const channels = (fields.channelIds ?? '').split(',').filter(Boolean)
    // The tab filter needs the stored messages, so it runs before `showChat` turns chats into
    // rows. An unknown or missing `flag` lets each chat through, and a missing `user_id` counts as
    // 0.
    const rows = visibleChats(merchant, account)
      .filter(flags[fields.flag ?? ''] ?? (() => true))
      .filter(({ about }) => !channels.length || channels.includes(String(about.channel_id)))
      .filter(({ about }) => about.user_id > Number(fields.user_id || 0))
      .map((chat) => showChat(chat, merchant))
    return withOrigin(rows.sort(newestFirst), origin)
  })

  im.post('/App/GetMsgList/', (call) => {
    const { user_id, msg_id, direction = '1' } = call.fields
    const bound = Number(msg_id || 0)
    const isNewer = Number(direction) > 0
    const { messages } = chatOf(call, user_id)
    // The bound itself belongs to the older side. With `msg_id` 7, direction 1 gives 8 and up,
    // while 0 or -1 gives 7 and down. This way paging neither repeats nor skips a message.
    const wanted = messages.filter(({ id }) => (isNewer ? id > bound : id <= bound))
    // Messages are stored oldest first and sent newest first. `toReversed` copies, so the stored
    // order, on which `at(-1)` relies elsewhere, stays intact.
    return withOrigin(wanted.toReversed(), call.origin)
  })

  /** The newest message of each chat. */
  im.post('/App/GetsUserLastMsg/', ({ fields, account, merchant }) => {
    const wanted = new Set((fields.user_ids ?? '').split(',').map(Number))
    // Chats without messages are left out, because they have no last id to report.
    return visibleChats(merchant, account)
      .filter(({ about, messages }) => wanted.has(about.user_id) && messages.length)
      .map(({ about, messages }) => ({ user_id: about.user_id, last_msg_id: messages.at(-1)!.id }))
  })

  im.post('/App/SendMsg/', (call) => {
    let message: OutgoingMessage
    try {
      // Missing data becomes an empty text, which isn't valid JSON, so it ends in the same refusal
      // as a broken message.
      message = JSON.parse(call.fields.data ?? '') as OutgoingMessage
    } catch {
      throw refuse('消息格式错误')
    }
    // The chat is named inside the JSON, so it can be looked up only after parsing.
    const chat = chatOf(call, message.user_id)
    checkOutgoing(chat, message)
    const { msg_type, msg_content, real_name } = message
    // Copies just the fields that a stored message needs, with the type as a number. `real_name`
    // is added only if it isn't empty.
    const own = { msg_type: Number(msg_type), msg_content, ...(real_name && { real_name }) }
    answer(call.merchant, chat, own, call.account)
    return {}
  })

  im.post('/im/readMsg/', ({ fields, account, merchant }) => {
    // This call knows the chat by shop and customer, not by `user_id`, so `chatOf` can't be used.
    const chat = visibleChats(merchant, account).find(
      ({ about }) =>
        String(about.channel_id) === fields.channel_id && about.user_source_id === fields.user_source_id,
    )
    readChats(merchant, [found(chat, '会话不存在')])
    return {}
  })

  im.post('/im/clearMsg/', ({ account, merchant }) => {
    // Marks only the chats that this account can see. Those hidden from it stay unread.
    readChats(merchant, visibleChats(merchant, account))
    return {}
  })

  im.post('/im/setTop/', (call) => {
    chatOf(call, call.fields.user_id).is_top = Number(call.fields.is_top) > 0 ? 1 : 0
    return {}
  })

  /** Replies with a time only once the customer has read the message. */
  im.post('/im/getUserReadTime/', (call) => {
    const { user_id, merchant_msg_id } = call.fields
    // An unknown message id leaves undefined here, which `found` on the next line turns into a
    // refusal.
    const message = chatOf(call, user_id).messages.find(({ id }) => String(id) === merchant_msg_id)
    const { read_status, utime } = found<ChatMessage | undefined>(message, '消息不存在')
    if (read_status) return { read_time: utime }
  })

  /** Opens the chat about an order. `id` lacks the "e" of the second back end, so the platform is needed. */
  im.post('/App/CallIM/', (call): ServiceConversation => {
    const { fields, merchant, origin } = call
    // Orders "e123" and "123" both match the id "123". The platform decides between them below,
    // and if none fits, the first match is taken.
    const meant = ownOrders(call).filter(({ id }) => id.replace('e', '') === fields.id)
    const order = found(
      meant.find(({ channel_tag }) => channel_tag === fields.channel_tag) ?? meant[0],
      '订单不存在',
    )
    const shop = found(
      merchant.channels.find(({ id }) => id === order.channel_id),
      '该店铺未接入消息',
    )
    // An order that already has a chat gets that one back, so opening it twice adds no second
    // chat. The platform comes from the order that was found, not from the field, which may not
    // have matched.
    const known = chatsOf(merchant).find(
      ({ about }) => about.order_id === Number(fields.id) && about.channel_tag === order.channel_tag,
    )
    const chat = known ?? addChat(merchant.part(seedChats), { name: order.real_name, shop, order })
    return withOrigin(showChat(chat, merchant), origin)
  })

  /** The short recording that customers send as a voice message. */
  im.file('/voice/hello.amr', () => {
    // The recording is bundled as a data URL, and the bytes follow its comma as Base64.
    const bytes = Buffer.from(voice.split(',')[1]!, 'base64')
    return new Response(bytes, { headers: { 'content-type': 'audio/amr' } })
  })

  im.post('/upload/image/', (call) => keepFile(world, call))
  /** Sales platforms take recordings in the AMR format only. */
  im.post('/upload/media/', async (call) => {
    // AMR files begin with "#!AMR", so five bytes are enough to tell. Without a file, or with an
    // empty one, the check is passed over and `keepFile` decides.
    const head = await call.files[0]?.slice(0, 5).text()
    if (head && head !== '#!AMR') throw refuse('语音格式不支持')
    return keepFile(world, call)
  })
})
