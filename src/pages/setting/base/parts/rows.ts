import {
  AUTO_LIST_SEND_TIME_MAP,
  AUTO_SHOP_TIME_MAP,
  ORDER_SN_CREATED_RULES,
  SETTING_PRINT_REMIND,
  type OrderOption,
} from '@/lib/const/orderOptions'
import type { AccountInfo } from '@/types/account'
import type { SettingConfig } from '@/types/setting'

interface Row {
  field: string
  title: string
  /** May contain HTML. */
  tips: string
  /** Without this function the row is always shown. */
  isShown?: (setting: SettingConfig, account: AccountInfo) => boolean
}

export interface SwitchRow extends Row {
  /** The question before the setting is switched off. */
  confirmTips: string
}

export interface ChoiceRow extends Row {
  options: Record<number, OrderOption>
  /** Title of the row's sheet, if it differs from the row's title. */
  heading?: string
}

/** Settings for what the order list shows, and for how orders are handled. */
export const orderRows: (SwitchRow | ChoiceRow)[] = [
  {
    field: 'order_sn',
    title: '订单平台流水号生成规则',
    tips: '注意：修改后不会更改之前流水号，只会影响修改后进入沃岚订单',
    heading: '设置生成流水号规则设置',
    options: ORDER_SN_CREATED_RULES,
    isShown: ({ show_sn }) => Number(show_sn) !== 1,
  },
  {
    field: 'list_delivery_time_type',
    title: '订单列表送达时间展示',
    tips: '可设置新订单/待配送状态下订单列表信息展示',
    options: AUTO_LIST_SEND_TIME_MAP,
  },
  {
    field: 'show_sn',
    title: '订单使用平台流水号展示',
    tips: '<p>如果外卖店铺较多，建议关闭设置</p><p>使用沃岚生成的流水号</p>',
    confirmTips: '关闭后订单中将显示沃岚流水号',
  },
  {
    field: 'auto_shop_time',
    title: '门店自动分单时间规则',
    tips: '修改后预约单会根据所选时间分单到营业门店',
    heading: '设置自动分单时间',
    options: AUTO_SHOP_TIME_MAP,
  },
  {
    field: 'is_refund_confirm',
    title: '退款二次确认',
    tips: '开启后，同意退款时需要进行二次弹窗确认',
    confirmTips: '关闭后退款将不会二次确认',
  },
  {
    field: 'is_thumb',
    title: '订单商品显示出图片',
    tips: '在订单详情的商品显示图片',
    confirmTips: '关闭后订单中将不显示商品图片',
    isShown: ({ is_thumb }) => Number(is_thumb) > 0,
  },
  {
    field: 'show_subscribe',
    title: '预约单分开展示',
    tips: '开启后将及时单与预约单分开展示',
    confirmTips: '关闭后订单不再单独展示预约单',
  },
  {
    field: 'show_delivery_order',
    title: '新订单只显示今日待配送的订单',
    tips: '开启后将只显示今日待配送的订单，避免预约单发错',
    confirmTips: '关闭后新订单中将显示明日之后的预约单',
  },
  {
    field: 'auto_confirm',
    title: '自动二次确认订单',
    tips: '如需提前跟顾客沟通再进行确认配送，可关闭当前设置',
    confirmTips: '关闭后在订单处理中需要二次确认，才能发配送',
  },
  {
    field: 'auto_refresh',
    title: '订单列表页自动刷新',
    tips: '有新订单或状态更新时自动刷新页面',
    confirmTips: '关闭后需手动刷新页面',
  },
  {
    field: 'check_order_edit',
    title: '订单显示修改内容',
    tips: '如订单内容被修改，会在订单列表显示',
    confirmTips: '关闭后不检测订单修改内容',
  },
  {
    field: 'simple_show',
    title: '订单列表简洁显示',
    tips: '关闭后订单将显示详细信息',
    confirmTips: '关闭后订单将显示详细信息',
  },
  {
    field: 'time_interval',
    title: '订单送达时间使用区间方式',
    tips: '每个订单会显示送达的开始和结束时间',
    confirmTips: '关闭后期望送达时间将不显示时间段',
  },
  {
    field: 'is_local_album',
    title: '送前返图保存设置',
    tips: '返图功能拍摄的照片自动存储到手机相册',
    confirmTips: '关闭后照片不会存储到手机相册',
  },
  {
    field: 'show_media',
    title: '送前返图提醒',
    tips: '开启后，针对未返图订单在订单列表中进行预警提醒',
    confirmTips: '关闭后订单列表不单独展示未返图列表',
    isShown: (_setting, { is_show_media }) => Boolean(is_show_media),
  },
  {
    field: 'order_print_confirm',
    title: '打印提醒',
    tips: '针对删除/取消/完成状态订单打印时进行提醒，避免误操作导致残损',
    options: SETTING_PRINT_REMIND,
  },
]

/** Lets staff report picked goods to the sales platform by hand; only for shops that pick goods. */
export const mealRow: SwitchRow = {
  field: 'show_meal',
  title: '拣货上报',
  tips: '开启后订单列表支持手动拣货上报（仅维墨捷选订单），关闭后将无法在沃岚手动拣货上报',
  confirmTips: '关闭后将无法在沃岚手动拣货上报',
}

/** Settings for what happens when a customer asks where the order is (催单). */
export const remindRows: SwitchRow[] = [
  {
    field: 'auto_reply_remind',
    title: '自动回复催单',
    tips: '有催单时将根据当前订单状态自动回复顾客',
    confirmTips: '关闭后需手动回复催单',
  },
  {
    field: 'auto_send_remind_sms',
    title: '自动发送催单短信',
    tips: '顾客催单后自动发送一条催单短信给骑手',
    confirmTips: '关闭后需手动发送催单短信',
  },
  {
    field: 'auto_print_remind',
    title: '自动打印催单小票',
    tips: '由沃岚控制的打印机才可以打印',
    confirmTips: '关闭后需手动打印催单小票',
  },
]
