/** Numbers and flags of the service may come as texts. */
type Id = number | string
type Flag = number | string | boolean

/** A courier company as it is offered to one of the merchant's shops. */
export interface LogisticEntry {
  /** Id of the shop's account with the courier company. */
  id: Id
  tag: string
  name: string
  icon_name?: string
  badge?: string
  /** Only for a bound courier company. 0 or less: it is switched off. */
  status?: Flag
  /** 1: bound. */
  is_open?: Flag
  /** 1: used through aggregated delivery (聚合配送). */
  is_juhe?: Flag
  /** "MULTI_AUTH": it can be bound in several ways. Any other text names the only way. */
  auth_mode?: string
  /** Above 0: the page at `protocol_url` has to be read first. */
  is_protocol?: Flag
  protocol_url?: string
  customer_service_phone?: string
  /** Ticked by the user, where several are opened at once. */
  checked?: boolean
}

/** The courier companies of one shop. */
export interface LogisticList {
  bind?: LogisticEntry[]
  /** Not bound yet, but available in the shop's city. */
  city?: LogisticEntry[]
  other?: LogisticEntry[]
  /** Aggregated delivery can be opened for several courier companies at once. */
  juhe_multi_open_enable?: Flag
}

/** What a shop can choose a bound courier company for, such as `is_quick`: dispatch with one tap (一键下单). */
export type LogisticFlag = 'is_default' | 'is_erp' | 'is_quick' | 'is_scan' | 'is_sync_weight'

/** One of the merchant's shops, with the courier companies that are bound to it. */
export interface LogisticShop {
  name: string
  logistic: ShopLogistic[]
}
export type ShopLogistic = Pick<LogisticEntry, 'id' | 'tag' | 'name' | 'icon_name'> &
  Partial<Record<LogisticFlag, number | string>>

/** How a courier company can be bound. */
export interface AuthInfo {
  /** The ways to bind it, in the order in which they are offered. */
  auth_mode?: AuthMode[]
  /** Contact to the courier company's own staff. */
  bd?: { phone?: string; btn_text?: string }
  /** Above 0: another shop of the merchant has an account that can be shared. */
  is_share?: Flag
  advert?: LogisticAdvert
  /** Added by the client, as are the next two: tag and name of the courier company. */
  tag?: string
  logistic_tag?: string
  logistic_name?: string
  /** Other known values. They fill in the form fields of the same name. */
  [field: string]: unknown
}

export interface AuthMode {
  tag: 'auth_with_url' | 'auth_with_params' | 'auth_with_register' | 'auth_with_juhe' | (string & {})
  /** May contain HTML, as may the tips. */
  title?: string
  tips?: string
  btn_text?: string
  label?: string
  disabled?: Flag
  /** Address of the courier company's page. */
  auth_url?: string
  /** The fields of a form. Those for a registration may be in groups. */
  auth_tpl?: TemplateField[] | RegisterGroup[]
}

/** A field of a form that the service describes. */
export interface TemplateField {
  label: string
  field: string
  /** "sms_code", "input", "select", "upload" ... */
  type?: string
  /** Only for an SMS code: name of the form field with the phone number to which the code is sent. */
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

/** Another shop of the merchant whose account can be shared. */
export interface MainShop {
  id: Id
  name?: string
  /** May contain HTML. */
  address?: string
}

/** A courier company that can be bound in one way only. */
export interface LogisticDetail {
  tag?: string
  name?: string
  icon_name?: string
  /** Names the way to bind it: see `authWay`. */
  auth_type?: string
  /** Address of the courier company's page. */
  url?: string
  bd_info?: { phone?: string }
  auth_tips?: string
  agreement?: { link?: string }
  tips?: string
  advert?: LogisticAdvert
}

/** A courier company that the service can open through its own account (aggregated delivery). */
export type JuheProvider = Pick<LogisticEntry, 'tag' | 'name' | 'checked'>

/** The result of opening several courier companies. */
export interface JuheResult {
  /** The courier companies that failed. */
  data?: { tag: string; name: string; msg: string }[]
  /** Only for a single failure. 1: the shop's data must be corrected. */
  modify?: Flag
  /** Added by the client: the result comes from saving a shop. */
  isEdit?: boolean
}
