import type { GoodsTab, NamedId } from './goods'

type Code = number | string

/** A goods for which stores have quoted prices. */
export interface QuoteGoods {
  id: Code
  name: string
  thumb?: string
  skus?: (NamedId & { price: Code })[]
  /** Names of the stores, with commas between them. */
  shopArr?: Code | string[]
  /** What it costs on each platform, from the second to the first. */
  rangeSale?: { pic: string; price: Code[] }[]
  rangeActive?: { k: string; price: Code[] }[]
  /** "0": nobody has reviewed it yet. */
  is_check?: Code
}

export interface QuotePage {
  data?: QuoteGoods[]
  num?: GoodsTab[]
}
