/*
 * Builds sample orders for the looks of an order card. The function order fills in a complete,
 * plain order, and each sample passes only the fields that make its look. Times are counted from
 * the moment orderSamples is called, so countdowns start afresh with each call. The counter behind
 * the ids runs on, so a second call gives orders with new ids.
 */
import type { Order, OrderStatus } from '@/types/order'

interface Sample {
  title: string
  /**
   * Set apart from the order's status, because the two can differ: the sample for "remind" has the
   * status "delivering", and the one for "audit" has "confirm".
   */
  tab: string
  order: Order
}

/**
 * In whole seconds, not the milliseconds of Date.now. A confirm_timeout of now() + 276 leaves 4
 * minutes 36 seconds, and now() - 5 has already run out.
 */
const now = () => Math.floor(Date.now() / 1000)
/**
 * Text and border share the colour, on white.
 */
const tag = (abbr: string, color: string) => ({ abbr, color, border_color: color, bg_color: '#ffffff' })
/**
 * A picture without a request. The encoding is needed because a bare # would start the fragment of
 * the address and cut the drawing off: "#f6b100" becomes "%23f6b100".
 */
const picture = (colour: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90"><rect width="90" height="90" fill="${colour}"/></svg>`)}`

/**
 * The second line shows the awkward case: a long name, no picture and no sku_code. The numbers 2
 * and 1 make up the goods_total of 3 in the function order, which has to change along with them.
 */
const goods = [
  {
    goods_name: '藤椒鸡腿饭',
    number: 2,
    goods_price: 2680,
    thumb: picture('#f6b100'),
    thumbnail: '',
    sku_code: 'QH5001',
  },
  {
    goods_name: '海盐芝士薄脆大份家庭装可微波加热三只装',
    number: 1,
    goods_price: 1550,
    thumb: '',
    thumbnail: '',
  },
]

/**
 * Shared by all calls and never set back, so ids stay unique while the page lives.
 */
let made = 0

/**
 * The fields in own come last and replace the defaults whole, not merged: a sample that changes
 * one detail of the delivery must spread courier itself. The goods lines are copied for each
 * order, so a change to one order's line doesn't reach the others.
 */
function order(status: OrderStatus, own: Partial<Order> = {}): Order {
  // Counts before the fields are filled, so the first order has the id "880001", the sn "101" and,
  // as 1 is odd, the channel "velmora"; the second has "880002", "102" and "eleme".
  made++
  return {
    id: String(880_000 + made),
    sn: String(100 + made),
    source_sn: '46',
    shop_id: 301,
    channel_tag: made % 2 ? 'velmora' : 'eleme',
    channel: { name: '海淀五道口店 · 维墨', status: 1 },
    is_hand: 0,
    order_tags: [],
    tips: '今天 <b>12:30</b> 送达',
    delivery_type: 1,
    is_subscribe: 0,
    is_picker: 0,
    is_group: 0,
    status,
    confirm_timeout: 0,
    ctime: now(),
    order_time: now(),
    send_time: now() + 1200,
    delivery_time: now() + 3600,
    delivery_ctime: 0,
    confirm_time: 0,
    pickup_time: 0,
    real_name: '周女士',
    phone: '138****6021',
    map_address: '华清嘉园7号楼2单元1203',
    address: '华清嘉园7号楼2单元1203',
    delivery_distance: 1800,
    is_remark: 0,
    extra: [],
    goods_total: 3,
    goods: goods.map((line) => ({ ...line })),
    balance_price: 6240,
    tip: 0,
    is_tips: 0,
    has_tip: 0,
    is_diff_tip: 1,
    print_num: 0,
    delivery: {},
    show_track: 0,
    show_courier_photo: 0,
    show_meal_confirm: 0,
    cancel: {},
    after_service_type: 0,
    cancel_status: 0,
    remind: [],
    is_remind: 0,
    meal_btn_show: 0,
    meal_status: 0,
    meal_countdown_time: 0,
    meal_warning_time: 0,
    media_btn_show: 0,
    media_update_times: 0,
    media_images: [],
    ...own,
  }
}

/**
 * One object that several samples hold by reference. Those that need another name or track spread
 * it into a new object.
 */
const courier = {
  id: 1,
  logistic_tag: 'shansong',
  logistic_name: '闪送',
  delivery_name: '王建国',
  delivery_phone: '18612345678',
  track: '骑手已接单，正赶往门店',
  status: 20,
}
/**
 * The two belong together, since a plain order has an empty delivery and show_track 0. A delivery
 * written after this spread replaces the courier but keeps the track shown.
 */
const onTheWay = { delivery: courier, show_track: 1 }
/**
 * Sets the flag along with the text, because a plain order has is_remark 0 and no user_remark.
 */
const remark = { is_remark: 1, user_remark: '少放辣，餐具两份，到了放门口就行' }

/** One order for every look of an order card. */
export const orderSamples = (): Sample[] => [
  {
    title: '新订单，接单倒计时',
    tab: 'created',
    order: order('created', {
      ...remark,
      order_tags: [tag('新客', '#ff7326'), tag('会员', '#2daed6')],
      confirm_timeout: now() + 276,
    }),
  },
  {
    title: '新订单，已超时、已打印',
    tab: 'created',
    order: order('created', { confirm_timeout: now() - 5, print_num: 2 }),
  },
  { title: '预约单', tab: 'created', order: order('created', { is_subscribe: 1, real_name: '李先生' }) },
  {
    title: '长姓名、长地址、长备注、虚拟号',
    tab: 'created',
    order: order('created', {
      real_name: '欧阳娜娜的外婆和她的小姐妹们',
      phone: '15012345678_8012',
      secret_phone: '备用 150****5678',
      map_address: '北京市海淀区中关村大街甲二十七号院五号楼二单元一千二百零三室门口右手边鞋柜',
      address: '海淀区中关村大街甲27号院5号楼2单元1203，南门进，北门封闭',
      channel: { name: '青禾烘焙工坊海淀五道口清华科技园旗舰店 · 维墨捷选', status: 0 },
      origin_tag_name: '企业团餐',
      order_tags: ['新客', '会员', '发票', '老客', '加急', '大额', '回头客', '易碎'].map((text) =>
        tag(text, '#6a58d8'),
      ),
      is_remark: 1,
      user_remark:
        '麻烦多放一把小刀和五个盘子，我们一共七个人，<b>蛋糕盒子请绑紧一点</b>，上次送来的时候有点歪了',
      extra: ['祝外婆福如东海，寿比南山', '愿你被世界温柔以待。——小林', '数字蜡烛 8、0', '餐具 5 份'],
      system_remark: '老客户，附赠一块曲奇',
      balance_price: 1_288_850,
      confirm_timeout: now() + 3900,
      flower_cabinet: { storage_code: '6-1208' },
    }),
  },
  { title: '待配送', tab: 'confirm', order: order('confirm', remark) },
  {
    title: '待配送，出餐倒计时、待返图',
    tab: 'confirm',
    order: order('confirm', { meal_btn_show: 1, meal_countdown_time: now() + 20, media_btn_show: 1 }),
  },
  {
    title: '出餐预警',
    tab: 'confirm',
    order: order('confirm', {
      meal_btn_show: 1,
      meal_warning_time_show: 1,
      meal_warning_time: now() - 60,
      meal_countdown_time: now() + 15,
    }),
  },
  { title: '自提', tab: 'confirm', order: order('confirm', { is_picker: 1 }) },
  {
    title: '外部单，返图待确认',
    tab: 'confirm',
    order: order('confirm', {
      delivery_type: 16,
      is_subscribe: 1,
      phone: '返图后可见',
      media_btn_show: 1,
      order_transfer: { confirm_time: now(), is_order_media: 1, media_confirm_status: 1 },
    }),
  },
  {
    title: '合单、组合配送',
    tab: 'confirm',
    order: order('confirm', { is_group: 2, pid: 0, order_group: { appointment_num: 3, total_num: 4 } }),
  },
  { title: '帮我取货', tab: 'confirm', order: order('confirm', { delivery_type: 9, is_group: 1 }) },
  {
    title: '待骑手接单',
    tab: 'delivery',
    order: order('delivery', {
      ...onTheWay,
      delivery: { ...courier, delivery_name: '', track: '等待骑手接单' },
      is_tips: 1,
      has_tip: 1,
      is_diff_tip: 0,
      tip: 5,
    }),
  },
  { title: '待取货', tab: 'pickup', order: order('pickup', onTheWay) },
  {
    title: '配送中',
    tab: 'delivering',
    order: order('delivering', { ...onTheWay, show_courier_photo: 1 }),
  },
  {
    title: '商家自配送',
    tab: 'delivering',
    order: order('delivering', {
      delivery: { ...courier, logistic_tag: 'oneself', logistic_name: '' },
      show_track: 1,
    }),
  },
  {
    title: '配送异常',
    tab: 'expect',
    order: order('expect', { ...onTheWay, error: { type: 1, tips: '骑手取消：车辆故障' } }),
  },
  {
    title: '申请取消',
    tab: 'cancel',
    order: order('cancel', { cancel: { reason: '临时有事，不需要了', status: 0 } }),
  },
  {
    title: '申请退货退款',
    tab: 'cancel',
    order: order('cancel', { cancel: { reason: '商品与描述不符', status: 0 }, after_service_type: 2 }),
  },
  {
    title: '催单',
    tab: 'remind',
    order: order('delivering', {
      ...onTheWay,
      is_remind: 1,
      remind: [
        { id: '1', status: 1, content: '骑手正在路上，请稍等' },
        { id: '2', status: 0, content: '' },
      ],
    }),
  },
  { title: '改单申请', tab: 'audit', order: order('confirm', { other_type: 'audit', is_audit: 0 }) },
  { title: '出餐列表', tab: 'meal', order: order('delivery', { meal_btn_show: 1, send_disabled: 1 }) },
  { title: '已完成', tab: 'done', order: order('done', { channel_tag: 'doudian' }) },
]
