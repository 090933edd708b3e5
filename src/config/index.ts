import { siteBaseUrl } from './settings'

/** "New" marks of the menu entries in the "my" hub. */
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

/** What the client knows about itself and its phone. The root view fills the device facts at start. */
export const Config = {
  version: '',
  clientVersion: '',
  siteBaseUrl,
  customerAndroidUrl: `${siteBaseUrl}/customer/appProgram/`,
  /** Sent as `v` with every request. */
  innerVersion: '6.8.9',
  /** A guide seen under another guide version shows again. */
  guideVersion: '3.0',
  /** Last part of the message cache's name: another value starts an empty cache. */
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
