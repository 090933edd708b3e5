type Id = number | string
/** Codes and amounts come as numbers or as texts, amounts in yuan. */
type Code = number | string

/** A goods in a list: of the merchant's catalogue, or of an online shop. */
export interface GoodsItem {
  id: Id
  name?: string
  thumb?: string
  price?: Code
  /** 1: on the shelf; 0: not. */
  sale_status?: Code
  /** On how many shops of each platform it is sold. */
  channelDetail?: { icon: string; num: Code }[]
  /** In the catalogue "-5": taken over from a shop and not confirmed yet. */
  status?: Code
  /** 1: its new price waits for the head office; 3: refused there; 4: not handed in yet. */
  price_status?: Code
  /** 1: the head office has frozen it. */
  isLock?: Code
  sell_out?: Code
  /** "0": not merged into another goods. */
  main_goods_id?: Code
  /** Of an online shop's goods: the one of the catalogue that it belongs to. */
  relate_id?: Id
  /** Of an online shop's goods: its id on the platform. */
  source_id?: Id
  stock?: Code
}

export interface NamedId {
  id: Id
  name: string
}

/** One of the merchant's own categories. */
export interface CategoryEntry extends NamedId {
  /** How many goods stand directly in it. */
  goods_num?: Code
  /** 1: it is the head office's, and can't be changed here. */
  is_super_relate?: Code
  /** Of a second-level one: the category above it. */
  parent_id?: Id
}

/** A first-level category with those below it. */
export interface GoodsCategory {
  parent: CategoryEntry
  child?: CategoryEntry[]
  /** Stands beside its name, where that tells something. */
  count?: Code
}

/** One of the tabs by which the service sorts goods. */
export interface GoodsTab {
  title: string
  /** How many goods it has. */
  val?: Code
  /** What its goods are asked for with. */
  filter?: Code
}

/** What a chain's head office lets its stores do: 0 allows, anything else forbids. */
export type StoreRight =
  'power_pic' | 'power_name' | 'power_price' | 'power_act' | 'power_skus' | 'power_goods' | 'power_del'
export type StoreAuth = Partial<Record<StoreRight, Code>>

/** The place of an account in its chain. */
export interface QuotePower {
  /** 1: it is the head office. */
  isSuper?: Code
  /** It is a store whose prices the head office controls. */
  isSuperPrice?: boolean | Code
  isShowGroup?: boolean | Code
  /** The merchant has a library of standard goods. */
  isStandardProdCreated?: boolean | Code
  /** Missing: everything is allowed. */
  chainStop?: StoreAuth
}

/** An online shop whose goods the service keeps. */
export interface GoodsShop extends NamedId {
  /** The key of its platform. */
  original_tag?: string
}

/** A platform with the merchant's shops there, for goods that go to or come from them. */
export interface ShopGroup {
  name: string
  channels: (NamedId & {
    /** 1: it has the goods in question. */
    checked?: Code
  })[]
}
/** By the key of the platform. */
export type ShopGroups = Record<string, ShopGroup>

/** Shops that are looked after together: all of some platforms, or some of them. */
export interface OwnShopGroup extends NamedId {
  /** "1": all shops of its platforms; "2": those in `channels`. */
  type: string
  /** Keys of platforms, and ids of online shops, with commas between them. */
  tags: string
  channels: string
  /** "1": it can be neither changed nor deleted. */
  is_main?: Code
}

/** A platform with its shops, for a shop group; what isn't 0 in `disabled` can't be chosen. */
export interface GroupPlatform {
  name: string
  disabled?: Code
  channels?: (NamedId & { disabled?: Code })[]
}

/** Work on many goods, which the service does by and by. */
export interface GoodsTask {
  ctime: string
  /** 1: runs, with `progress`; 2: done; 3: runs; 4: failed. */
  status: Code
  /** Percent. */
  progress?: Code
  title: string
  description: string
  /** Who has begun it. */
  operator: string
  /** What came of it, where there is something to tell. */
  result?: string
}

/** A goods of the library from which new ones can be made. */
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
  /** Empty: typed in. */
  propertyId: Id
  propertyName: string
}

/** What a goods or a SKU says for one property; a single empty value says nothing. */
export interface PropertyEntry {
  propertyId: Id
  propertyName: string
  propertyValues: PropertyValue[]
}
/** By platform, then by property. */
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

/** One way in which a goods is sold. Further fields go back to the service as they came. */
export interface GoodsSku {
  /** None until the goods is saved. */
  id?: Id
  name: string
  price: Code
  /** The price that it will have. */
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
  /** The activities that platforms run for it. */
  act_source_id: Record<string, Id | Id[]>
  act_stime: string
  act_etime: string
  sale_propertys?: PropertyMap
  [field: string]: unknown
}

/** The category that a goods has on a platform: the path's names joined by " -> ", its ids as list or comma text. */
export interface CategoryChoice {
  name: string
  value: Id[] | string
}

export interface GoodsPhoto {
  url: string
  [field: string]: unknown
}

/** A goods of the catalogue as it is made and changed. Further fields go back to the service as they came. */
export interface GoodsForm {
  /** 0 or empty: not stored yet. */
  id: Id
  name: string
  /** There once it was typed into. */
  short_title?: string
  short_name: string
  /** In the merchant's own categories, at most five; ids with commas. */
  category_id: Id | Id[]
  /** Keys of the platforms where it is sold. */
  channels: string[]
  skus: GoodsSku[]
  /** What `skus` was when the goods was loaded, as JSON. */
  base_skus?: string
  photos: GoodsPhoto[]
  source_cate_map: Record<string, CategoryChoice>
  /** For which of a platform's categories its properties were filled in. */
  tag_id: Record<string, Id>
  propertys: PropertyMap
  sell_point: string
  description: string
  /** The detail text as HTML. */
  rtf: string
  /** 0: always; 1: in `times`. */
  sale_time: number
  times: SaleTimes
  save_status: Code
  [field: string]: unknown
}

/** A stored goods: the form's fields, and what the service says about it. */
export type GoodsDetail = GoodsForm & Pick<GoodsItem, 'thumb' | 'price' | 'price_status' | 'isLock'>

/** A category of a platform's own tree. */
export interface PlatformCategory extends NamedId {
  children?: PlatformCategory[]
  child?: PlatformCategory[]
}

/** One of the merchant's own categories, for a list to choose from. */
export interface CategoryOption {
  name: string
  value: Id
  /** It can't be chosen. */
  disable?: boolean | Code
}

/** How many prices are to change at once. */
export interface BatchPrice {
  price_type: '涨价' | '降价'
  /** 0: by yuan; 1: by percent. */
  price_way: number
  /** As it was typed. */
  price: string
  /** Empty: not chosen yet. */
  priceRange: '' | '指定店铺' | '指定商品'
}

/** How the head office raises prices on the platforms: by percent, then by yuan. Amounts are texts, as they were typed. */
export interface PriceRule {
  id: Id
  /** Keys of platforms. */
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
  /** A new one has none yet. */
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
  /** Who changed it last, and when. */
  oper_account_name?: string
  update_date?: string
}
