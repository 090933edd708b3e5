import type { OrderPhoto, OrderStatus } from './order'

/** The service for the production assistant (制作助手) may send numbers as text. */
type Num = number | string
/** 1 on, 2 off. */
type MakeSwitch = Num

/** "待制作", "制作中", "已完成" */
export type MakeStatus = 'wait' | 'making' | 'complete'

/** Some rows of a list in the production assistant (制作助手), which loads them page by page. */
export interface MakePage<T> {
  data?: T[]
  is_last?: boolean
}

export interface MakerGoodsLine {
  id: Num
  goods_name: string
  number: Num
  thumb?: string
  /** JSON text, whose `material` lists what the goods are made of. */
  goods_extra?: string
}

/** An order as the production assistant (制作助手) lists it. */
export interface MakerOrder {
  order_id: Num
  /** The shop's own number of the order. */
  order_sn: string
  /** The order's number on the sales platform. */
  order_source_id?: string
  channel_tag: string
  shop_name?: string
  goods_item?: MakerGoodsLine[]
  /** May contain HTML. */
  delivery_time_desc?: string
  /** A problem that keeps the makers from going on. */
  exception_desc?: string
  /** Text of the greeting card. */
  card?: string
  user_remark?: string
  system_remark?: string
  status?: Num
  status_desc?: MakeStatus
  /** The order's status in the order list. */
  order_status?: OrderStatus
  /** Whether calling a courier is impossible. */
  disable_delivery?: Num | boolean
  is_subscribe?: Num | boolean
  /** 2: the order can be finished without photos. */
  upload_done_photo?: MakeSwitch
  /** Unix seconds at which the making began. */
  production_time?: Num
  account_real_name?: string
  use_time?: string
  /** 1: an amount was deducted from the maker's pay. */
  deduct_status?: Num
  /** Addresses of the photos that the maker sent when finishing the order. */
  images?: string[]
  /** Photos that the order has already: addresses, or objects with `src`. The form for finishing it shows them. */
  media_images?: (string | OrderPhoto)[]
}

export interface MakerStaff {
  account_id: Num
  account_name: string
  real_name: string
  level_id?: Num
  level_name?: string
  /** 1 on duty, 2 off duty, 3 busy. */
  duty_status?: Num
}

/** A level of the staff, with limits for the orders that they may take. */
export interface MakerLevel {
  id: Num
  name: string
  account_list?: { account_id: Num }[]
  /** Most orders that a maker may have at the same time; 0 for any number. */
  order_number: Num
  /** Highest amount of an order, in fen; 0 for any amount. */
  amount: Num
  disable_del?: Num | boolean
}

/** What a maker earns with one finished order. */
export interface MakerPerfRule {
  /** In fen, or in whole percent of what the order earns, depending on `performance_type` in the settings. */
  amount?: Num
  /** Sent back unchanged when the rule is saved. */
  type?: Num
  level_id?: Num
  level_name?: string
  level_desc?: string
}

/** Rules by performance mode and rule type. */
export type MakerPerfRules = Record<string, Record<string, MakerPerfRule[] | undefined> | undefined>

export interface MakerSetting {
  dispatch_type?: Num
  performance_type?: Num
  performance_rule_type?: Num
  data?: MakerPerfRules
  account_bind_type?: Num
  /** May contain HTML. */
  grade_type?: string | number
  is_upload_media?: MakeSwitch
  upload_done_photo?: MakeSwitch
  show_today_order?: MakeSwitch
}

export interface MakerSettingChange {
  key: string
  val: Num
  performance_info?: { val: number; type?: Num | null; level?: Num | null }[]
  rule_type?: Num
}

/** Pay of finished orders, in fen. */
interface MakerPay {
  perf_amount?: Num
  deduct_amount?: Num
  real_perf_amount?: Num
}

interface MakerStats extends MakerPay {
  complete_num?: Num
  /** Seconds. */
  avg_make_time?: Num
}

/** Figures of the signed-in staff member. */
export interface MakerStaffStats extends MakerStats {
  receive_num?: Num
}

/** Figures of all staff. */
export interface MakerManagerStats extends MakerStats {
  valid_num?: Num
  /** Fen. */
  total_amount?: Num
  data?: {
    id: Num
    real_name: string
    level_name?: string
    data?: { title: string; value?: Num; unit?: string }[]
  }[]
}
