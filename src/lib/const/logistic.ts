/*
 * Holds the fixed vocabulary for dispatching orders to couriers: company tags, extra services with
 * their texts, and the setting values that decide how companies are listed, called and sorted.
 * Control flow is limited to `logisticService`, which looks up a text by service, then by company
 * tag, and falls back to the service's default row. The text map spells many of its keys as plain
 * strings instead of using the constants, so a changed constant needs the same change in the map.
 * Several rows share one text object, so callers should treat what they get as read-only.
 */
import col from '@/assets/images/delivery_display_col.svg'
import row from '@/assets/images/delivery_display_row.svg'

// Tags by which the service names the courier companies
export const LOGISTIC_TAG_SHUNFENG = 'shunfeng'
/**
 * Tags are compared whole, not by prefix. `shunfengc` has its own row under `appoint`, while
 * `shunfengu` has none and gets the default row, which happens to hold the same texts.
 */
export const LOGISTIC_TAG_SHUNFENGC = 'shunfengc'
export const LOGISTIC_TAG_SHUNFENGU = 'shunfengu'
export const LOGISTIC_TAG_SHUNFENGKA = 'shunfengka'
export const LOGISTIC_TAG_SHUNFENGSP = 'shunfengsp'
export const LOGISTIC_TAG_DADA = 'dada'
/**
 * `dadac` and `dadaz` repeat the row of `dada` under `appoint`. Without these rows they would fall
 * back to the default title 指派骑手 instead of 追加配送员.
 */
export const LOGISTIC_TAG_DADAC = 'dadac'
export const LOGISTIC_TAG_DADAZ = 'dadaz'
/**
 * Has its own row under `direct`: the same service key is titled 加急配送 here and 专人直送 by default.
 */
export const LOGISTIC_TAG_UUPT = 'uupt'
export const LOGISTIC_TAG_BINGEX = 'bingex'
export const LOGISTIC_TAG_SHANSONG = 'shansong'
export const LOGISTIC_TAG_VMZB = 'vmzb'
export const LOGISTIC_TAG_VMBS = 'vmbs'
export const LOGISTIC_TAG_VMPS = 'vmps'
export const LOGISTIC_TAG_FENGNIAO = 'fengniao'
export const LOGISTIC_TAG_FENGKA = 'fengka'
export const LOGISTIC_TAG_FENGNEW = 'fengnew'
export const LOGISTIC_TAG_ELEZB = 'elezb'
export const LOGISTIC_TAG_EBAIZB = 'ebaizb'
export const LOGISTIC_TAG_RIDER = 'rider'
export const LOGISTIC_TAG_CAOCAO = 'caocao'
export const LOGISTIC_TAG_GXDPRO = 'gxdpro'
export const LOGISTIC_TAG_CAOSONG = 'caosong'
export const LOGISTIC_TAG_HAOJI = 'haoji'
export const LOGISTIC_TAG_IPAOTUI = 'ipaotui'
export const LOGISTIC_TAG_LINQU = 'linqu'
export const LOGISTIC_TAG_BANGLA = 'bangla'
export const LOGISTIC_TAG_FUWU = 'fuwu'
export const LOGISTIC_TAG_WUKONG = 'wukong'
export const LOGISTIC_TAG_SANLIUWU = 'sanliuwu'
export const LOGISTIC_TAG_SHILU = 'shilu'
export const LOGISTIC_TAG_FUWUJIA = 'fuwujia'
export const LOGISTIC_TAG_LANZHU = 'lanzhu'
export const LOGISTIC_TAG_LAILA = 'laila'
export const LOGISTIC_TAG_PAOPAO = 'paopao'
export const LOGISTIC_TAG_FEIKE = 'feike'
export const LOGISTIC_TAG_NADUDA = 'naduda'
export const LOGISTIC_TAG_ANXUN = 'anxun'
export const LOGISTIC_TAG_XIAOGE = 'xiaoge'
export const LOGISTIC_TAG_PINBIDA = 'pinbida'
export const LOGISTIC_TAG_SONGDONGXI = 'songdongxi'
export const LOGISTIC_TAG_PENGJIU = 'pengjiu'
export const LOGISTIC_TAG_ANKEFO = 'ankefo'
export const LOGISTIC_TAG_KAOPU = 'kaopu'
export const LOGISTIC_TAG_HUICONG = 'huicong'
export const LOGISTIC_TAG_KUAIMA = 'kuaima'
export const LOGISTIC_TAG_DAIBANG = 'daibang'
export const LOGISTIC_TAG_KUAIDAO = 'kuaidao'
export const LOGISTIC_TAG_BIANLI = 'bianli'
export const LOGISTIC_TAG_VMPT = 'vmpt'
export const LOGISTIC_TAG_ZHIDONG = 'zhidong'
export const LOGISTIC_TAG_DAXIA = 'daxia'
export const LOGISTIC_TAG_DIANWO = 'dianwo'
export const LOGISTIC_TAG_XIAOBANG = 'xiaobang'
export const LOGISTIC_TAG_DISPATCH = 'dispatch'
export const LOGISTIC_TAG_JIUJIU = 'jiujiu'
export const LOGISTIC_TAG_SAICAOCAO = 'saicaocao'
export const LOGISTIC_TAG_ZHITONG = 'zhitong'
export const LOGISTIC_TAG_YUNDA = 'yunda'
export const LOGISTIC_TAG_AGENT = 'agent'
export const LOGISTIC_TAG_ZBS = 'zbs'
export const LOGISTIC_TAG_XIANGZI = 'xiangzi'
export const LOGISTIC_TAG_EPAI = 'epai'
export const LOGISTIC_TAG_HONGSU = 'hongsu'
export const LOGISTIC_TAG_JDPS = 'jdps'
export const LOGISTIC_TAG_HUOLALA = 'huolala'
export const LOGISTIC_TAG_FEITU = 'feitu'
export const LOGISTIC_TAG_SONGDAO = 'songdao'
export const LOGISTIC_TAG_LIFEPLUS = 'lifeplus'
export const LOGISTIC_TAG_FEITUJS = 'feitujs'
export const LOGISTIC_TAG_HULANBANG = 'hulanbang'
export const LOGISTIC_TAG_GUOXIAODI = 'guoxiaodi'
export const LOGISTIC_TAG_KELOOP = 'keloop'
export const LOGISTIC_TAG_KUAIPAO = 'kuaipao'
export const LOGISTIC_TAG_FENGQI = 'fengqi'
export const LOGISTIC_TAG_FEITUI = 'feitui'
export const LOGISTIC_TAG_GDPS = 'gdps'
export const LOGISTIC_TAG_DDKS = 'ddks'
/**
 * `isDoneManually` in order.ts spells this value and `other` as plain strings, so a change here
 * must be made there too. Orders with either tag are finished by hand.
 */
export const LOGISTIC_TAG_ONESELF = 'oneself'
/**
 * A real tag, not the fallback for unknown ones: the service texts use the key `default` for that.
 * Under `appoint` this tag has its own title, 骑手信息.
 */
export const LOGISTIC_TAG_OTHER = 'other'
export const LOGISTIC_TAG_PICKER = 'picker'

// Products of SF (顺丰) that have tags of their own
export const LOGISTIC_SUPPORT_SPECIAL_OFFER = 'shunfeng|special_offer'
/**
 * The part after the bar belongs to the key. `logisticService` doesn't cut it off, so a product
 * without a row of its own gets the default row and not that of `shunfeng`.
 */
export const LOGISTIC_SUPPORT_ENJOY = 'shunfeng|enjoy'
export const LOGISTIC_SUPPORT_FOUR_WHEELER = 'shunfeng|four_wheeler'
export const LOGISTIC_SUPPORT_QUALITY = 'shunfeng|quality'
export const LOGISTIC_SUPPORT_BASE = 'shunfeng|base'
export const LOGISTIC_SUPPORT_BASIC = 'shunfeng|basic'

// Extra services that a delivery can include
export const LOGISTIC_SERVICE_APPOINT = 'appoint'
/**
 * The values of this group are also the top-level keys of `LOGISTIC_SERVICE_MAP`, where they are
 * written out as plain strings. A value without a matching key there has no title and no
 * explanation.
 */
export const LOGISTIC_SERVICE_DIRECT = 'direct'
export const LOGISTIC_SERVICE_CAKE = 'cake'
export const LOGISTIC_SERVICE_CAR = 'car'
export const LOGISTIC_SERVICE_SPECIAL = 'special'
export const LOGISTIC_SERVICE_INSURE = 'insure'
export const LOGISTIC_SERVICE_QUICK_INSURE = 'quick_insure'
export const LOGISTIC_SERVICE_PRIORITY = 'priority'
export const LOGISTIC_SERVICE_TRAFFIC = 'traffic'
export const LOGISTIC_SERVICE_FROM_DOOR = 'from_door'
export const LOGISTIC_SERVICE_TO_DOOR = 'to_door'
/**
 * Covers collecting and bringing to the door in one service, whereas `from_door` and `to_door`
 * each stand for one of the two.
 */
export const LOGISTIC_SERVICE_DOOR_SERVICE = 'door_service'

/**
 * Texts of one extra service. `content` may be an empty string, so check it before giving it space
 * on a page.
 */
export interface LogisticService {
  title: string
  content: string
  /** Shorter title for the dispatch popup. */
  title_n?: string
}

/**
 * Builds a row for the service `appoint`. The popup title doesn't follow `title`:
 * `appoint('追加配送员')` has an empty explanation and still the popup title 指派骑手. Pass the third
 * argument when the popup needs other words, as the row for `other` does.
 */
const appoint = (title: string, content = '', title_n = '指派骑手') => ({ title, title_n, content })
/**
 * One object stands in all rows that name it, so an edit here changes the texts of several
 * companies and of the default at once.
 */
const rider = appoint('指派骑手')
const dada = appoint('追加配送员')
/**
 * This row and the door services below have no `title_n`, so code that shows the short title needs
 * `title` as a fallback for them.
 */
const traffic = { title: '指定交通方式', content: '指定交通方式后，将使用已指定的交通工具进行配送服务' }
const fromDoor = { title: '上门取件', content: '打开上门取件后，将提供上门取件服务。' }
const toDoor = { title: '上门送件', content: '打开上门送件后，将提供上门送件服务。' }
const doors = { title: '上门服务', content: '打开上门服务后，将提供上门取件和送件上门服务。' }

/** Titles and explanations of the extra services: by service, then by courier company or "default". */
export const LOGISTIC_SERVICE_MAP: Record<string, Record<string, LogisticService>> = {
  appoint: {
    bingex: appoint('指派闪送员', '跟闪送员沟通后，扫描闪送员APP端的二维码，将当前订单指定下单给闪送员。'),
    dada,
    dadac: dada,
    dadaz: dada,
    shunfeng: rider,
    shunfengc: rider,
    [LOGISTIC_SUPPORT_SPECIAL_OFFER]: rider,
    [LOGISTIC_SUPPORT_ENJOY]: rider,
    [LOGISTIC_SUPPORT_FOUR_WHEELER]: rider,
    [LOGISTIC_SUPPORT_QUALITY]: rider,
    [LOGISTIC_SUPPORT_BASE]: rider,
    [LOGISTIC_SUPPORT_BASIC]: rider,
    caosong: rider,
    uupt: rider,
    other: appoint('骑手信息', '', '骑手信息'),
    default: rider,
  },
  direct: {
    bingex: {
      title: '品质专送',
      content: '选择品质专送后，将享有优先接单，取件超时赔，送件超时赔等权益',
    },
    uupt: { title: '加急配送', content: '开通后，增加配送费用同时通知平台加急抢单' },
    default: {
      title: '专人直送',
      content: '选择专人直送后，配送员从发货地到收货地过程中只接当前订单，保证订单能够最快送达。',
    },
  },
  cake: { default: { title: '蛋糕送', content: '配送质量高，专业骑手配送，货损低，售后响应快。' } },
  car: { default: { title: '汽车配送', content: '选择汽车配送后，将使用专职汽车配送人员进行配送服务。' } },
  special: {
    default: {
      title: '优质配送',
      content: '选择优质配送后，蜂鸟将使用专职骑手智能闪电接单，高峰期履约更有保证。',
    },
  },
  insure: {
    default: {
      title: '保价',
      content: '选择保价服务后，如配送过程中出现破损或丢失，由配送平台按照实际损失进行相应理赔。',
    },
  },
  quick_insure: { default: { title: '极速秒赔', content: '一键发起、分秒到账，最高赔付千元' } },
  priority: {
    default: {
      title: '优先送',
      content: '选择“优先送”产品，配送时间更短、准时率更高，为您提供更高品质的配送服务。',
    },
  },
  traffic: { bingex: traffic, default: traffic },
  from_door: { gdps: fromDoor, default: fromDoor },
  to_door: { gdps: toDoor, default: toDoor },
  door_service: { ddks: doors, default: doors },
}

/** Title and explanation of an extra service at one courier company. */
export function logisticService(service: string, tag: string): Partial<LogisticService> {
  // An unknown service gets an empty table, so the lookup below ends in `{}` instead of throwing.
  const rows = LOGISTIC_SERVICE_MAP[service] ?? {}
  // A company's row replaces the default as a whole; the two are not merged. For `direct`, `uupt`
  // gives 加急配送, while `dada` has no row and gives the default 专人直送. Since each service in the map
  // has a `default`, the empty object is left for unknown services, and callers must then cope
  // with a missing title.
  return rows[tag] ?? rows.default ?? {}
}

// Values of the setting `delivery_display_mode`: how the dispatch view lists the courier companies
export const LOGISTIC_DELIVERY_DISPLAY_MODE_ROW = 0
/**
 * The row mode is 0, so a truthiness test can't tell that choice from a setting that is absent.
 */
export const LOGISTIC_DELIVERY_DISPLAY_MODE_COL = 1

/**
 * Object keys are strings at run time, so each option repeats its mode as a number in `value`.
 * Integer keys are listed in ascending order, which puts 左右滑动 (0) before 上下滑动 (1) whatever the
 * order written here.
 */
export const LOGISTIC_DELIVERY_DISPLAY_MODE_MAP = {
  [LOGISTIC_DELIVERY_DISPLAY_MODE_ROW]: {
    name: '左右滑动',
    value: LOGISTIC_DELIVERY_DISPLAY_MODE_ROW,
    img_url: row,
  },
  [LOGISTIC_DELIVERY_DISPLAY_MODE_COL]: {
    name: '上下滑动',
    value: LOGISTIC_DELIVERY_DISPLAY_MODE_COL,
    img_url: col,
  },
}

/** Notes shown when an account at a courier company is recharged, by the company's tag. */
export const LOGISTIC_RECHARGE_TIPS_MAP: Record<string, string> = {
  dada: '配送费将充到您对应的达达账号下，如需退款请联系达达业务经理',
}

/** `mode` of a courier company that is called through the service's account there: aggregated delivery (聚合送). */
export const LOGISTIC_MODE_JUHE = 2

// How many courier companies one dispatch calls
export const LOGISTIC_DELIVERY_TYPE_SINGLE = 0
/** Calls several courier companies, two minutes apart. */
export const LOGISTIC_DELIVERY_TYPE_MULTI_WITH_INTERVAL = 1
/**
 * Both modes that call several companies are truthy and the single mode is 0. A check for
 * "several" must therefore include 1 as well as 2.
 */
export const LOGISTIC_DELIVERY_TYPE_MULTI = 2

// How the courier companies are sorted, and which of them is ticked first
export const LOGISTIC_SORT_MODE_RECOMMEND = 'recommend'
/**
 * Concerns the order of the whole list; `LOGISTIC_CHECKED_MODE_PRICE_ASC` has the same string but
 * concerns the company ticked first. Keep the two apart, since one can change without the other.
 */
export const LOGISTIC_SORT_MODE_PRICE_ASC = 'price_asc'
export const LOGISTIC_SORT_MODE_CUSTOM = 'custom'
export const LOGISTIC_CHECKED_MODE_PRICE_ASC = 'price_asc'
