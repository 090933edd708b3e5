import { ref } from 'vue'
import { defineStore } from 'pinia'
import { onMerchantEnd } from '../merchant'

/** For what takes long to fill in: a notice can lead to any page, and whoever steps back finds all as it was. */
const ANYWHERE = 'anywhere'

/** A page (its component's name) stays alive while the user is on one of these routes. */
const config: Record<string, string[] | typeof ANYWHERE> = {
  login: ['webview'],
  LoginIndex: ['webview'],
  OrderIndex: ['orderMap', 'printerCard'],
  OrderForm: ANYWHERE,
  invoiceForm: ANYWHERE,
  invoiceResend: ANYWHERE,
  OrderQuery: ANYWHERE,
  OrderSearch: ANYWHERE,
  logistic: [
    'logisticSetting',
    'webview',
    'walletJuhe',
    'outerLogisticRecharge',
    'logisticSort',
    'orderDetail',
  ],
  channel: ['webview', 'printerDetail', 'orderDetail'],
  logisticSetting: ['webview'],
  settingLogisticDefault: ANYWHERE,
  changeStatus: ANYWHERE,
  registerLogistic: ['webview', 'orderDetail'],
  registerChannel: ['webview', 'printerDetail', 'orderDetail'],
  juheGuide: ['webview'],
  outerLogisticRecharge: ['webview', 'walletJuhe'],
  my: [
    'wallet',
    'walletJuhe',
    'outerLogisticRecharge',
    'webview',
    'orderQuery',
    'report',
    'channel',
    'logistic',
    'shopList',
    'accountList',
    'settingBase',
    'settingDelivery',
    'printer',
    'printerTicket',
    'settingNotify',
    'device',
    'about',
    'rider',
    'pc',
    'reviewsList',
    'monitorChannel',
    'merchantList',
  ],
  message: ['messageIm', 'messageImSetting'],
  messageIm: ['messageImReply', 'orderDetail'],
  imSetting: ANYWHERE,
  imReply: ANYWHERE,
  tagManage: ['tagForm'],
  modeManage: ['modeForm'],
  reviewsList: ['reply', 'reviewsSetting', 'data'],
  goodsForm: ANYWHERE,
  goodsFormSku: ANYWHERE,
  goodsProperty: ANYWHERE,
  goodsSaleProperty: ANYWHERE,
  goodsContent: ANYWHERE,
  timeForm: ANYWHERE,
  onlineSearch: ['goodsForm', 'orderDetail'],
  goodsSearch: ['goodsForm', 'orderDetail'],
  goodsList: ['goodsForm', 'syncShop', 'orderDetail'],
  goodsListMulti: ['syncShop', 'orderDetail'],
  goodsListMerge: ANYWHERE,
  storeGoods: ['orderDetail'],
  goodsMulti: ANYWHERE,
  goodsStrategyEdit: ANYWHERE,
  goodsFixedEdit: ANYWHERE,
  goodsSelector: ['ShopsSelector', 'orderDetail'],
  ShopsSelector: ANYWHERE,
  updatePriceForm: ANYWHERE,
  goodsOnlineGoods: ['goodsForm', 'onlineSearch'],
  syncGoods: ['syncShop', 'orderDetail'],
  syncShop: ANYWHERE,
  goodsImport: ANYWHERE,
  copyBuild: ['goodsForm', 'syncShop', 'orderDetail'],
  standardShop: ['goodsForm', 'syncShop', 'orderDetail'],
  goodsShopindex: ['goodsForm', 'orderDetail'],
  goodsaddGroup: ANYWHERE,
  shopList: ['shopForm'],
  shopForm: ANYWHERE,
  accountForm: ANYWHERE,
  printerDetail: ANYWHERE,
  labelDetail: ANYWHERE,
  cloudDetail: ANYWHERE,
  goodsGroup: ['goodsGroupSearch'],
  goodsPlan: ['goodsPlanSearch'],
}

/** Which pages are alive behind the one on screen. */
export const useKeepStore = defineStore('keep', () => {
  const caches = ref<string[]>([])

  function addCache(page: string) {
    if (!caches.value.includes(page)) caches.value.push(page)
  }

  function delCache(page: string) {
    caches.value = caches.value.filter((name) => name !== page)
  }

  function cleanCache() {
    caches.value = []
  }

  onMerchantEnd(cleanCache)

  /** The page is about to be left for a route, or for good: does it stay alive? */
  function leave(page: string, routeName: unknown) {
    const routes = config[page]
    if (!routes) return
    if (routes === ANYWHERE ? routeName : routes.includes(String(routeName))) addCache(page)
    else delCache(page)
  }

  return { caches, addCache, delCache, cleanCache, leave }
})
