import type { ChatMessage } from '@/types/im'
import { isByCustomer, isSystem, isUrgent, type Chat } from './chatRecords'
import { answer, customerReads, customerWrites, tellPhones } from './chats'
import { seedChats, text } from './seed/chats'
import { wait } from './time'
import type { Merchant } from './world'

/*
 * What happens in a chat by itself: the service reminds the staff of customers who wait, and replies in their
 * place, as the merchant's settings say. Customers read what the staff write, and most of them answer.
 */

const SECOND = 1 / 60

const thanks = ['好的，谢谢[玫瑰]', '明白了，那我等一下', '收到[OK]', '行，麻烦快一点哦[抱拳]']

function remind(merchant: Merchant, chat: Chat, remind_msg: string) {
  tellPhones(merchant, chat, { type: 'remind', data: { remind_msg: `${chat.name}${remind_msg}` } })
}

/** Runs when a customer begins to wait for a reply. */
async function attend(merchant: Merchant, chat: Chat, message: ChatMessage) {
  const { setting } = merchant.part(seedChats)
  const later = () => chat.messages.slice(chat.messages.indexOf(message) + 1)
  const hasReply = () => later().some((each) => !isByCustomer(each) && !each.is_auto_reply)
  const isFirst = chat.messages[0] === message

  function answerAlone(isOn: unknown) {
    const urgent = isUrgent(chat)
    const content = urgent ? setting.scene_auto_reply_tpl : setting.auto_reply_tpl
    const isAnswered = later().some((each) => !isByCustomer(each))
    if (Number(urgent ? setting.scene_auto_reply : isOn) && content && !isAnswered)
      answer(merchant, chat, text(content))
  }

  await wait(merchant, SECOND)
  if (isFirst && Number(setting.new_user_msg_remind)) remind(merchant, chat, '发来新消息，请及时回复')
  await wait(merchant, 39 * SECOND)
  if (hasReply()) return
  if (isFirst) answerAlone(setting.first_auto_reply)
  await wait(merchant, 20 * SECOND)
  if (hasReply()) return
  if (Number(setting.no_reply_remind_1)) remind(merchant, chat, '的消息已超过1分钟未回复')
  await wait(merchant, 2)
  if (hasReply()) return
  if (Number(setting.no_reply_remind_3)) remind(merchant, chat, '的消息已超过3分钟未回复')
  answerAlone(setting.auto_reply)
}

/** The customer reads a message of the staff, and answers unless another message follows. */
async function react(merchant: Merchant, chat: Chat, message: ChatMessage) {
  const isSilent = () => !chat.interest || merchant.part(seedChats).areSilent
  await wait(merchant, 2 * SECOND)
  if (isSilent()) return
  customerReads(merchant, message.user_id)
  if (chat.interest < 2 || message.is_auto_reply) return
  await wait(merchant, 4 * SECOND)
  if (isSilent() || chat.messages.at(-1) !== message) return
  customerWrites(merchant, { userId: message.user_id, content: thanks[message.id % thanks.length] })
}

export function followChat(merchant: Merchant, chat: Chat, message: ChatMessage) {
  if (isSystem(chat)) return
  if (!isByCustomer(message)) return void react(merchant, chat, message)
  // A customer who writes again while waiting doesn't start the reminders once more.
  const former = chat.messages.findLast((each) => each !== message && !each.is_auto_reply)
  if (!former || !isByCustomer(former)) void attend(merchant, chat, message)
}
