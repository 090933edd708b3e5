import { CHANNEL_DOUDIAN, CHANNEL_TIKTOK, CHANNEL_TIKTOKTG } from '@/lib/const/channel'

/** The texts of the dialog that binds a shop of a platform account (`AccountShop`). */
interface AccountTexts {
  title: string
  /** Title of a first step, where the merchant must subscribe to the service on the platform. */
  subscription?: string
  authorisation: string
  /** Text of a link to the platform's app for merchants, behind `authorisationText`. */
  app?: string
  authorisationText: string
  accountText: string
  accountHint: string
  shopTitle: string
  noShop: string
  shopText: string
  shopHint: string
  /** Path of the guide on the service's web site. */
  help: string
}

const doudian = (name: string, help: string): AccountTexts => ({
  title: '授权给沃岚后，将自动同步订单到系统中',
  subscription: `${name}订阅`,
  authorisation: `${name}授权`,
  authorisationText: `前往${name}进行授权`,
  accountText: '授权成功后填写抖店店账户ID',
  accountHint: `输入${name}账户ID`,
  shopTitle: '绑定抖店店铺',
  noShop: '请获取抖店门店列表',
  shopText: '确认一下抖店门店ID或直接填写抖店门店ID',
  shopHint: `输入${name}门店ID`,
  help,
})

export const accountTexts: Record<string, AccountTexts> = {
  [CHANNEL_TIKTOK]: {
    title: '绑定抖音店铺，自动同步订单到沃岚',
    authorisation: '抖音来客授权',
    authorisationText: '前往抖音来客进行授权，打开',
    app: '抖音来客',
    accountText: '授权成功后填写抖音来客账户ID',
    accountHint: '输入抖音来客账户ID',
    shopTitle: '绑定抖音店铺',
    noShop: '请获取抖音门店列表',
    shopText: '确认一下抖音门店ID或直接填写抖音门店ID',
    shopHint: '输入抖音来客门店ID',
    help: '/help/page/?id=137',
  },
  [CHANNEL_DOUDIAN]: doudian('抖店小时达', '/help/#id=144'),
  [CHANNEL_TIKTOKTG]: doudian('抖店到家外卖', '/help/#id=209'),
}
