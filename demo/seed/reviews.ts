/*
 * Builds a merchant's review data for the demo: reviews, reply templates, tags and the set of
 * channels with automatic replies. seedReviewWork collects that set first, because writeReviews
 * needs it to decide which reviews already have a reply. Text rows become reviews tied to the
 * channels of finished orders; the list is then sorted by time, and addRareReviews alters a few
 * entries by their position. Replies and templates share the star bands that bandOf derives from a
 * score.
 */
import { CHANNEL_ELEME } from '@/lib/const/channel'
import type { ReplyTemplate, ReviewFilterConf, ScoreBand } from '@/types/reviews'
import type { Random } from '../random'
import { seconds } from '../time'
import type { Merchant } from '../world'
import { goodsOf, goodsPicture } from './goods'
import { customerName } from './people'

export interface DemoReview {
  id: number
  /** The seed's reviews are of no certain order. */
  order_id?: string
  /** The online shop. */
  channel_id: number
  user_name: string
  /** Stars. */
  score: number
  goods_score: number
  delivery_score: number
  /** Unix seconds. */
  time: number
  content: string
  photos: string[]
  reply?: { content: string; time: number }
  appeal_id?: number
  /** The customer has deleted the review. The service only finds out when somebody replies. */
  isGone?: boolean
}

export interface DemoTag {
  id: number
  tag: string
  type: number
  isGood: boolean
}

/** Which group of reply texts fits so many stars. */
export const bandOf = (score: number): ScoreBand => (score >= 4 ? 5 : score >= 3 ? 3 : 2)

/** "{}" stands for the goods that the customer has bought. */
type Row = [stars: number, text: string]

const longStory =
  '先说结论：会回购。上周六是我妈妈六十岁生日，提前三天订了八寸的水果蛋糕，客服小姐姐很耐心，从尺寸到蜡烛数字都帮我确认了一遍，' +
  '还提醒我当天气温高，收到后要尽快放冰箱。当天中午十一点四十送到，骑手一路平着端上来，盒子没有一点磕碰。' +
  '打开以后全家人都“哇”了一声，裱花很细致，祝福语的字也写得端正。切开来蛋糕胚很松软，夹层水果给得很实在，' +
  '我爸平时血糖高不敢多吃，这次也吃了一小块，说甜度刚刚好。小朋友最喜欢上面的装饰，拿在手里舍不得吃。\n' +
  '说两个小建议：一是随单的盘子只有五个，我们一共九个人，不够分；二是绑带系得太紧，老人家解了半天，可以考虑换成卡扣。' +
  '另外希望能在页面上写清楚八寸到底够几个人吃，我差点订小了。总的来说，味道、服务和配送都很满意，' +
  '已经推荐给楼下的邻居，下个月女儿生日还在这里订。'

/**
 * The number of rows is also the count that timeOf spreads over REACH, so an added row shifts the
 * ages of the others. Texts may be empty, hold markup or, as in 3#楼, a # without a partner.
 */
const bakeryTexts: Row[] = [
  [5, '蛋糕很新鲜，一打开盒子就闻到奶香，全家都说好吃'],
  [5, '#味道赞##包装好#再来'],
  [5, '孩子生日订的，祝福语写得很漂亮，蛋糕好看又好吃'],
  [5, '送得很快，比预计早了二十分钟，奶油一点没化'],
  [5, ''],
  [5, '#配送快#骑手师傅很有礼貌，到楼下先打了电话'],
  [5, '第三次回购{}了，一如既往地稳定'],
  [5, '包装精美，送人很有面子'],
  [5, '甜度刚刚好，老人也爱吃'],
  [5, '公司下午茶订了二十份，准时送到，同事都说好吃'],
  [5, '3#楼的同事推荐的，果然没有失望'],
  [5, '服务好，临时改蜡烛数字也帮忙换了'],
  [5, '千层分量足，三个人吃刚好'],
  [5, '水果很新鲜，给得也多，划算'],
  [5, '👍👍👍'],
  [5, '好'],
  [5, longStory],
  [5, '一直在这家买{}，从没踩过雷'],
  [5, '#服务好#'],
  [5, '凌晨下的单，早上准时送到，救了我的急'],
  [5, '女朋友很喜欢，蛋糕好看，拍照也好看'],
  [5, '不油不腻，可颂配咖啡绝了'],
  [5, ''],
  [5, '#分量足##味道赞##配送快#'],
  [5, '备注了少糖，真的有看备注，好评'],
  [5, '蛋糕胚很松软，奶油清爽，孩子吃了两大块'],
  [5, '包装精美，还送了一张手写卡片，很暖心'],
  [5, '欧包是刚出炉的，拿到手还是热的'],
  [5, '打电话确认了两次地址，服务好，放心'],
  [5, '给外婆订的，<b>老人家</b>很喜欢，说不粘牙 & 不噎'],
  [4.5, '味道很好，如果能多给几个盘子就更好了'],
  [4, '{}不错，希望能多送一副餐具'],
  [4, '好吃，就是盒子有一点点压痕'],
  [4, '#包装好#味道不错，等得稍微久了一点'],
  [4, ''],
  [4, '口味好吃，价格有点贵，有活动的时候再买'],
  [4, '{}还是老味道，配送可以再快一些'],
  [4, '整体满意，吸管少给了一根'],
  [3, '味道还可以，就是有点贵'],
  [3, '{}中规中矩，没有想象中惊艳'],
  [3, '蛋糕好吃，但是送晚了一刻钟，孩子都等困了'],
  [3, '#包装好#味道一般，奶油偏腻'],
  [3, ''],
  [3, '比上次小了一圈，是换模具了吗'],
  [3, '备注的少冰没有看到，喝起来很淡'],
  [2, '送晚了四十分钟，客人都走了'],
  [2, '漏发了一份{}，打电话一直占线'],
  [2, '饮料洒了一半，袋子里全是水'],
  [2, '太甜了，吃两口就腻，老人根本没动'],
  [2, '{}和图片差太多，还有点贵'],
  [2, '生日牌写错了名字，重新改也来不及了'],
  [1, '蛋糕送到的时候已经变形，奶油糊在盖子上，没法给孩子过生日'],
  [1, '#味道赞#蛋糕里吃出一根头发，希望重视卫生#包装好#'],
  [1, '打了三次电话都说马上到，结果又等了一个小时'],
  [1, ''],
  [1, '订的八寸送来六寸，漏发了蜡烛，商家说让我自己去超市买'],
  [5, '下雨天还准时送到，骑手辛苦了'],
  [5, '同事生日惊喜很成功，谢谢店家帮忙保密'],
  [5, '巴斯克冷藏以后更好吃，口感像冰淇淋'],
  [5, '老顾客了，品质稳定，送得很快'],
]

const floristTexts: Row[] = [
  [5, '{}很新鲜，花头又大又饱满，妈妈很喜欢'],
  [5, '#花材新鲜##包装好#下次还来'],
  [5, '包装精美，卡片上的字也写得好看'],
  [5, '准时送到办公室，同事都围过来看'],
  [5, ''],
  [5, '养了一个星期还开着，划算'],
  [5, '服务好，临时换了卡片内容也没有不耐烦'],
  [5, '毕业典礼收到的，送得很快，拍照好看'],
  [4, '{}不错，包装纸颜色和图片有一点色差'],
  [4, '花很好看，营养液只有一包'],
  [4, '#配送快#'],
  [3, '花还行，有点贵'],
  [3, '有两枝花苞没有开'],
  [2, '送晚了半小时，开业仪式都结束了'],
  [2, '漏发了贺卡，问了客服才说忘记放'],
  [1, '收到的时候花已经变形，叶子也黄了'],
  [5, '老顾客了，每周的花都很新鲜'],
  [5, '给女朋友的惊喜，她说特别好看'],
]

const templateTexts: Record<ScoreBand, string[]> = {
  5: [
    '感谢您的喜欢！我们会继续用心做好每一份，期待您再次光临～',
    '收到您的好评，整个店都很开心，祝您生活甜甜蜜蜜！',
    '谢谢您的支持，您的肯定是我们最大的动力。',
    '感谢亲的五星好评，新品已经上架，欢迎下次来尝尝。',
    '谢谢惠顾，祝您和家人天天开心！',
  ],
  3: [
    '感谢您的反馈，您提到的问题我们已经记下，下次一定做得更好。',
    '谢谢您的建议，我们会继续改进，希望下次能让您更满意。',
    '收到您的评价，给您带来的不便请多包涵，欢迎随时联系我们。',
    '感谢您的光临，我们会继续努力，争取早日拿到您的五星。',
  ],
  2: [
    '非常抱歉给您带来不好的体验，我们已经联系门店核实，会尽快给您一个满意的答复。',
    '对不起，让您失望了。请您在订单里联系我们，我们马上为您处理。',
    '实在抱歉，这次没有做好，我们已经对包装和配送重新做了检查，希望还有机会为您服务。',
    '给您添麻烦了，您反映的问题我们非常重视，稍后会有专人与您联系。',
  ],
}

/**
 * Each word occurs in at least one of the bakeryTexts, such as 洒了 in 饮料洒了一半. The number is a key
 * of tagTypes.
 */
const tagRows: [tag: string, type: number, isGood: boolean][] = [
  ['很新鲜', 1, true],
  ['好吃', 1, true],
  ['好看', 1, true],
  ['太甜', 1, false],
  ['包装精美', 2, true],
  ['变形', 2, false],
  ['洒了', 2, false],
  ['送得很快', 3, true],
  ['准时', 3, true],
  ['送晚了', 3, false],
  ['服务好', 4, true],
  ['漏发', 4, false],
  ['划算', 5, true],
  ['有点贵', 5, false],
]

/**
 * Keys start at 1 but tagIdeas is an array, so type 3 (配送) has its words at tagIdeas[2].
 */
export const tagTypes: Record<string, string> = { 1: '商品', 2: '包装', 3: '配送', 4: '服务', 5: '价格' }

/** Words that customers use, by tag type: good and bad ones. */
export const tagIdeas: [good: string[], bad: string[]][] = [
  [
    ['很新鲜', '好吃', '松软', '料足', '不腻'],
    ['太甜', '偏腻', '不新鲜', '和图片差太多'],
  ],
  [
    ['包装精美', '包装好', '密封好'],
    ['变形', '洒了', '压痕', '漏水'],
  ],
  [
    ['送得很快', '准时', '配送快'],
    ['送晚了', '等了', '送错'],
  ],
  [
    ['服务好', '有礼貌', '耐心'],
    ['漏发', '态度差', '写错'],
  ],
  [
    ['划算', '分量足', '实惠'],
    ['有点贵', '小了一圈', '不值'],
  ],
]

export const appealReasons = ['恶意差评', '评价内容与订单无关', '同行恶意竞争', '辱骂或泄露隐私', '其他']

/** What the client suggests to ask the reply generator for. */
export const templatePrompts: ReviewFilterConf['group_review'] = {
  2: ['写一个差评回复，先道歉', '写一个配送超时的差评回复', '写一个商品破损的差评回复'],
  3: ['写一个中评回复内容', '写一个虚心接受建议的中评回复', '写一个邀请再次光临的中评回复'],
  5: ['写一个好评回复内容', '写一个感谢老顾客的好评回复', '写一个介绍新品的好评回复'],
}

/**
 * Ordered from bad to good: apologies for band 2 come first, then band 3, then band 5.
 */
export const templateIdeas = [
  ['非常抱歉，这次让您失望了，我们马上核实并联系您。', '对不起，您反映的问题我们已经处理，感谢您的监督。'],
  ['感谢您的反馈，我们会继续改进。', '谢谢您的建议，期待下次给您更好的体验。'],
  [
    '感谢您的好评，欢迎再次光临！',
    '谢谢您的喜欢，我们会一直用心。',
    '您的满意就是我们的动力，祝您生活愉快！',
  ],
]

/** The first and the last sentences from which the reply generator makes its replies. */
export const replyParts: Record<ScoreBand, [openings: string[], endings: string[]]> = {
  2: [
    ['非常抱歉，这次的体验没能让您满意。', '看到您的评价，我们非常愧疚。', '对不起，是我们没有做好。'],
    ['我们已经联系门店和骑手核实，会尽快给您一个说法。', '请在订单里联系我们，我们马上为您补发或退款。'],
  ],
  3: [
    ['感谢您真诚的反馈！', '谢谢您花时间写下建议。', '您的意见我们认真看过了。'],
    ['我们会在口味和配送上继续改进，期待您再来。', '欢迎再来，我们一定让您看到变化。'],
  ],
  5: [
    ['感谢您的五星好评！', '您的喜欢是对我们最大的鼓励。', '看到您满意，我们特别开心！'],
    ['我们会一直用心做好每一份，欢迎常来。', '祝您和家人天天甜蜜，期待再次为您服务。'],
  ],
}

const DAY = 24 * 3600
/** How far the reviews reach back. */
const REACH = 60 * DAY

/** Most reviews are recent, and none was written in the middle of the night. */
function timeOf(index: number, count: number) {
  // Squaring the fraction crowds the reviews towards the present: with 60 texts, index 0 is about
  // two minutes old, index 30 about 15 days and index 59 about 58 days. The extra 60 seconds keep
  // even the newest one in the past.
  const time = seconds() - Math.round(((index + 0.2) / count) ** 2 * REACH) - 60
  // Local hours 0 to 7 move back ten hours, so 03:00 becomes 17:00 on the day before. This can
  // carry a review past older ones, which is why the caller has to sort.
  return new Date(time * 1000).getHours() < 8 ? time - 10 * 3600 : time
}

/**
 * Cuts at the first full-width bracket or space, so that 草莓蛋糕（8寸） reads as 草莓蛋糕 inside a sentence.
 */
const shorten = (name: string) => name.replace(/[（ ].*/, '')
const masked = (name: string) => `${name.slice(0, 1)}**`

/** Reviews by customers of the merchant's orders, for the online shops in which they ordered. */
function writeReviews(merchant: Merchant, random: Random, autoReply: Set<number>): DemoReview[] {
  const online = new Map(merchant.channels.map((channel) => [channel.id, channel]))
  // Only the oldest orders, because nothing changes them any more.
  const orders = merchant.orders
    .filter(({ status, channel_id }) => status === 'done' && online.has(channel_id))
    .slice(-100)
  // The draws below need an order to pick from, so a merchant without finished online orders gets
  // no reviews.
  if (!orders.length) return []

  const texts = merchant.info.category === 'xianhua' ? floristTexts : bakeryTexts
  // Part scores stay close to the total: three of the five offsets are zero, and the clamp holds
  // the result within 1 to 5. For 4.5 stars, rounding gives 5 and an offset of 1 gives 6, which is
  // cut back to 5.
  const near = (stars: number) => Math.min(Math.max(Math.round(stars) + random.pick([0, 0, 0, -1, 1]), 1), 5)
  const reviews = random.some(texts, texts.length).map(([score, text], index): DemoReview => {
    const { channel_id, goods } = random.pick(orders)
    const time = timeOf(index, texts.length)
    // Channels with automatic replies always get an answer. Elsewhere the chance is one half after
    // seven days and 0.15 before, so recent reviews are more often left open.
    const isAnswered = autoReply.has(channel_id) || random.chance(seconds() - time > 7 * DAY ? 0.5 : 0.15)
    const photos = random.chance(0.25) ? random.pick([1, 2, 3, 5]) : 0
    // A reply can't precede its review, because time is already at least 60 seconds old and the
    // cap on the reply is 60 seconds ago. A false isAnswered spreads to nothing, leaving reply
    // unset.
    return {
      id: 70_100 - index,
      channel_id,
      user_name: masked(customerName(random)),
      score,
      goods_score: near(score),
      delivery_score: near(score),
      time,
      content: text.replace('{}', shorten(goods[0]!.goods_name)),
      photos: text ? random.some(goodsOf(merchant), photos).map(goodsPicture) : [],
      ...(isAnswered && {
        reply: {
          content: random.pick(templateTexts[bandOf(score)]),
          time: Math.min(time + random.int(5, 600) * 60, seconds() - 60),
        },
      }),
    }
  })
  // Must come before addRareReviews, which picks by position and counts from the newest.
  reviews.sort((a, b) => b.time - a.time)
  addRareReviews(reviews, (review) => online.get(review.channel_id)!.tag === CHANNEL_ELEME)
  return reviews
}

/** Makes one review of each kind that staff see only now and then. */
function addRareReviews(reviews: DemoReview[], isSecond: (review: DemoReview) => boolean) {
  // The filtered arrays hold the same objects as reviews, so changes made through them show in the
  // list that writeReviews returns.
  const main = reviews.filter((review) => !isSecond(review))
  const open = main.filter(({ reply }) => !reply)
  const answered = main.filter(({ reply }) => reply)
  // This is the second newest unanswered review. Its name holds markup characters, which must be
  // escaped wherever it is put into HTML.
  if (open[1]) open[1].user_name = '小<b>&"胖"'
  if (open[2]) open[2].user_name = ''
  // Needs at least twelve unanswered reviews; with fewer, none is marked as gone.
  if (open[11]) open[11].isGone = true
  const bad = answered.filter(({ score }) => score < 4)
  if (bad[1]) bad[1].appeal_id = 901
}

export function seedReviewWork(merchant: Merchant, random: Random) {
  const autoReply = new Set(merchant.channels.filter(({ tag }) => tag === 'applet').map(({ id }) => id))
  // New merchants choose their own templates and tags from the service's suggestions.
  const isNewcomer = !merchant.shops.length
  const bands: ScoreBand[] = isNewcomer ? [] : [5, 3, 2]
  // The order of bands decides the ids: 320 to 316 for band 5, 315 to 312 for band 3 and 311 to
  // 308 for band 2.
  const templates = bands
    .flatMap((type) => templateTexts[type].map((content) => ({ content, type })))
    .map((template, index): ReplyTemplate => ({ id: 320 - index, ...template }))
  const isFlorist = merchant.info.category === 'xianhua'
  // The three words dropped for florists occur nowhere in floristTexts, while each of the eleven
  // others does.
  const fitting = tagRows.filter(([tag]) => !isFlorist || !['好吃', '太甜', '洒了'].includes(tag))
  const tags = (isNewcomer ? [] : fitting).map(([tag, type, isGood], index): DemoTag => ({
    id: 540 - index,
    tag,
    type,
    isGood,
  }))
  return {
    reviews: writeReviews(merchant, random, autoReply),
    templates,
    tags,
    /** The online shops in which the service replies to reviews automatically. */
    autoReply,
    /** The id of the next review, template, tag or appeal. */
    nextId: 1001,
  }
}
