/** Numbers and flags of the service may come as texts. */
type Id = number | string
type Flag = number | string | boolean

/** A provider as it is offered to one dispatch shop. */
export interface LogisticEntry {
  /** Of the shop's account with it. */
  id: Id
  tag: string
  name: string
  icon_name?: string
  badge?: string
  /** Of a bound one: 0 or less, it is switched off. */
  status?: Flag
  /** 1: bound. */
  is_open?: Flag
  /** 1: reached through aggregated delivery. */
  is_juhe?: Flag
  /** "MULTI_AUTH" offers several ways; any other names the one that there is. */
  auth_mode?: string
  /** Above 0: the page at `protocol_url` has to be read first. */
  is_protocol?: Flag
  protocol_url?: string
  customer_service_phone?: string
  /** Ticked by the user, where several are opened at once. */
  checked?: boolean
}

/** The providers of one dispatch shop. */
export interface LogisticList {
  bind?: LogisticEntry[]
  /** Not bound, but they serve the shop's city. */
  city?: LogisticEntry[]
  other?: LogisticEntry[]
  /** Aggregated delivery can be opened for several at once. */
  juhe_multi_open_enable?: Flag
}

/** What a bound provider is chosen for in a shop. */
export type LogisticFlag = 'is_default' | 'is_erp' | 'is_quick' | 'is_scan' | 'is_sync_weight'

/** A dispatch shop with the providers that are bound to it. */
export interface LogisticShop {
  name: string
  logistic: ShopLogistic[]
}
export type ShopLogistic = Pick<LogisticEntry, 'id' | 'tag' | 'name' | 'icon_name'> &
  Partial<Record<LogisticFlag, number | string>>

/** How a provider can be bound. */
export interface AuthInfo {
  /** In the order in which they are offered. */
  auth_mode?: AuthMode[]
  /** The provider's own people. */
  bd?: { phone?: string; btn_text?: string }
  /** Above 0: another shop of the merchant has an account that can be shared. */
  is_share?: Flag
  advert?: LogisticAdvert
  /** Added by the client, as are the next two: the provider's tag and name. */
  tag?: string
  logistic_tag?: string
  logistic_name?: string
  /** A field that is named like one of a form fills it in. */
  [field: string]: unknown
}

export interface AuthMode {
  tag: 'auth_with_url' | 'auth_with_params' | 'auth_with_register' | 'auth_with_juhe' | (string & {})
  /** Markup, as are the tips. */
  title?: string
  tips?: string
  btn_text?: string
  label?: string
  disabled?: Flag
  /** Of the provider's page. */
  auth_url?: string
  /** Fields to fill in; to register, possibly in groups. */
  auth_tpl?: TemplateField[] | RegisterGroup[]
}

/** A field of a form that the service describes. */
export interface TemplateField {
  label: string
  field: string
  /** "sms_code", "input", "select", "upload" ... */
  type?: string
  /** Of a code: the field with the phone number that gets it. */
  rel_field?: string
  disabled?: Flag
  readonly?: Flag
  hidden?: Flag
}
export interface RegisterGroup {
  label?: string
  hidden?: Flag
  form_tpl?: TemplateField[] | TemplateField
}

export interface LogisticAdvert {
  link_url?: string
  image_url?: string
}

/** An account of another shop of the merchant. */
export interface MainShop {
  id: Id
  name?: string
  /** Markup. */
  address?: string
}

/** A provider that is bound in one way only. */
export interface LogisticDetail {
  tag?: string
  name?: string
  icon_name?: string
  /** The way: see `LogisticAuth`. */
  auth_type?: string
  /** Of the provider's page. */
  url?: string
  bd_info?: { phone?: string }
  auth_tips?: string
  agreement?: { link?: string }
  tips?: string
  advert?: LogisticAdvert
}

/** A provider that the service can open in its own name. */
export type JuheProvider = Pick<LogisticEntry, 'tag' | 'name' | 'checked'>

/** What opening several providers has come to. */
export interface JuheResult {
  /** Those that failed. */
  data?: { tag: string; name: string; msg: string }[]
  /** With a single failure: the shop has to be corrected. */
  modify?: Flag
  /** Added by the client: a shop was saved. */
  isEdit?: boolean
}
