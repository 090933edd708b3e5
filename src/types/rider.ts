type Id = number | string

/** An option of a setting. Its key is the `value`, or the `id` if there is no `value`. */
export interface RadioOption {
  value?: Id
  id?: Id
  title?: string
  name?: string
  /** May contain HTML. */
  desc?: string
}

/** One of the merchant's own riders, as the service lists them. */
export interface OwnRider {
  id: Id
  name?: string
  phone?: string
  /** Ids as a list, or as a text with commas. */
  shop_ids?: string | Id[]
  shop_num?: Id
  /** Name of the rider's shop, if there is only one. */
  shop_name?: string
  is_default?: Id
  /** 1: on duty. */
  is_work?: Id
  /** Name of the rider's level. */
  level?: string
  /** State of the rider's registration, in words. */
  status?: string
  avatar?: string
  /** What the merchant owes the rider, in fen. */
  amount?: Id
  /** Number of orders. */
  total?: Id
  /** Distance to the shop, with its unit. */
  shop_distance?: Id
  location?: Record<string, Id>
}

/** The values of the rider settings by field. The service decides which fields there are. */
export type RiderSetting = Record<string, Id>

export interface RiderSettingRow {
  type: 'select' | 'page' | 'switch'
  /** Key of the setting, or path of the page that the row opens, below "/rider/". */
  field: string
  title?: string
  /** Shown if there is no `title`. */
  name?: string
  /** May contain HTML. */
  desc?: string
  options?: RadioOption[] | Record<string, RadioOption>
  /** Unit that is shown behind a value for which there is no option. */
  res_suffix?: string
  /** Asked before the setting is turned off. */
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

/** What a level requires of its riders. The record has further fields, which go back to the service unchanged. */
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
  /** In yuan. */
  income: Id
  /** Days at work. */
  time: Id
  /** Deliveries on time, in percent. */
  ontime: Id
  total: Id
  /** In kilometres. */
  distance: Id
  /** How many of the offered orders the rider took (接单率), in percent. */
  take: Id
}

export interface RiderListFlag {
  name: string
  /** Number of riders. */
  val: Id
  flag: Id
}

/** A pricing scheme: how the riders of some shops are paid. */
export interface RiderPriceScheme {
  id: Id
  title?: string
  shop_num?: Id
  is_default?: Id
}

export interface RiderShop {
  /** 0: this row stands for all shops. */
  id: Id
  /** 1: belongs to the scheme in question, 2: to another. */
  is_check: Id
}

/** A surcharge for longer distances, in kilometres and yuan. */
export type DistanceStep = Record<'out_distance' | 'out_raise' | 'out_amount', Id>

/** A surcharge for heavier orders, in kilograms and yuan. */
export type WeightStep = Record<'out_weight' | 'out_weight_raise' | 'out_weight_amount', Id>

/** What a rider earns with one delivery. Distances are in kilometres, amounts in yuan. */
export interface RiderPrice {
  base_distance: Id
  base_amount: Id
  out: DistanceStep[]
  weight: WeightStep[]
  weather_amount: Id
  holiday_amount: Id
}

export interface RiderPriceRule extends RiderPrice {
  /** "0" for a new rule. */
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

/** 1: every further distance adds to the price, 2: each distance range has its own price, 0: not known yet. */
export type PriceType = 0 | 1 | 2

export interface RiderPriceField {
  /** "##" stands for the value. */
  title: string
  describe?: string
  field: string
  /** Unit of a number. A field without a unit is a time. */
  unit?: string
}

/** The rule form as the service lays it out, in groups. */
export type RiderPriceRuleTpl = { title: string } & (
  | { flag?: undefined; child: RiderPriceField[] }
  /** `flag` names the steps that the group edits; the inner `child` lists the fields of each step. */
  | { flag: 'out' | 'weight'; child: [{ child: RiderPriceField[] }] }
)
