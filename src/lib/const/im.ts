export const IM_MSG_TYPE_TEXT = 1
export const IM_MSG_TYPE_IMAGE = 2
export const IM_MSG_TYPE_GOODS = 4
export const IM_MSG_TYPE_ORDER = 5
export const IM_MSG_TYPE_VOICE = 6
export const IM_MSG_TYPE_VIDEO = 7
export const IM_MSG_TYPE_SYSTEM = 99

/** Who wrote a message. */
export const IM_SOURCE_OWN = 1
export const IM_SOURCE_CUSTOMER = 2

/** A customer's gender. */
export const IM_USER_DEFAULT = 0
export const IM_USER_MAN = 1
export const IM_MSG_WOMAN = 2

/** `channel_tag` of the conversations that hold the service's own notices. */
export const IM_CHANNEL_SYSTEM = 'system'

const emoji = [
  '微笑 大笑 嘻嘻 笑哭 苦笑 害羞 可爱 色 亲亲 飞吻 眨眼 调皮 吐舌 得意 酷 好吃 馋 拥抱 捂嘴 思考 嘘 疑问 无语 白眼',
  '尴尬 汗 难过 委屈 流泪 大哭 伤心 失望 痛苦 抓狂 发怒 骂人 惊讶 惊恐 害怕 脸红 晕 困 睡 生病 口罩 吐 再见 强 弱',
  '鼓掌 握手 抱拳 胜利 拳头 加油 比心 OK 爱心 心碎 玫瑰 凋谢 鲜花 太阳 月亮 星星 闪电 下雨 雪花 雨伞 火 礼物 庆祝',
  '气球 红包 蛋糕 面包 汉堡 披萨 米饭 面条 饺子 鸡腿 西瓜 苹果 咖啡 奶茶 啤酒 干杯 时钟 电话 骑手 房子 钱 对',
].flatMap((line) => line.split(' '))

/**
 * Emoji codes as they stand in messages, with their pictures in `src/assets/emoji`. Sent messages hold these
 * codes, and a picture's number is its place in the list: add new emoji at the end.
 */
export const EMOJI_MAP = new Map(emoji.map((name, index) => [`[${name}]`, `emoji_${index}.png`]))
