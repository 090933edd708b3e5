/** Ids and numbers in these records may come as texts. */
type Id = number | string

export type PrinterStatus = 'online' | 'offline' | 'paper'

/** A brand of printers that the service can control. */
export interface PrinterBrand {
  /** The brand's key: a printer's `platform`. */
  value: string
  name: string
  logo?: string
  /** The list of brands for ticket printers only shows those that have this set. */
  status?: number | boolean
  recommend?: number | boolean
  /** Above 0: the user scans a code on the printer; otherwise they type its numbers. */
  is_scan?: number
  /** Address of a tutorial. */
  guide?: string
  /** Above 0: printers of this brand can speak. */
  is_volume?: number
  /** Added by the client, not sent by the service. */
  tip?: BrandTip
}

export interface BrandTip {
  title?: string
  content?: string
}

export interface PrinterConfig {
  platform?: PrinterBrand[]
  /** Kinds of ticket that a printer can print. */
  print_type?: { value: string; name: string }[]
  /** Paper widths. */
  width?: { value: string; name: string }[]
  /** `eleme_printer` above 0: orders of the platform "饿了么" are printed automatically. */
  extra?: { eleme_printer?: number }
  advert?: { thumb?: string; url?: string }
  /** What the template editor may offer. */
  template?: { set_picture?: number | boolean; set_font_color?: number | boolean }
}

/** A cloud printer for tickets. */
export interface TicketPrinter {
  /** 0: not saved yet. */
  id: Id
  platform: string
  platform_name: string
  machine_code: string
  machine_sign: string
  print_name: string
  /** Number of copies. */
  number: number
  width: string
  /** Values of `PrinterConfig.print_type`, separated by commas. */
  print_type: string
  print_volume: number
  /** 0: all shops; otherwise their ids, separated by commas or as a list. */
  shop_id: Id | Id[]
  printer_status?: PrinterStatus
}

export interface LabelTemplate {
  id?: Id
  printer_id?: Id
  /** "40": 40 by 30 mm, "50": 50 by 40 mm. */
  size: string
  /** "1": the price is printed. */
  show_price: string
  /** The service sends the text "null" if there is none. */
  custom_text: string
}

/** The goods for which labels are printed: their `source_id`s by online shop. */
export type LabelGoodsMap = Record<string, Id[]>

/** A cloud printer for labels. */
export interface LabelPrinter extends Omit<TicketPrinter, 'width'> {
  tpl: LabelTemplate
  goods?: { goods?: LabelGoodsMap[] }
  shop?: unknown
}

/** A box that connects an office printer to the service. */
export interface CloudBox {
  id: Id
  box_name: string
  machine_code: string
  machine_sign: string
  /** The printer connected to the box. */
  printer_id: Id
  printer_name: string
  number: number
  /** 0: all shops; otherwise their ids, separated by commas. */
  shop_id: Id
  shop_name: string
  /** `COULD_TYPE_A4` or `COULD_TYPE_CARD`. */
  type: number
  status: number
  printer_status?: PrinterStatus
}

/** A printer or cloud box that can print an order. */
export interface PrintTarget {
  id: Id
  /** "wifi": a cloud ticket printer, "box": a cloud box. */
  module: string
  title: string
  /** Text of a short badge. */
  module_name?: string
}

/** A tab of the printer settings. */
export interface PrinterTab {
  flag: string
  icon: string
  name: string
  path: string
  /** Address where the tab's devices can be bought. */
  link?: string
}

/** A print plan (分单): the goods of a plan are printed on a ticket of their own. */
export interface PrintPlan {
  /** 0: not saved yet. */
  id: Id
  title: string
  /** A key of `PLAN_TYPE_MAP`. */
  type: number
  sort: number
  printer_id: Id
  print_merge?: number
  /** How many goods the plan has. */
  num?: number
  goods_num?: number
}

/** Goods of an online shop, as the printing pages list them. */
export interface PrintGoods {
  id: Id
  /** The platform's own id. */
  source_id?: Id
  /** Used if `source_id` is missing. */
  origin_spu_id?: Id
  name: string
  /** Id of the goods' print zone; 0 or missing: none. */
  group_id?: Id
  group_name?: string
  /** Names of the goods' print plans: a list, or a table by id. */
  plan_name?: string[] | Record<Id, string>
}

/** An online shop whose goods can be put into print zones and print plans. */
export interface PrintChannel {
  value: Id
  /** The platform's key. */
  tag: string
  name: string
  address?: string
}

/** A goods category of an online shop. */
export interface ChannelCategory {
  /** Some platforms' categories have no id. */
  id: Id
  name: string
}

/** A print zone (分区打印): a group of goods. The service prints order tickets by zone, so that picking is faster. */
export interface PrintZone {
  id: Id
  name: string
  /** How many goods the zone has. */
  num?: number
  goods_num?: number
}

/** A text on a greeting card. */
export interface GreetingCardItem {
  /** May contain HTML, which goes back to the service unchanged. */
  text: string
  /** In pixels, for a card in its real size. */
  font_size: number
  offset?: { x: number; y: number }
  text_align?: string
  /** The text stands at the card's right edge. */
  is_right?: number | boolean
  draggable?: boolean
}

/** The layout of greeting cards. Lengths are in millimetres; values that the user typed are texts. */
export interface GreetingCardSettings {
  width: number | string
  height: number | string
  margin_top: number | string
  margin_left: number | string
  margin_right: number | string
  margin_bottom: number | string
  /** 1: the whole card; 2 to 5: text on its left, right, upper or lower half. */
  style: number | string
  font_family: string
  line_height: number | string
  /** Size of a new text. It is also the size of the sample text, there on a scale from 1 to 7. */
  font_size: number | string
  max_font_size: number | string
  min_font_size: number | string
  /** The sample text. */
  default_content: string
  /** JSON text when it is sent to the service, and perhaps when it comes back. */
  content: GreetingCardItem[]
  shop_id: Id
  order_id: Id
  /** Above 0: one of the ready-made sizes. */
  card_size: string | number
  orientation?: string | number
  cloud_paper_size?: string | number
}

export interface CardOption {
  value: string | number
  text: string
}

/** A ready-made card size, in millimetres. */
export interface CardSize extends CardOption {
  extra_data?: { width?: number | string; height?: number | string }
}

export interface CardFont {
  text?: string
  name?: string
  value?: string
  family?: string
  /** Address of the font file. */
  url?: string
}

export interface CardSettingsReply {
  settings?: Partial<GreetingCardSettings>
  shops?: { id: Id; title: string }[]
  /** A list, or a table by key. */
  font_family?: CardFont[] | Record<string, CardFont>
  orientation?: CardOption[]
  /** Paper sizes that the printer takes. */
  cloud_paper_size?: CardOption[]
  /** Hints that the user should read before a test print. */
  preview?: CardOption[]
  card_size?: CardSize[]
  style?: CardOption[]
  line_height?: CardOption[]
  font_size?: CardOption[]
  enable_set_margin?: number | boolean
}
