/*
 * Reads and saves the merchant's settings, lists and reorders the tabs of the order list, and
 * stores how couriers are called. Saving first checks the account's right, looked up by field
 * name. Which tabs are hidden or renamed is worked out from the settings on each request and not
 * stored with the tabs.
 */
import { getModeTypeOptionByVal, modeTypeOptionsMap, type SendModeType } from '@/lib/const/setting_delivery'
import type { OrderTab } from '@/types/setting'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { seedTabs } from '../seed/tabs'
import { area } from '../service'
import { saveSetting, settingOf, tellOfSettings } from '../setting'
import type { Merchant } from '../world'

/**
 * Settings that only 基本设置, 打印设置 or 配送设置 can change, by the right to that page. What other pages change too,
 * such as the order list, needs no right.
 */
const guarded = {
  15:
    'order_sn list_delivery_time_type show_sn auto_shop_time is_refund_confirm is_thumb show_subscribe ' +
    'show_delivery_order auto_confirm auto_refresh check_order_edit time_interval is_local_album show_media ' +
    'show_meal auto_print_remind scan_box_type',
  16:
    'auto_order auto_print is_goods_group check_auto_print print_cluster auto_subscribe_print ' +
    'auto_subscribe_print_time auto_subscribe_print_time_type print_cloud print_tpl auto_print_label ' +
    'auto_subscribe_label_print auto_subscribe_label_print_time',
  49:
    'auto_delivery auto_delivery_time auto_subscribe auto_subscribe_time overweight_auto_delivery ' +
    'auto_delivery_other auto_other_time rider_cancel_resend_other auto_delivery_tips auto_tips_time ' +
    'auto_tips_amount overweight_auto_delivery_other quick_delivery delivery_fee_limit sync_delivery_sn ' +
    'sync_delivery_remark sync_delivery_goods sync_delivery_weight scan_delivery',
}
/**
 * Turns the table round, so that a field leads to its right: order_sn gives 15, auto_order 16,
 * scan_delivery 49. Object keys are text, hence Number.
 */
const rightFor = new Map(
  Object.entries(guarded).flatMap(([id, fields]) => fields.split(' ').map((field) => [field, Number(id)])),
)

export default area(({ main }) => {
  main.get('/setting/index/', ({ session }) => settingOf(session))

  main.post('/setting/submit/', ({ account, fields, session }) => {
    if (!fields.type || !fields.field) throw refuse('缺少设置项')
    // A field that isn't in the map asks for 0, which stands for no right.
    needAccess(account, rightFor.get(fields.field) ?? 0)
    return saveSetting(session, fields.type, fields.field, fields.val ?? '')
  })

  /** Which tabs the order list has depends on the merchant's settings. */
  const shownTabs = (merchant: Merchant) => {
    const { show_subscribe, show_media, auto_confirm, show_meal_type } = merchant.setting
    const hidden = [
      !Number(show_subscribe) && 'subscribe',
      !Number(show_media) && 'media',
      Number(auto_confirm) && 'created',
    ]
    const titles: Record<string, string> = Number(show_meal_type) === 2 ? { meal: '待拣货' } : {}
    if (Number(auto_confirm)) titles.confirm = '新订单'
    // The titles go onto copies, so the stored tabs keep their own and show them again when the
    // setting changes.
    return merchant
      .part(seedTabs)
      .filter(({ value }) => !hidden.includes(value))
      .map((tab) => ({ ...tab, title: titles[tab.value] ?? tab.title }))
  }

  main.post('/setting/getOrderTabs/', ({ merchant }) => shownTabs(merchant))

  main.post('/setting/setOrderTabsSort/', ({ account, fields, merchant, session }) => {
    needAccess(account, 15)
    const wanted = (fields.tabs ?? '').split(',')
    // Tabs that weren't sent share the place after the last one sent and, as sort is stable, keep
    // their order. With b,a sent, the stored a, c, b get places 1, 2, 0 and become b, a, c.
    const place = ({ value }: OrderTab) => (wanted.includes(value) ? wanted.indexOf(value) : wanted.length)
    // Sorts the stored array itself: nothing writes it back, so a sorted copy would be lost.
    merchant.part(seedTabs).sort((a, b) => place(a) - place(b))
    tellOfSettings(merchant, session)
    return {}
  })

  /** Saves how many courier companies are called for an order, and in which way. */
  main.post('/setting/saveDeliveryMode/', ({ account, fields, session }) => {
    needAccess(account, 49)
    const { type, ...choice } = fields
    const modes = modeTypeOptionsMap[type as SendModeType]
    if (!modes) throw refuse('发单类型不存在')
    if (!getModeTypeOptionByVal(modes, choice.mode)) throw refuse('请选择发单模式')
    for (const field of ['mode', 'checked', 'interval_time']) {
      // An empty or missing value is stored as 0. For a type t the fields are t_mode, t_checked
      // and t_interval_time.
      saveSetting(session, 'delivery_setting', `${type}_${field}`, choice[field] || '0')
    }
    return {}
  })
})
