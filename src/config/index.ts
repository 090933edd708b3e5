import { siteBaseUrl } from './settings'

/** Menu entries on the page 我的 that can carry a "new" mark. */
const menuMarks = [
  'menu',
  'order_query',
  'customer',
  'report',
  'service',
  'setting',
  'channel',
  'shop',
  'logistic',
  'account',
  'base',
  'setting_delivery',
  'notify',
  'printer',
  'device',
  'about',
  'logout',
  'invite',
  'inviteActive',
  'pro',
  'monitor',
  'rider',
  'reviews',
  'product',
] as const
export type MenuMark = (typeof menuMarks)[number]

/** Facts about the client and its phone. `main.ts` fills in `device` at the start. */
export const Config = {
  version: '',
  clientVersion: '',
  siteBaseUrl,
  customerAndroidUrl: `${siteBaseUrl}/customer/appProgram/`,
  /** Sent as `v` with every request. */
  innerVersion: '6.8.9',
  /** Guides that the user has closed are shown again when this changes. */
  guideVersion: '3.0',
  /** Last part of the name of the phone's message database: another value starts an empty one. */
  sqliteVersion: '1.3',
  isApp: true,
  device: {
    isAndroid: false,
    isIOS: false,
    model: '',
    imsi: '',
    vendor: '',
    uuid: '',
    version: '',
    osName: '',
    language: '',
  },
  update: Object.fromEntries(menuMarks.map((mark) => [mark, false])) as Record<MenuMark, boolean>,
}
