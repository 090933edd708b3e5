import type { OrderPhoto, OrderStatus } from './order'

/** Numbers of the production service may come as text. */
type Num = number | string
/** 1 on, 2 off. */
type MakeSwitch = Num

/** "待制作", "制作中", "已完成" */
export type MakeStatus = 'wait' | 'making' | 'complete'

/** A page of a list of the production service. */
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

/** An order as the production service lists it. */
export interface MakerOrder {
  order_id: Num
  /** The shop's own number of the order. */
  order_sn: string
  /** The sales platform's number. */
  order_source_id?: string
  channel_tag: string
  shop_name?: string
  goods_item?: MakerGoodsLine[]
  /** Markup. */
  delivery_time_desc?: string
  /** What keeps the makers from going on. */
  exception_desc?: string
  /** Text of the greeting card. */
  card?: string
  user_remark?: string
  system_remark?: string
  status?: Num
  status_desc?: MakeStatus
  /** Where the order stands in the order list. */
  order_status?: OrderStatus
  /** No courier can be called. */
  disable_delivery?: Num | boolean
  is_subscribe?: Num | boolean
  /** 2: it can be finished without photos. */
  upload_done_photo?: MakeSwitch
  /** Unix seconds at which the making began. */
  production_time?: Num
  account_real_name?: string
  use_time?: string
  /** 1: pay was deducted. */
  deduct_status?: Num
  /** Of the finished goods. */
  images?: string[]
  /** Finish photos that the order has already: addresses, or records with `src`. */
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

/** What staff of a level may take. */
export interface MakerLevel {
  id: Num
  name: string
  account_list?: { account_id: Num }[]
  /** Orders at the same time; 0 for any number. */
  order_number: Num
  /** The dearest order, in fen; 0 for any. */
  amount: Num
  disable_del?: Num | boolean
}

/** What one finished order earns its maker. */
export interface MakerPerfRule {
  /** Fen, or whole percents of the order's takings. */
  amount?: Num
  /** Comes back unchanged when it is saved. */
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
  /** Markup. */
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

/** Of the signed-in staff member. */
export interface MakerStaffStats extends MakerStats {
  receive_num?: Num
}

/** Of all staff. */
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
