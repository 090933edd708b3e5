type Id = number | string

/** Named by its `value`, or by its `id` where it has none. */
export interface RadioOption {
  value?: Id
  id?: Id
  title?: string
  name?: string
  /** Markup. */
  desc?: string
}

/** What a service list tells of one of the merchant's own riders. */
export interface OwnRider {
  id: Id
  name?: string
  phone?: string
  /** Ids, or their text with commas. */
  shop_ids?: string | Id[]
  shop_num?: Id
  /** Of the only shop. */
  shop_name?: string
  is_default?: Id
  /** 1: on duty. */
  is_work?: Id
  /** The level's name. */
  level?: string
  /** How far the rider's registration has come. */
  status?: string
  avatar?: string
  /** What the merchant owes, in fen. */
  amount?: Id
  /** Orders. */
  total?: Id
  /** With its unit. */
  shop_distance?: Id
  location?: Record<string, Id>
}

/** By field. The service says which there are. */
export type RiderSetting = Record<string, Id>

export interface RiderSettingRow {
  type: 'select' | 'page' | 'switch'
  /** Its key among the settings, or the page that it opens. */
  field: string
  title?: string
  /** Where there is no title. */
  name?: string
  /** Markup. */
  desc?: string
  options?: RadioOption[] | Record<string, RadioOption>
  /** Stands behind a value that no option names. */
  res_suffix?: string
  /** Asked before it is turned off. */
  close_tips?: string
}

export interface RiderSettingGroup {
  title?: string
  settings?: RiderSettingRow[]
}

export interface RiderLevel {
  id: Id
  name: string
}

/** What a level asks for. The service keeps more in it, which goes back as it came. */
export type RiderLevelRule = Record<'number' | 'percent' | 'total', Id> & Record<string, Id>

export interface RiderCashEntry {
  name: string
  ctime: string
  type: string
  status: string
  /** Fen. */
  amount: Id
}

export interface RiderReportRow {
  name: string
  level: string
  dispatch: Id
  cancel: Id
  /** Yuan. */
  income: Id
  /** Days. */
  time: Id
  /** Percent. */
  ontime: Id
  total: Id
  /** Kilometres. */
  distance: Id
  /** Percent. */
  take: Id
}

export interface RiderListFlag {
  name: string
  /** Riders. */
  val: Id
  flag: Id
}

/** How the riders of some shops are paid. */
export interface RiderPriceScheme {
  id: Id
  title?: string
  shop_num?: Id
  is_default?: Id
}

export interface RiderShop {
  /** 0 stands for all shops. */
  id: Id
  /** 1: belongs to the scheme in question, 2: to another. */
  is_check: Id
}

/** Kilometres and yuan. */
export type DistanceStep = Record<'out_distance' | 'out_raise' | 'out_amount', Id>

/** Kilograms and yuan. */
export type WeightStep = Record<'out_weight' | 'out_weight_raise' | 'out_weight_amount', Id>

/** What one delivery pays. Kilometres and yuan. */
export interface RiderPrice {
  base_distance: Id
  base_amount: Id
  out: DistanceStep[]
  weight: WeightStep[]
  weather_amount: Id
  holiday_amount: Id
}

export interface RiderPriceRule extends RiderPrice {
  /** "0" for a new one. */
  id: Id
  /** "HH:mm", as the end is. */
  start_time: string
  end_time: string
  is_default: Id
}

/** A rule as its scheme lists it. */
export interface RiderPriceRow {
  id: Id
  start_time: string
  end_time: string
  level?: string
  is_default?: Id
  content?: RiderPrice
}

/** 1: every further distance adds to the price, 2: each range has its own. 0 before any rules were read. */
export type PriceType = 0 | 1 | 2

export interface RiderPriceField {
  /** "##" stands for the value. */
  title: string
  describe?: string
  field: string
  /** Of a number. */
  unit?: string
}

/** The rule form as the service lays it out, in groups. */
export type RiderPriceRuleTpl = { title: string } & (
  | { flag?: undefined; child: RiderPriceField[] }
  /** The steps that the group edits, and what stands in each. */
  | { flag: 'out' | 'weight'; child: [{ child: RiderPriceField[] }] }
)
