/** A newer version that the service offers. */
export interface UpdateOffer {
  version?: string
  /** 1: the client's pages; 2: the whole app. */
  update_type?: number | string
  update_source?: 'package' | 'market'
  force_update?: number | string
  wgt_url?: string
  android_url?: string
  ios_url?: string
  content?: string
  /** Stamp of the last change to the merchant's settings. */
  setting_date?: string | number
  /** Day of the current privacy policy ("20240301"). */
  privacy_date?: string | number
  merchant?: { is_eleme?: number; shop_num?: number }
}

/** What waits for the staff on the order list until somebody handles it. */
export interface AppMessage {
  /** With an "e" in front it lies on the second order back end, like `object_id`. */
  id: number | string
  type?: string
  title?: string
  description?: string
  extras?: { label: string; value?: string | number }[]
  avatar?: string
  event?: 'dispatchConfirm' | 'taskDone' | 'updateSetting' | (string & {})
  /** What a "dispatchConfirm" asks about. */
  object_id?: number | string
  [field: string]: unknown
}

export interface AccessShop {
  id: string | number
  title: string
  /** Short name, for bars. */
  title_simple?: string
  city?: string
}

export interface Choice {
  name: string
  value: string | number
}

export interface OrderConfig {
  /** Sales channels whose orders the merchant receives. */
  channel?: Choice[]
  source?: Choice[]
  [list: string]: unknown
}

export interface AppIndex {
  access_shops?: AccessShop[]
  /** The cities of these shops. */
  shops_city?: Choice[]
  order_config?: OrderConfig
  notify_dialog?: Record<string, unknown>
  pop?: unknown
  message?: AppMessage[]
  version?: UpdateOffer
  map_config?: Record<string, unknown>
  /** How many shops, sales platforms and delivery providers are set up. */
  check_merchant_status?: Record<string, unknown>
  /** Agreements that the merchant has not seen. */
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
  /** Unix seconds after which it is stale. */
  expire_time?: number
  msg_id?: string | number
}

export interface GuideButton {
  text: string
  type?: string
  event?: {
    type?: 'JUMP' | 'API'
    url?: string
    /** Asks before it acts. */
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
  /** The notice whose text this is. */
  notice?: SuggestNotice
}

/** The text of a suggestion notice, asked for when it is due. */
export type SuggestText = Omit<SuggestTips, 'guideParams' | 'notice'> & GuideParams
