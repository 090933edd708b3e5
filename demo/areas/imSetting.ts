/*
 * Keeps a merchant's chat settings and quick replies, and suggests answers to customers. Settings
 * and replies live in the merchant's part of `seedChats` and are edited in place, so the next
 * `getSetting` shows each change. Suggestions come from a table of patterns for a chat and from
 * `writeReplies` for reviews.
 */
import type { ImSetting, ImSettingReply } from '@/types/im'
import { chatOf } from '../chats'
import { found, orNone, refuse } from '../reply'
import { writeReplies } from '../reviews'
import { defaultReplies, seedChats } from '../seed/chats'
import { area } from '../service'

/**
 * These settings hold text. Any other setting is a switch, stored as 0 or 1.
 */
const texts = ['auto_reply_tpl', 'scene_auto_reply_tpl', 'account_nickname']

/** Suggested replies, by what a customer's text is about. */
const suggestions: [about: RegExp, answer: string][] = [
  [/多久|几点|快|到|骑手|催/, '您好，您的订单正在加急处理，骑手会尽快送达，请您稍等片刻～'],
  [/发票/, '您好，可以开具电子发票，请提供发票抬头和税号，我们会尽快发送给您。'],
  [/地址|改/, '您好，可以修改的，请把新的信息发给我，我马上为您更新。'],
  [/少|漏|坏|化|难吃|差/, '非常抱歉给您带来不好的体验，我们马上为您核实处理，请您放心。'],
  [/谢|好吃|不错|喜欢/, '感谢您的喜欢和支持，期待您再次光临！'],
]
/**
 * The first matching pattern wins, so the order of the table matters. "蛋糕送到就坏了" contains both 到
 * and 坏 and gets the delivery answer. A text without a match gets the general greeting.
 */
const suggest = (content: string) =>
  suggestions.find(([about]) => about.test(content))?.[1] ?? '您好，很高兴为您服务，请问有什么可以帮您？'

/** Checks a quick reply (快捷回复): not empty, and no longer than the client lets staff write. */
function checkText(content = '') {
  if (!content) throw refuse('请输入快捷回复内容')
  // Exactly 200 characters still pass.
  if (content.length > 200) throw refuse('内容不能超过200字')
  return content
}

export default area(({ im }) => {
  im.post('/im/getSetting/', ({ merchant }): ImSettingReply => {
    const { setting, replies } = merchant.part(seedChats)
    // JavaScript lists whole-number keys in ascending order, so `custom_reply` loses the order
    // chosen by staff. `custom_reply_seq` is what carries it.
    return {
      setting,
      custom_reply: Object.fromEntries(replies.map(({ id, content }) => [id, content])),
      custom_reply_seq: orNone(replies, ''),
      default_reply: defaultReplies,
    }
  })

  im.post('/im/saveSetting/', ({ fields: { field = '', content = '' }, merchant }) => {
    const { setting } = merchant.part(seedChats)
    // The stored settings serve as the list of known names, so a new setting must have a starting
    // value there.
    if (!(field in setting)) throw refuse('设置项不存在')
    const isText = texts.includes(field)
    if (isText && content.length > 200) throw refuse('内容不能超过200字')
    // For a switch "1" gives 1, while "0", an empty text or a word gives 0.
    Object.assign(setting, { [field as keyof ImSetting]: isText ? content : Number(content) > 0 ? 1 : 0 })
    return {}
  })

  /** The id 0 stands for a new quick reply, which goes to the end of the list. */
  im.post('/im/saveCustomReply/', ({ fields, merchant }) => {
    const chats = merchant.part(seedChats)
    // The text is checked before the id is looked at, so new and changed replies obey the same
    // limits.
    const content = checkText(fields.content)
    if (Number(fields.id || 0) === 0) {
      // The limit of 50 applies to additions only. Existing replies can still be changed when the
      // list is full.
      if (chats.replies.length >= 50) throw refuse('最多添加50条快捷回复')
      // The counter only grows, so the id of a deleted reply isn't given out again.
      chats.replies.push({ id: ++chats.lastReply, content })
    } else {
      const reply = chats.replies.find(({ id }) => String(id) === fields.id)
      found(reply, '快捷回复不存在').content = content
    }
    return {}
  })

  im.post('/im/delCustomReply/', ({ fields, merchant }) => {
    const { replies } = merchant.part(seedChats)
    const place = replies.findIndex(({ id }) => String(id) === fields.id)
    // Needed before the removal: `splice` with -1 would take away the last reply instead.
    if (place < 0) throw refuse('快捷回复不存在')
    replies.splice(place, 1)
    return {}
  })

  /** Quick replies that another phone has added meanwhile stay behind the others. */
  im.post('/im/SaveCustomReplySeq/', ({ fields, merchant }) => {
    const wanted = (JSON.parse(fields.seq_ids || '[]') as unknown[]).map(String)
    // Ids that the phone didn't name share the place after the last one, and the stable sort keeps
    // their order. With stored 1, 2, 3 and wanted 3, 1 the result is 3, 1, 2.
    const place = (id: unknown) => (wanted.includes(String(id)) ? wanted.indexOf(String(id)) : wanted.length)
    merchant.part(seedChats).replies.sort((a, b) => place(a.id) - place(b.id))
    return {}
  })

  im.post('/im/getAiReplyData/', (call) => {
    // Called for its lookup alone. The suggestion depends on the text sent, not on the stored
    // messages.
    chatOf(call, call.fields.user_id)
    return { content: suggest(call.fields.content ?? '') }
  })

  /** Suggested replies to reviews. The list of their texts comes percent-encoded. */
  im.post('/im/GetBulkAiReplyData/', ({ fields }) => {
    // Percent-decoding has to come before parsing. Missing content counts as an empty list.
    const contents = JSON.parse(decodeURIComponent(fields.content || '[]')) as unknown[]
    return writeReplies(contents.map(String)).map((content) => ({ content }))
  })
})
