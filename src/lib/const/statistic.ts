/**
 * What the client reports to analytics: page names and module keys with the ids that the analytics platform
 * gives them. A name outside these tables is not reported; an id that isn't known yet is empty.
 */
const ids = (names: string): Record<string, string> =>
  Object.fromEntries(
    names
      .trim()
      .split(/\s+/)
      .map((name) => [name, '']),
  )

/**
 * The names are parted by any run of spaces or line breaks, so the layout inside the template
 * string is free. `ids` trims first, because the breaks after the opening and before the closing
 * backtick would otherwise add an empty name as a key. Upper and lower case count: `printerTicket`
 * and `OrderIndex` must be looked up exactly as written. `OrderForm` is also a key of `clickIds`;
 * the tables are separate objects, so the two entries don't clash.
 */
export const pageIds = ids(`
  OrderIndex OrderForm LoginIndex printerTicket wallet outerLogisticRecharge walletJuhe shopList
  settingNotify settingBase settingDelivery logistic
`)

/**
 * The line groups are only for reading: all names end up as keys of one flat record, and a name
 * listed twice would silently become a single entry. The prefixes therefore keep like actions
 * apart, as in `CardBtnCancelDelivery` and `DetailCancelDelivery`. Names with an underscore end in
 * values used elsewhere: `Base_edit`, `Base_print`, `Base_ignore`, `Base_delivery_oneself` and
 * `Base_none` carry the five values of `ORDER_CARD_CUSTOM_ACTIONS`, and `Notify_balance_lack` ends
 * in a wallet setting's field. Keep the spelling in step when one of those values changes.
 */
export const clickIds = ids(`
  CreateSubmitDelivery CreateSubmitOrder CreateAddGoods
  CardBtnChangeMediaImage CardBtnUploadMediaImage CardBtnPickUpGoods CardBtnOpenDelivery
  CardBtnAgainDelivery CardBtnDeliveryFee CardBtnCancelDelivery CardBtnPrintCard CardBtnOrderConfirm
  CardBtnCallPhone CardBtnQuickSend CardBtnOrderDelivery CardBtnIgnoreDelivery CardBtnOpenGoods
  CardBtnDingMeal CardBtnEys CardBtnPrintTicket CardBtnAgainPrintTicket
  TouchSearch
  DetailEditOrder DetailPrintCard DetailPrintTicket DetailAgainPrint DetailOrderDelivery
  DetailAgainDelivery DetailCancelDelivery DetailOpenDelivery DetailCopyDeliveryId DetailCopyOrderId
  DetailCopyOrderGoods DetailCallRider DetailCallMerchant DetailContactIcon DetailEyes
  DetailChangeMediaImg DetailUploadMediaImg DetailLookMap DetailPrintLabel DetailOrderActionMore
  DetailOperationLog DetailDeleteOrder DetailRollbackOrder DetailConfirmOrder DetailPrintCardIcon
  DetailCopyCard DetailPickUp DetailDingMeal DetailAgainPrintLabel DetailCallRiderIcon
  OrderTab OrderFilter OrderScan OrderGroup OrderSearch OrderForm OrderChangeTab OrderFilterShop
  DeliveryRemark DeliveryTime DeliveryAmount DeliveryIsHand DeliveryIsCar DeliveryIsDirect
  DeliveryIsNormal DeliveryChooseLogistic DeliveryUnLogistic DeliveryOpenNotify
  HandSelfPicker HandConfirmRider HandOtherDelivery HandSelfDelivery
  OrderTransfer
  PrintScanAdd PrintOpenGuide PrintItem
  WalletRecharge WalletJournalDetails WalletRefund WalletSmsClose WalletSmsSetting WalletSmsCustomer
  WalletExpressClose WalletExpressOpenedCustomer WalletExpressNoOpenedCustomer WalletAutoReplyRemind
  WalletAutoSendRemind WalletExDeliveryClose WalletExDeliveryCustomer
  LogisticSearch LogisticChoose LogisticShopSearch LogisticShopChoose LogisticRefund LogisticRecharge
  BtnLogin BtnRegister BtnForgetPassword BtnSmsCode
  ShopListSearch ShopListDelete ShopListEdit ShopListSubmit ShopListCreate
  Notify_balance_lack_delivery Notify_subscribe_send_notify_type Notify_order_edit_notify_type
  Notify_delivery_timeout_confirm Notify_delivery_except Notify_delivery_cancel_fail Notify_balance_lack
  Notify_channel_offline Notify_arrive_shop_overtime_auto_call Notify_open_tips Notify_is_notify
  Notify_confirm Notify_remind Notify_cancel Notify_done Notify_expect Notify_delete Notify_rollback
  Notify_delivery Notify_pickup Notify_delivering
  Base_show_sn Base_auto_shop_time Base_is_thumb Base_show_subscribe Base_show_delivery_order
  Base_auto_confirm Base_auto_refresh Base_check_order_edit Base_simple_show Base_time_interval
  Base_is_local_album Base_show_media Base_open_function Base_auto_reply_remind
  Base_auto_send_remind_sms Base_auto_print_remind Base_show_meal Base_show_order_filter
  Base_customAction Base_edit Base_print Base_ignore Base_delivery_oneself Base_none BaseReset BaseSave
  BaseAddScan BaseScanSetting
  Delivery_sync_delivery_sn Delivery_sync_delivery_remark Delivery_sync_delivery_goods
  Delivery_sync_delivery_weight DeliveryDefaultRemark DeliveryDefaultRemarkConfirm
  DeliveryDefaultRemarkCancel DeliveryFeeLimit DeliveryFeeLimitConfirm DeliveryFeeLimitCancel
  DeliveryOrderStyle DeliveryOrderStyleLeft DeliveryOrderStyleUp DeliveryOpenMode DeliveryChooseOneMode
  DeliveryChooseSameMode DeliveryChooseMoreMode DeliveryChooseMoreAll DeliveryChooseMoreOne
  DeliveryChooseMoreSubmit DeliveryQuick DeliveryQuickSwitch DeliveryQuickMode DeliveryQuickModeSubmit
  DeliveryQuickOneClick DeliveryQuickOneClickCheap DeliveryQuickOneClickSame DeliveryQuickOneClickMore
  DeliveryQuickOneMoreLimit DeliveryQuickOneMoreTime DeliveryQuickOneMoreSubmit DeliveryAutoSubmit
  Delivery_auto_delivery Delivery_time Delivery_auto_subscribe Delivery_subscribe_time
  Delivery_time_confirm Delivery_time_cancel Delivery_subscribe_time_confirm
  Delivery_subscribe_time_cancel DeliveryOpenAuto DeliveryOpenDefault
  LogisticOpenStatus LogisticChangeAccount LogisticAuth
`)

/**
 * Several names here extend a name of `clickIds`: `LogisticAuth` is a key there, while
 * `LogisticAuthSuccess` is a key only here. A lookup matches the whole name, so the short form
 * finds nothing in this table. The record is typed with plain string keys, so the compiler accepts
 * a misspelt name, and the lookup then yields undefined at run time.
 */
export const viewIds = ids(`
  OrderItem OrderDelivery OrderSubmitToast CardPickUpGoodsToast CardMealDingToast DeliverySendInfo
  DeliveryOrderSuccess DeliveryOrderError DeliveryNotifyShow OrderTransferShow PrintAddSuccess
  WalletExpressCloseSuccess LoginMorePhoneNum LoginErrorPhone LoginErrorAccountPwd ShopListSubmitSuccess
  LogisticAuthSuccess
`)

/** Events about what the user edits. There is none yet, so nothing of the kind is reported. */
export const editIds: Record<string, string> = {}
