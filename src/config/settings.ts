/**
 * Deployment settings from the .env files, fixed when the client is built. Addresses that begin with "/"
 * belong to the page's own origin, as those of the demo service do.
 */
const env = import.meta.env
const address = (value = '') => (value.startsWith('/') ? location.origin + value : value)
const list = (value = '') => value.split(',').filter(Boolean)

export const API_ROOT = address(env.VITE_API_ROOT)
/** The second order back end, for orders whose id begins with "e". */
export const API_ELEME = address(env.VITE_API_ELEME)
export const API_GOODS = address(env.VITE_API_GOODS)
export const API_STOCK = address(env.VITE_API_STOCK)
export const API_IM = address(env.VITE_API_IM)
export const API_PICK = address(env.VITE_API_PICK)
export const API_MAKE = address(env.VITE_API_MAKE)
export const API_UPLOAD = address(env.VITE_API_UPLOAD)
/** Only test environments have an insurance server; the client sends no requests to it yet. */
export const API_INSURE = address(env.VITE_API_INSURE)
export const API_CS = address(env.VITE_API_CS)
export const STATIC_ROOT = address(env.VITE_STATIC_ROOT)

export const siteBaseUrl = address(env.VITE_SITE_URL)
/** Requests whose address contains this text carry the header `x-device`, which describes the phone. */
export const SITE_DOMAIN = address(env.VITE_SITE_DOMAIN)
export const ownHosts = list(env.VITE_OWN_HOSTS)
export const pushStream = address(env.VITE_PUSH_STREAM)

export const MAKE_APP_KEY = env.VITE_MAKE_APP_KEY ?? ''
export const MAKE_SIGN_KEY = env.VITE_MAKE_SIGN_KEY ?? ''

export const defaultCid = env.VITE_DEFAULT_CID ?? ''
export const testMerchantId = env.VITE_TEST_MERCHANT_ID ?? ''
export const testMerchantIds = list(env.VITE_TEST_MERCHANT_IDS)
export const testAccountIds = list(env.VITE_TEST_ACCOUNT_IDS)
/** Number of the native build: the last part of the version code, with which update offers are compared. */
export const appVersionCode = env.VITE_APP_VERSION_CODE ?? '0'
export const appPackageId = env.VITE_APP_PACKAGE_ID ?? ''
export const appStoreId = env.VITE_APP_STORE_ID ?? ''
export const servicePhone = env.VITE_SERVICE_PHONE ?? ''
/** All printers of the brand `guanjia` have this key, so users needn't type it when they add one. */
export const guanjiaKey = env.VITE_GUANJIA_PRINTER_KEY ?? ''
/** Where usage and performance records go. */
export const telemetryUrl = address(env.VITE_TELEMETRY)
/** Serves the script of the velmora map platform. */
export const velmoraMapHost = env.VITE_VELMORA_MAP_HOST ?? ''
/** Download addresses of Douyin's merchant app. */
export const merchantAppIos = address(env.VITE_MERCHANT_APP_IOS)
export const merchantAppAndroid = address(env.VITE_MERCHANT_APP_ANDROID)
/** The app market of the sales platform Weimob, where merchants order Quelvor. */
export const platformMarket = address(env.VITE_PLATFORM_MARKET)
