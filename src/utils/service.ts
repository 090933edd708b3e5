import { Config } from '@/config'
import type { AccountInfo, LoginInfo, MerchantInfo } from '@/types/account'
import type {
  Flag,
  MakeConfig,
  NotifyConfig,
  OrderCardAction,
  OrderFilter,
  PrinterConfig,
} from '@/types/records'
import type { Review, ReviewFilters, ReviewListParams } from '@/types/reviews'
import { getAppLocalStorage, localStorage } from './storage'

type Id = string | number
type Key<T> = string & { readonly record?: T }
const key = <T extends object = Record<string, unknown>>(text: string) => text as Key<T>

/**
 * Records that the phone keeps between runs. `LoginInfo` is read with `service.getLoginInfo()` and written
 * with `service.setLoginInfo(record)`. For a key that ends with "-", each merchant has its own record.
 */
const records = {
  AccountInfo: key<AccountInfo>('accountInfo'),
  Advert: key<Record<string, Id>>('advert'),
  BindPrinter: key('bindPrinter'),
  CustomerService: key<{ setting?: Flag }>('customerService'),
  DeliveryHintConfig: key<{ oneself?: boolean; other?: boolean; other_appoint_form?: boolean }>(
    'deliveryHintConfig',
  ),
  /** Facts about the phone, so they are kept at logout. */
  DeviceInfo: key<{ uuid?: string; [fact: string]: unknown }>('deviceInfo'),
  GoodsBatchForm: key('goodsPrice'),
  GoodsGuide: key<{ guide?: Flag }>('goodsCache'),
  GoodsListGuide: key<{ guide_test?: Flag }>('goods_test'),
  /** The filter of 拼单 (merging orders on a map), the same for all merchants. */
  GroupFilter: key<{ filter_time?: string; filter_interval?: number }>('groupFilter'),
  GtCid: key('gtCid'),
  /** The account has marked all messages up to `msg_id` as read. */
  IM: key<{ msg_id?: Id; account_id?: Id; firstOpen?: unknown }>('im'),
  /** The version of the icon script whose icons are stored. */
  IconConfig: key<{ v?: Id }>('iconConfig'),
  LoginInfo: key<LoginInfo>('loginInfo'),
  LogisticRecharge: key<{ recharge_tips?: Flag }>('logisticRecharge'),
  MakeConfig: key<MakeConfig>('makeConfig'),
  MakeOrderFilterConfig: key<OrderFilter>('makeOrderFilter-'),
  /** The token for signed calls to the production assistant (制作助手). */
  MakeToken: key<{ token?: string }>('makeToken'),
  MerchantInfo: key<MerchantInfo>('merchantInfo'),
  /** The online shops whose conversations are listed: names by id. */
  MessageFilterParamsAction: key<Record<string, string>>('conversation_list_filter_params-'),
  NotifyConfig: key<NotifyConfig>('notifyConfig'),
  NotifyDialog: key<{ score?: Id }>('notifyDialog'),
  OpenSetting: key<Record<string, unknown>>('checkSetting'),
  OpenTips: key<{ rollBackTips?: boolean; oneselfTipClosed?: boolean; otherTipClosed?: boolean }>('openTips'),
  OrderCardCustomAction: key<OrderCardAction>('_order_card_custom_actions'),
  OrderFilterConfig: key<OrderFilter>('orderFilter-'),
  OrderQueryFilterConfig: key<{ shop_id?: string; shop_num?: number }>('orderQueryFilter-'),
  PastePopup: key<{ text?: string }>('pastePopup'),
  PickGuide: key<{ guide?: Flag }>('orderPickCache'),
  /** The number of the batch of orders that this phone began to pick last. */
  PickInfo: key<{ pick_sn?: string }>('pickInfo'),
  PrinterConfig: key<PrinterConfig>('printerConfig'),
  RechargeConfig: key<Record<string, Flag>>('rechargeConfig'),
  RegisterShopInfo: key<{ id?: Id }>('registerShopInfo'),
  ReviewListParams: key<ReviewListParams>('reviewListParams'),
  ReviewReplyCard: key<Review>('reviewReplyCard'),
  ReviewSelectList: key<ReviewFilters>('reviewSelectList'),
  ReviewsGuide: key<{ guide?: Flag }>('reviewsCache'),
  ScanCheck: key<{ scanCheck?: boolean }>('scanCheck'),
  ServiceAgreement: key('service_agreement'),
  /** The time of the last change to the settings that the client has loaded. */
  SettingUpdateTime: key<{ time?: unknown }>('settingUpdateTime'),
  TransferInfo: key<{ transferOrderNum?: number }>('transferInfo'),
  VersionInfo: key<{ version?: string }>('versionInfo'),
}

type Records = { [N in keyof typeof records]: NonNullable<(typeof records)[N]['record']> }
type Accessors = { [N in keyof Records as `get${N}`]: () => Partial<Records[N]> } & {
  [N in keyof Records as `set${N}`]: (record: Records[N]) => void
}

const place = (text: string) => (text.endsWith('-') ? text + (plain.getMerchantInfo().id ?? '') : text)

const plain = Object.fromEntries(
  Object.entries<string>(records).flatMap(([name, text]) => [
    [`get${name}`, () => getAppLocalStorage(place(text))],
    [`set${name}`, (record: object) => localStorage(place(text), record)],
  ]),
) as Accessors

/** The id of the newest notice of a kind that the user has closed; 0 if none. */
const lastId = (text: string) => ({
  get: () => getAppLocalStorage<{ id: Id }>(text).id ?? 0,
  set: (id: Id) => localStorage(text, { id }),
})
const pop = lastId('popInfo')
const notify = lastId('notifyInfo')
const notifyDialog = lastId('notifyDialogId')

const isEmpty = (record: object) => !Object.keys(record).length

export const service = {
  ...plain,

  getToken: () => plain.getAccountInfo().token || '',
  isLogin: () => Boolean(plain.getAccountInfo().token),

  getPopFlag: pop.get,
  setPopFlag: pop.set,
  getNotifyFlag: notify.get,
  setNotifyFlag: notify.set,
  getNotifyDialogById: notifyDialog.get,
  setNotifyDialogById: notifyDialog.set,

  /** Whether the user has seen the current version of a guide. */
  getGuideFlag(flag: string) {
    const seen = getAppLocalStorage('guideInfo')
    return seen[flag] === true && seen.version === Config.guideVersion
  },
  setGuideFlag(flag: string, val: boolean) {
    localStorage('guideInfo', {
      ...getAppLocalStorage('guideInfo'),
      [flag]: val,
      version: Config.guideVersion,
    })
  },

  getGoodsService: ({ flag }: { flag: string }) => getAppLocalStorage('goodsGuide')[flag] === true,
  setGoodsService({ flag, val }: { flag: string; val: boolean }) {
    localStorage('goodsGuide', { ...getAppLocalStorage('goodsGuide'), [flag]: val })
  },

  /** The user's consent to an agreement, stored under the agreement's own key. */
  getAgreement: (type: string) => getAppLocalStorage<{ date: string }>(type),
  setAgreement: (type: string, record: { date?: string }) => localStorage(type, record),

  getNotifyConfig(): NotifyConfig {
    const stored = plain.getNotifyConfig()
    if (!isEmpty(stored)) return stored
    return {
      created: 1,
      confirm: 1,
      delivery: 1,
      pickup: 1,
      delivering: 1,
      remind: 1,
      cancel: 1,
      done: 1,
      expect: 1,
      im: 0,
    }
  },

  getPrinterConfig(): PrinterConfig {
    const stored = plain.getPrinterConfig()
    if (stored.tpl) return stored
    return { tpl: 1, number: 1, bar_code: 0, sn: 0, address: 1, distance: 0, cancel: 1, delivery: 0 }
  },

  /** Older versions stored one filter for all merchants. The first merchant who opens the list gets it. */
  getOrderFilterConfig() {
    const legacy = getAppLocalStorage<OrderFilter>('orderFilter')
    if (!isEmpty(legacy)) {
      plain.setOrderFilterConfig(legacy)
      localStorage('orderFilter', null)
    }
    return plain.getOrderFilterConfig()
  },
}
