type Id = number | string
/** Codes and amounts come as numbers or as texts, amounts in yuan. */
type Code = number | string

/** A goods item in a list: of the merchant's catalogue, or of an online shop. */
export interface GoodsItem {
  id: Id
  name?: string
  thumb?: string
  price?: Code
  /** 1: on the shelf; 0: not. */
  sale_status?: Code
  /** For each sales platform, the number of shops that sell the goods item. */
  channelDetail?: { icon: string; num: Code }[]
  /** "-5" in the catalogue: imported from a shop, and not confirmed yet. */
  status?: Code
  /** State of a new price. 1: waits for the head office; 3: refused by it; 4: not submitted yet. */
  price_status?: Code
  /** 1: frozen by the head office. */
  isLock?: Code
  sell_out?: Code
  /** "0" if the goods item wasn't merged into another one. */
  main_goods_id?: Code
  /** Only for goods of an online shop: id of the matching goods item in the catalogue. */
  relate_id?: Id
  /** Only for goods of an online shop: id on the sales platform. */
  source_id?: Id
  stock?: Code
}

export interface NamedId {
  id: Id
  name: string
}

/** One of the merchant's own categories. */
export interface CategoryEntry extends NamedId {
  /** Number of goods directly in this category, without its subcategories. */
  goods_num?: Code
  /** 1: the category belongs to the head office, and can't be changed here. */
  is_super_relate?: Code
  /** Only for second-level categories: id of the category above. */
  parent_id?: Id
}

/** A first-level category with its subcategories. */
export interface GoodsCategory {
  parent: CategoryEntry
  child?: CategoryEntry[]
  /** Number to show beside the category's name. */
  count?: Code
}

/** One of the tabs by which the service sorts goods. */
export interface GoodsTab {
  title: string
  /** Number of goods under the tab. */
  val?: Code
  /** Code of the tab in requests for its goods. */
  filter?: Code
}

/** What a chain's head office lets its stores do: 0 allows, anything else forbids. */
export type StoreRight =
  'power_pic' | 'power_name' | 'power_price' | 'power_act' | 'power_skus' | 'power_goods' | 'power_del'
export type StoreAuth = Partial<Record<StoreRight, Code>>

/** The role and the rights of an account in its chain. */
export interface QuotePower {
  /** 1: the account belongs to the head office. */
  isSuper?: Code
  /** Whether the account belongs to a store whose prices the head office controls. */
  isSuperPrice?: boolean | Code
  isShowGroup?: boolean | Code
  /** Whether the merchant can use the library of standard goods. */
  isStandardProdCreated?: boolean | Code
  /** The rights of the chain's stores. If missing, everything is allowed. */
  chainStop?: StoreAuth
}

/** One of the merchant's online shops. */
export interface GoodsShop extends NamedId {
  /** Key of the shop's sales platform. */
  original_tag?: string
}

/** A sales platform with the merchant's shops there, for publishing or importing goods. */
export interface ShopGroup {
  name: string
  channels: (NamedId & {
    /** 1: the shop sells the goods in question already. */
    checked?: Code
  })[]
}
/** Shops by the key of their sales platform. */
export type ShopGroups = Record<string, ShopGroup>

/** A group of shops that the merchant manages together: all shops of some platforms, or only some of them. */
export interface OwnShopGroup extends NamedId {
  /** "1": all shops of the platforms in `tags`; "2": only those in `channels`. */
  type: string
  /** Keys of platforms; the next field has ids of online shops. Both are separated by commas. */
  tags: string
  channels: string
  /** "1": the main group, which can't be changed or deleted. */
  is_main?: Code
}

/**
 * A platform with its shops, to choose from for a shop group. If `disabled` isn't 0, the platform or shop
 * can't be chosen.
 */
export interface GroupPlatform {
  name: string
  disabled?: Code
  channels?: (NamedId & { disabled?: Code })[]
}

/** A task on many goods, which the service works through over time. */
export interface GoodsTask {
  ctime: string
  /** 1 or 3: running (1 with `progress`); 2: done; 4: failed. */
  status: Code
  /** Percent. */
  progress?: Code
  title: string
  description: string
  /** The person who started the task. */
  operator: string
  /** The result of the task, if there is anything to tell. */
  result?: string
}

/** An entry of the library of standard goods, from which the merchant can create a catalogue goods item. */
export interface StandardGoods extends Pick<GoodsItem, 'id' | 'name' | 'thumb' | 'sale_status'> {
  sku_name?: string
  upc?: string
}
export interface StandardGroup {
  name: string
  list?: StandardGoods[]
}

/** Weekdays from Monday (1: on sale), and periods such as "08:00-20:30"; an empty one isn't chosen yet. */
export interface SaleTimes {
  days: number[]
  times: string[]
}

export interface PropertyValue {
  /** Empty if the value was typed instead of chosen. */
  propertyId: Id
  propertyName: string
}

/** The values of a goods item or SKU for one property. A single empty value means that there is none. */
export interface PropertyEntry {
  propertyId: Id
  propertyName: string
  propertyValues: PropertyValue[]
}
/** Entries by the platform's key, then by the property's id. */
export type PropertyMap = Record<string, Record<string, PropertyEntry>>

/** A property that a platform asks for in a category. */
export interface PropertyDefinition {
  propertyId: Id
  propertyName: string
  propertyType: 'input' | 'radio' | 'checkbox' | (string & {})
  is_required?: boolean | Code
  propertyValues?: (Partial<PropertyValue> & { value_id?: Id; value?: string })[]
}
export interface PropertyDefinitions {
  general_attrs?: PropertyDefinition[]
  sale_attrs?: PropertyDefinition[]
}

export const SKU_ACTIVE = 1
export const SKU_DELETED = 2
export const SKU_DUPLICATE = 3

/** A version in which a goods item is sold. Fields that aren't listed here are sent back unchanged. */
export interface GoodsSku {
  /** Missing until the goods item is saved. */
  id?: Id
  name: string
  price: Code
  /** The field in which the user types a new price; `price` stays the current one meanwhile. */
  origin_price: Code
  weight: Code
  weight_unit: string
  stock: Code
  upc: Code
  code: Code
  extras: { min_buy: Code; [field: string]: unknown }
  status: Code
  act_price: Record<string, { price?: Code; [field: string]: unknown }>
  act_quota: Record<string, Record<string, Code>>
  /** Ids of the promotions that sales platforms run for the SKU. */
  act_source_id: Record<string, Id | Id[]>
  act_stime: string
  act_etime: string
  sale_propertys?: PropertyMap
  [field: string]: unknown
}

/** Category of a goods item on a platform, with all levels: names joined by " -> ", ids as a list or with commas. */
export interface CategoryChoice {
  name: string
  value: Id[] | string
}

export interface GoodsPhoto {
  url: string
  [field: string]: unknown
}

/** A catalogue goods item in the form. Fields that aren't listed here are sent back unchanged. */
export interface GoodsForm {
  /** 0 or empty until the goods item is saved. */
  id: Id
  name: string
  /** Missing until the user types a short title. */
  short_title?: string
  short_name: string
  /** Ids of the merchant's own categories for the goods item, at most five, as an array or with commas. */
  category_id: Id | Id[]
  /** Keys of the platforms on which the goods item is sold. */
  channels: string[]
  skus: GoodsSku[]
  /** `skus` as JSON, as they were when the goods item was loaded: tells the service what the user has changed. */
  base_skus?: string
  photos: GoodsPhoto[]
  source_cate_map: Record<string, CategoryChoice>
  /** By platform: id of the category for which the properties were filled in. */
  tag_id: Record<string, Id>
  propertys: PropertyMap
  sell_point: string
  description: string
  /** The detail text as HTML. */
  rtf: string
  /** 0: on sale at any time; 1: only at the times in `times`. */
  sale_time: number
  times: SaleTimes
  save_status: Code
  [field: string]: unknown
}

/** A saved goods item: the form's fields, and its price and state. */
export type GoodsDetail = GoodsForm & Pick<GoodsItem, 'thumb' | 'price' | 'price_status' | 'isLock'>

/** A category in a sales platform's own tree of categories. */
export interface PlatformCategory extends NamedId {
  children?: PlatformCategory[]
  child?: PlatformCategory[]
}

/** One of the merchant's own categories, for a list to choose from. */
export interface CategoryOption {
  name: string
  value: Id
  /** Whether the category can't be chosen. */
  disable?: boolean | Code
}

/** A price change for many goods at once. */
export interface BatchPrice {
  price_type: '涨价' | '降价'
  /** 0: `price` is an amount in yuan; 1: a percentage. */
  price_way: number
  /** The amount or percentage as it was typed. */
  price: string
  /** Whether shops or goods are chosen for the change; empty until the user decides. */
  priceRange: '' | '指定店铺' | '指定商品'
}

/**
 * A rule by which the head office raises prices on sales platforms: first by `rate` percent, then by `price` yuan.
 * Amounts are texts, as they were typed.
 */
export interface PriceRule {
  id: Id
  /** Keys of sales platforms. */
  tags: Id[]
  channel_ids: Id[]
  category_ids: Id[]
  goods_ids: Id[]
  from_price?: Id
  to_price?: Id
  rate?: Id
  price?: Id
}

/** Goods that the head office has frozen for some of its stores; the days are texts such as "2026-03-01". */
export interface GoodsLock {
  /** Missing for a new lock. */
  id?: Id
  account_ids: Id[]
  category_ids: Id[]
  goods_ids: Id[]
  channel_ids: Id[]
  start_time: string
  end_time: string
}

/** An account whose new prices need no review. */
export interface ExemptAccount {
  id: Id
  account_id: Id
  account_name: string
  /** The person who last changed the entry; the next field has the time. */
  oper_account_name?: string
  update_date?: string
}
