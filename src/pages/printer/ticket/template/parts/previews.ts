/*
 * Draws ticket modules as small functional components, with the texts of a sample order fixed in
 * the code. `tplMaps` is the way in: a module's `type` picks the component, which looks up its
 * lines in `child` by field name. A line goes to `styleOf` together with a `Look`, so settings
 * such as the font size change the style, while `is_show` and `is_plaintext` change what is
 * written. Goods have a component of their own elsewhere.
 */
import { h, type Component, type CSSProperties, type FunctionalComponent } from 'vue'
import barcode from '@/assets/images/ticket_barcode.svg'
import qrcode from '@/assets/images/ticket_qrcode.svg'
import RichText from '@/components/kit/RichText.vue'
import SvgIcon from '@/components/kit/SvgIcon.vue'
import type { ModuleChild, TemplateModule } from '@/types/ticket'
import TplGoods from './TplGoods.vue'
import { styleOf, type Look } from './look'
import { pictureOf } from './modules'

/** Draws what a module prints, for a sample order. `TplModule` gives it its place on the ticket. */
type Preview = FunctionalComponent<{ item: TemplateModule & { child: object }; type?: string }>

const text = (words: string, style?: CSSProperties, name?: string) => h('p', { style, class: name }, words)
/**
 * A line that the template lacks is still drawn: without a size code `styleOf` takes `otherSize`
 * and normal weight.
 */
const line = (child: ModuleChild | undefined, words: string, look?: Look, name?: string) =>
  text(words, styleOf(child, look), name)
/**
 * A function rather than a constant, because a vnode may stand in the tree only once.
 */
const rule = () => h('hr')

/**
 * Codes 1 to 3 give 0.6, 0.8 and 1 rem; a missing or higher code gives 1 rem as well.
 */
const small = { sizes: [0.6, 0.8, 1], otherSize: 1, weight: true }
const wide = { sizes: [0.7, 1, 1.4], weight: true }
const black = '#333333'

/**
 * The fourth size lets code 4 draw at 7.5rem instead of falling back to 0.7rem.
 */
const TplNo: Preview = ({ item: { child } }) =>
  line(child.order_no, '#68维墨外卖', { sizes: [0.7, 1, 1.2, 7.5], weight: true, black }, 'centred')

const TplChannel: Preview = ({ item: { child } }) => line(child.channel_name, '*沃岚小吃部*', wide, 'centred')

const copies: Record<string, string> = {
  order: '顾客联',
  merchant: '商家联',
  houchu: '后厨联',
  part: '单点[烧烤-厨总单]',
}
/**
 * A ticket type that `copies` lacks gives an empty line, but the rule below it stays.
 */
const TplCoupons: Preview = ({ type = '' }) => [text(copies[type] ?? '', { fontSize: '1rem' }), rule()]

/**
 * The keys are field names, and their order decides which barcode comes first, whatever the order
 * in `child`.
 */
const codes = { barcode: '3977952842803240', velmora_barcode: 'Med64a23cc61f67' }
const TplBarcode: Preview = ({ item: { child } }) =>
  Object.entries(codes)
    .filter(([field]) => child[field]?.properties.is_show)
    .map(([, code]) => h('figure', { style: { width: '80%' } }, [h('img', { src: barcode, alt: '' }), code]))

const TplCost: Preview = ({ item: { child } }) => [
  text('*'.repeat(45), {}, 'cut'),
  line(child.origin_price, '原价：82.81元', { weight: true }),
]

/** A text that the merchant has written. */
const words = (child: ModuleChild | undefined, look: Look) =>
  h(RichText, { text: String(child?.properties.content || child?.name || ''), style: styleOf(child, look) })
const TplCustom: Preview = ({ item: { child } }) => words(child.custom, { align: true })
const TplGreeting: Preview = ({ item: { child } }) => words(child.greeting, { align: true, weight: true })

const TplDelivery: Preview = ({ item: { child } }) =>
  line(child.delivery_time, '期望：立即送达', { weight: true, black })

/**
 * The non-breaking spaces keep the words from being split off the stars.
 */
const TplEnd: Preview = ({ item: { child } }) =>
  h('div', { class: 'end' }, [line(child.end, `${'*'.repeat(17)}\u00a0#68完\u00a0${'*'.repeat(16)}`)])

const TplInternal: Preview = ({ item: { child } }) => line(child.internal_remark, '备注:商家内部备注', wide)

const TplMobile: Preview = ({ item: { child } }) => {
  const { is_plaintext } = child.mobile_info?.properties ?? {}
  const virtual = is_plaintext ? '12345678901转4561' : '123****8901转4561'
  const numbers = [
    `手机号码:${is_plaintext ? '10012345678' : '100****5678'}`,
    `虚拟号码:${virtual}`,
    `备用号码:${virtual}`,
  ]
  // The style sits on the box, and the three paragraphs inherit it because they have none of their
  // own.
  return h(
    'div',
    { class: 'tall', style: styleOf(child.mobile_info, small) },
    numbers.map((number) => text(number)),
  )
}

/**
 * `is_plaintext` of `user_info` masks the distance too, but whether a distance appears is up to
 * its own line.
 */
const TplUser: Preview = ({ item: { child } }) => {
  const { is_plaintext } = child.user_info?.properties ?? {}
  const distance = is_plaintext ? '（3.8公里）' : '（*.*公里）'
  const address = `高新区青禾大厦D座${is_plaintext ? '705' : '***'}`
  return h('div', { class: 'tall', style: styleOf(child.user_info, { ...small, black }) }, [
    text(address + (child.distance?.properties.is_show ? distance : '')),
    text('田(先生)(新客户)(收藏客户)'),
  ])
}

const TplNewline: Preview = () => h('div', { style: { height: '6rem' } })

const TplPaid: Preview = ({ item: { child } }) => [
  line(child.amount_paid, '实付：76.8元', { weight: true, black }),
  rule(),
]

/** Draws a picture of the merchant's, or the shop's logo. */
const TplPicture: Preview = ({ item }) => {
  // A stored picture is a text; one that was just chosen is an object, whose `path` is shown until
  // `uploadImg` replaces it.
  const { content, print_ratio } = pictureOf(item) ?? {}
  const src = typeof content === 'string' ? content : content?.path
  const picture = src ? h('img', { src, alt: '' }) : h(SvgIcon, { iconClass: 'add' })
  // The ratio may be half typed: '12.' gives 12%, and an empty text 0% instead of an invalid
  // width.
  return h('figure', { class: 'picture', style: { width: `${Number(print_ratio) || 0}%` } }, [picture])
}

const TplQrcode: Preview = () =>
  h('figure', { style: { width: '50%' } }, [h('img', { src: qrcode, alt: '' })])

const TplRemark: Preview = ({ item: { child } }) =>
  line(child.user_remark, '备注：顾客需要餐具', { otherSize: 1, weight: true, black: '#000000' })

/**
 * Both texts follow `order_time`, so its font size applies to the order number as well.
 */
const TplTime: Preview = ({ item: { child } }) => [
  rule(),
  line(child.order_time, '下单时间：2022-01-01 01:01:01'),
  line(child.order_time, '订单编号：79047351557328672'),
]

/** The preview for each type of module. Other types don't show in the editor, but are still printed. */
export const tplMaps: Record<string, Component | undefined> = {
  no: TplNo,
  channel: TplChannel,
  coupons: TplCoupons,
  barcode: TplBarcode,
  cost: TplCost,
  custom: TplCustom,
  delivery: TplDelivery,
  end: TplEnd,
  goods: TplGoods,
  greeting: TplGreeting,
  internal: TplInternal,
  invoice: TplQrcode,
  logo: TplPicture,
  mobile: TplMobile,
  newline: TplNewline,
  paid: TplPaid,
  picture: TplPicture,
  qrcode: TplQrcode,
  remark: TplRemark,
  time: TplTime,
  user: TplUser,
}
