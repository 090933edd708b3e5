/** A newer version that the service offers. */
export interface UpdateOffer {
  version?: string
  /** 1: only the client's pages; 2: the whole app. */
  update_type?: number | string
  update_source?: 'package' | 'market'
  force_update?: number | string
  wgt_url?: string
  android_url?: string
  ios_url?: string
  content?: string
  /** When the merchant's settings were last changed. */
  setting_date?: string | number
  /** Date of the current privacy policy ("20240301"). */
  privacy_date?: string | number
  merchant?: { is_eleme?: number; shop_num?: number }
}

/** A message that waits on the order list until somebody on the staff has dealt with it. */
export interface AppMessage {
  /** Ids that begin with "e" belong to the second back end. The same goes for `object_id`. */
  id: number | string
  type?: string
  title?: string
  description?: string
  extras?: { label: string; value?: string | number }[]
  avatar?: string
  event?: 'dispatchConfirm' | 'taskDone' | 'updateSetting' | (string & {})
  /** Id of the order that a "dispatchConfirm" asks about. */
  object_id?: number | string
  [field: string]: unknown
}

export interface AccessShop {
  id: string | number
  title: string
  /** Short name, for title bars. */
  title_simple?: string
  city?: string
}

export interface Choice {
  name: string
  value: string | number
}

export interface OrderConfig {
  /** The merchant's online shops. */
  channel?: Choice[]
  source?: Choice[]
  [list: string]: unknown
}

export interface AppIndex {
  access_shops?: AccessShop[]
  /** The cities of the shops in `access_shops`. */
  shops_city?: Choice[]
  order_config?: OrderConfig
  notify_dialog?: Record<string, unknown>
  pop?: unknown
  message?: AppMessage[]
  version?: UpdateOffer
  map_config?: Record<string, unknown>
  /** How many shops, sales platforms and courier companies are set up. The home page reminds of a missing kind. */
  check_merchant_status?: Record<string, unknown>
  /** Agreements that the merchant has not seen yet. */
  protocols?: { id: number | string; title?: string }[]
  [part: string]: unknown
}

/** A notice that the service wants shown on one of the client's pages. */
export interface SuggestNotice {
  type?: string
  event?: string
  path?: string
  /** Milliseconds to wait before showing. */
  delay_time?: number
  /** Time in seconds since 1970 after which the notice is no longer shown. */
  expire_time?: number
  msg_id?: string | number
}

export interface GuideButton {
  text: string
  type?: string
  event?: {
    type?: 'JUMP' | 'API'
    url?: string
    /** True: asks the user before the action. */
    confirm?: boolean
    confirm_title?: string
    confirm_content?: string
    params?: Record<string, string | number>
  }
  /** How the result of an "API" action shows: "toast" or "dialog". */
  result_show_type?: string
  result?: { success?: GuideParams; fail?: GuideParams }
}

export interface GuideParams {
  title?: string
  desc?: string
  cover?: string
  buttons?: GuideButton[]
  tips_title?: string
}

export interface SuggestTips {
  position?: string
  tips_title?: string
  simple_title?: string
  icon?: string
  guideParams?: GuideParams
  /** The notice that this text belongs to. */
  notice?: SuggestNotice
}

/** The text of a suggestion notice. It is only loaded when the notice is due. */
export type SuggestText = Omit<SuggestTips, 'guideParams' | 'notice'> & GuideParams
