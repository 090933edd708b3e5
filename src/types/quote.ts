import type { GoodsTab, NamedId } from './goods'

type Code = number | string

/** A goods item for which stores have quoted prices. */
export interface QuoteGoods {
  id: Code
  name: string
  thumb?: string
  skus?: (NamedId & { price: Code })[]
  /** Names of the stores, with commas between them. */
  shopArr?: Code | string[]
  /** The highest and the lowest price on each sales platform. */
  rangeSale?: { pic: string; price: Code[] }[]
  rangeActive?: { k: string; price: Code[] }[]
  /** "0": the head office hasn't reviewed the quote yet. */
  is_check?: Code
}

export interface QuotePage {
  data?: QuoteGoods[]
  num?: GoodsTab[]
}
