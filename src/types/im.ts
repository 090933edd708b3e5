type Id = number | string

/** A chat message, as the service sends it and the phone keeps it. */
export interface ChatMessage {
  /** Later messages have higher ids, over all conversations. */
  id: number
  /** The conversation's id. */
  user_id: number
  merchant_id?: number
  account_id?: number
  shop_id?: Id
  /** The online shop through which the customer writes. */
  channel_id?: Id
  channel_name?: string
  channel_tag?: string
  /** The platform's own id of the message. */
  msg_id?: string
  /** 1: the merchant's side; 2: the customer. */
  msg_source: Id
  msg_type: Id
  /** The service's name of the type, such as "图片". */
  msg_type_name?: string
  /** A text, the address of a file, or the JSON text of a card. */
  msg_content?: string
  /** The address of a picture, or a letter in its place. */
  avatar?: string
  real_name?: string
  phone?: string
  gender?: Id
  tail_num?: string
  /** Above 0: the staff have read the customer's message, or the customer has read theirs. */
  read_status?: Id
  is_reply?: Id
  is_auto_reply?: Id
  reply_time?: Id
  /** Such as "2024-03-07 09:05:00", like all times here. */
  ctime?: string
  utime?: string
  cts?: Id
  send_time?: string
  /** The time as it is shown: "09:05". */
  send_time_fmt?: string
  order_id?: Id
  /** The order's serial number in the shop. */
  sn?: Id
  /** The order's serial number on the platform. */
  source_sn?: Id
  /** The order's number on the platform. */
  order_source_id?: Id
  /** With this and the next two ids the platform finds the conversation. */
  user_source_id?: Id
  open_receive_id?: Id
  session_id?: Id
  /** Above 0: urgent. */
  scene_tag?: Id
  scene_name?: string
  is_top?: Id
}

/** What the service and the phone know of a conversation. */
interface ConversationFacts {
  id: number
  merchant_id?: number
  shop_id?: Id
  channel_id?: Id
  channel_tag?: string
  channel_name?: string
  avatar?: string
  last_msg_id?: number
  name?: string
  real_name?: string
  phone?: string
  /** The last digits of the customer's phone number. */
  tail_num?: string
  gender?: Id
  send_time?: string
  reply_time?: Id
  is_reply?: Id
  scene_tag?: Id
  scene_name?: string
  is_top?: Id
  order_source_id?: Id
  /** The conversation's newest message, as far as it is known. */
  msg?: ChatMessage
}

/** A conversation, as the service lists it. */
export interface ServiceConversation extends ConversationFacts {
  ctime?: string
  utime?: string
  /** The customer's id on the sales platform. */
  source_id?: Id
  open_receive_id?: Id
  session_id?: Id
}

/** A conversation, as the phone keeps and lists it. */
export interface Conversation extends ConversationFacts {
  last_msg_content?: string
  /** Type of the newest message, once that is known. */
  msg_type?: Id
  /** 0: the newest message is a customer's, and nobody has read it. */
  read_status?: Id
  /** This and the next field are in Unix seconds. */
  ctime?: number
  utime?: number
}

/** The fields that tell the service which conversation has been read. */
export type ReadConversation = Pick<ChatMessage, 'user_id' | 'shop_id' | 'channel_id' | 'user_source_id'>

/** A message from the staff, as it is sent to the service. */
export type OutgoingMessage = Pick<
  ChatMessage,
  | 'user_id'
  | 'channel_id'
  | 'user_source_id'
  | 'open_receive_id'
  | 'session_id'
  | 'order_source_id'
  | 'msg_content'
  | 'msg_type'
  | 'msg_source'
  | 'read_status'
  | 'real_name'
>

/** The customer has read the conversation up to the message `id`. */
export type ReadReceipt = Pick<ChatMessage, 'id' | 'user_id'>

export interface GoodsContent {
  payload?: { thumb?: string; goods_name?: string; price?: string }[]
}

export interface OrderContent {
  channel_tag?: string
  order_id?: Id
  status_desc?: string
  food_desc?: string
  total_price?: Id
  real_name?: string
  phone?: string
}

export interface NoticeContent {
  title?: string
  cover?: string
  /** May contain HTML. */
  desc?: string
  /** Further lines of the notice, value by label. */
  payload?: Record<string, string>
  time?: string
  extra?: { text?: string; event?: { type?: string; app_url?: string } }[]
}

/** An online shop, as the chat knows it. */
export interface ImShop {
  id: Id
  name?: string
  /** Key of the shop's sales platform. */
  tag?: string
  /** 1 or more: the shop is still being connected. */
  new_bind?: Id
}

/** A sales platform with its online shops. */
export interface ImShopGroup {
  name: string
  data: ImShop[]
}

/** The groups by the key of their sales platform. */
export type ImShops = Record<string, ImShopGroup>

/** Numbers of unread messages: all, and the service's notices among them. */
export interface ImCounters {
  unread?: number
  system?: number
}

export interface ImSetup {
  is_admin?: Id
  channel?: ImShops
  /** Names of the sales platforms by their key. */
  platform?: Record<string, string>
  /** Sales platforms whose customers can get voice messages. */
  send_media_channel?: { audio?: string[] }
}

/** Switches are 1 or 0, or empty texts. */
export interface ImSetting {
  new_user_msg_remind?: Id
  no_reply_remind_1?: Id
  no_reply_remind_3?: Id
  first_auto_reply?: Id
  auto_reply?: Id
  /** The text that both automatic replies above send. */
  auto_reply_tpl?: string
  scene_auto_reply?: Id
  scene_auto_reply_tpl?: string
  /** The name under which the staff write. */
  account_nickname?: string
}

export interface QuickReply {
  id: Id
  content: string
}

export interface ImSettingReply {
  setting?: ImSetting
  custom_reply?: Record<string, string>
  /** The merchant's own quick replies, in the order in which they are offered. */
  custom_reply_seq?: QuickReply[]
  /** The built-in quick replies, text by key. */
  default_reply?: Record<string, string>
}

type Figures<Name extends string> = Partial<Record<Name, number>>

export type OverviewFigures = Figures<
  'total_msg_num' | 'urgent_msg_num' | 'user_join_num' | 'first_reply_second'
>

export interface ImOverview {
  result?: OverviewFigures
  /** The change since the day before. */
  basis?: OverviewFigures
}

export interface StaffFigures extends Figures<
  'user_join_num' | 'total_msg_num' | 'reply_msg_num' | 'first_reply_second'
> {
  account_name?: string
  /** Per cent of all conversations. */
  proportion?: number
}
