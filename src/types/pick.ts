type Id = number | string

/** 0: waits for a picker, 1: claimed, 2: being picked, 3: done. */
export type PickStatus = 0 | 1 | 2 | 3

export interface PickOrder {
  saas_order_id: Id
  sn: Id
  channel_tag_name?: string
  /** Time of the order in Unix seconds. */
  ctime: Id
  customer_name?: string
  customer_phone?: string
  customer_addr?: string
  goods_num?: Id
  /** 1: the order is for a later time. */
  is_pre_order?: Id
  goodsArr?: PickGoods[]
  /** Only finished orders have this and the next field. */
  delivery_phone?: string
  /** Whether the order waits for its courier. */
  ready_go?: Id | boolean
}

/** A line of goods, for one order or for all that are picked together. */
export interface PickGoods {
  goods_id?: Id
  sku_code?: string
  only_id?: Id
  pick_id?: Id
  name?: string
  thumb?: string
  categorys?: string
  /** The shelf where the goods are. */
  position?: string
  upc?: string
  weight?: Id
  weight_unit?: string
  /** How the goods are to be prepared. */
  machining?: string
  /** Pieces to pick. */
  number?: Id
  /** Pieces that were reported missing. */
  out_goods_num?: Id
  /** Above 0 once the line is picked. */
  is_pick?: Id
  orderArr?: { sn?: Id; num?: Id; is_pre_order?: Id }[]

  // The following fields are set by the client. They are sent to the service with the line.
  is_checked?: boolean
  /** Whether all orders of the line are shown. */
  open?: boolean
  /** Pieces to report as missing. */
  out_number?: number
  /** Pieces that were picked. */
  pick_num?: number
}

export interface PickGoodsGroup {
  /** Name of a category, or "default". */
  title?: string
  /** Number of pieces. */
  total?: Id
  goodsArr?: PickGoods[] | Record<string, PickGoods>
}

/** Groups of goods by key, in the order in which they are shown. */
export type PickBatchGoods = Record<string, PickGoodsGroup>

/** Which goods are meant: those of one order, or if `order_str` is empty, of all that are picked together. */
export interface PickScope {
  order_str: string
  pick_sn: string
}

/** Tab titles by order key: the order's number, or "全部订单" (key "0") for all that are picked together. */
export type PickBatchOrders = Record<string, Id>

/** The missing pieces. The key consists of the goods id, "@@@" and the article number. */
export type PickOutMap = Record<string, { out_number?: Id }>

export type PickTab = 'will_get_num' | 'will_pick_num' | 'picking_num' | 'done_num'

export interface PickSummary {
  summary?: Partial<Record<PickTab, { num?: Id }>>
  /** Seconds after which an order is late. */
  outTime?: Id
}

export interface PickFigures {
  valid_order_num?: Id
  pick_during_num?: Id
  /** In minutes, like the next two fields. */
  get_avg_during?: Id
  pick_avg_during?: Id
  whole_during_time?: Id
  /** In percent. */
  pick_outtime_per?: Id
}

interface PickerFigures {
  user_name?: string
  /** The picker's share of all orders, in percent. */
  usr_per?: Id
  pick_order_num?: Id
  /** In minutes. */
  pick_avg_during?: Id
  /** In percent. */
  pick_outtime_per?: Id
}

export interface PickStatistics {
  getData?: PickFigures
  userData?: PickerFigures[] | Record<string, PickerFigures>
}
