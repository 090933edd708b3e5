/** Numbers of these records may come as texts. */
type Id = number | string

export type PrinterStatus = 'online' | 'offline' | 'paper'

/** A make of printer that the service can drive. */
export interface PrinterBrand {
  /** The brand's key: a printer's `platform`. */
  value: string
  name: string
  logo?: string
  /** The ticket brand chooser lists only brands that have it set. */
  status?: number | boolean
  recommend?: number | boolean
  /** Above 0: a code on the printer is scanned; else its numbers are typed. */
  is_scan?: number
  /** Address of a tutorial. */
  guide?: string
  /** Above 0: its printers speak. */
  is_volume?: number
  /** Written by the client. */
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
  /** `eleme_printer` above 0: orders of that platform print by themselves. */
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
  /** Copies. */
  number: number
  width: string
  /** Values of `PrinterConfig.print_type`, with commas between. */
  print_type: string
  print_volume: number
  /** 0: all shops; else ids with commas between, or a list of them. */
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
  /** The service writes "null" for none. */
  custom_text: string
}

/** Goods that are printed on labels, by online shop: their `source_id`s. */
export type LabelGoodsMap = Record<string, Id[]>

/** A cloud printer for labels. */
export interface LabelPrinter extends Omit<TicketPrinter, 'width'> {
  tpl: LabelTemplate
  goods?: { goods?: LabelGoodsMap[] }
  shop?: unknown
}

/** A box that drives an office printer. */
export interface CloudBox {
  id: Id
  box_name: string
  machine_code: string
  machine_sign: string
  /** The printer that hangs on it. */
  printer_id: Id
  printer_name: string
  number: number
  /** 0: all shops; else ids with commas between. */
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
  /** A short badge. */
  module_name?: string
}

/** A tab of the printer settings. */
export interface PrinterTab {
  flag: string
  icon: string
  name: string
  path: string
  /** Where its devices can be bought. */
  link?: string
}

/** Sorts goods onto tickets of their own. */
export interface PrintPlan {
  /** 0: not saved yet. */
  id: Id
  title: string
  /** A key of `PLAN_TYPE_MAP`. */
  type: number
  sort: number
  printer_id: Id
  print_merge?: number
  /** How many goods it sorts. */
  num?: number
  goods_num?: number
}

/** Goods of an online shop, as the printing pages list them. */
export interface PrintGoods {
  id: Id
  /** The platform's own id. */
  source_id?: Id
  /** Stands for a missing `source_id`. */
  origin_spu_id?: Id
  name: string
  /** The print zone; 0 or absent: none. */
  group_id?: Id
  group_name?: string
  /** The print plans' names: a list, or a table by id. */
  plan_name?: string[] | Record<Id, string>
}

/** An online shop whose goods are sorted onto printers. */
export interface PrintChannel {
  value: Id
  /** The platform's key. */
  tag: string
  name: string
  address?: string
}

/** A goods category of an online shop. */
export interface ChannelCategory {
  /** Some platforms have none. */
  id: Id
  name: string
}

/** A named group of goods that is printed together. */
export interface PrintZone {
  id: Id
  name: string
  /** How many goods it holds. */
  num?: number
  goods_num?: number
}

/** A text on a greeting card. */
export interface GreetingCardItem {
  /** May hold markup, and goes back as it is. */
  text: string
  /** In pixels of the card's own scale. */
  font_size: number
  offset?: { x: number; y: number }
  text_align?: string
  /** It stands at the right edge. */
  is_right?: number | boolean
  draggable?: boolean
}

/** How greeting cards are laid out; lengths in millimetres. What was typed is a text. */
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
  /** Of a new text; of the sample text on the scale from 1 to 7. */
  font_size: number | string
  max_font_size: number | string
  min_font_size: number | string
  /** The sample text. */
  default_content: string
  /** JSON text on the way to the service, and perhaps back. */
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
  /** Of the font file. */
  url?: string
}

export interface CardSettingsReply {
  settings?: Partial<GreetingCardSettings>
  shops?: { id: Id; title: string }[]
  /** A list, or a table by key. */
  font_family?: CardFont[] | Record<string, CardFont>
  orientation?: CardOption[]
  /** Paper that the printer takes. */
  cloud_paper_size?: CardOption[]
  /** What to know before a card is tried out. */
  preview?: CardOption[]
  card_size?: CardSize[]
  style?: CardOption[]
  line_height?: CardOption[]
  font_size?: CardOption[]
  enable_set_margin?: number | boolean
}
