// Services that are paid from the product wallet, by the names that the service uses
export const WALLET_SERVICE_TYPE_MESSAGE = 'sms'
export const WALLET_SERVICE_TYPE_REMIND = 'remind'
export const WALLET_SERVICE_TYPE_PHONE = 'vms'
export const WALLET_SERVICE_TYPE_DELIVERY = 'express'
export const WALLET_SERVICE_TYPE_EXPRESS_DELIVERY = 'express_delivery'

/** One of the merchant's settings that belongs to a paid service. */
export interface WalletSetting {
  name: string
  tips: string
  field: string
}

/** Texts that explain a paid service. */
export interface WalletServiceInfo {
  title: string
  header: string
  description: string
  note?: string
  /** Hours in which customer service can be reached to set up the service. */
  time?: string
  /** Settings of the service: switches for the reminder service; phone reminders only show their state. */
  function?: WalletSetting[]
}

/** Services that can only be set up on a computer: texts for while the service is off, and while it is on. */
export interface SwitchedService {
  off: WalletServiceInfo
  on: WalletServiceInfo
}

export const SERVICE_HOURS = '周一到周日 09:00-24:00'
const askUs = '如需开通请联系客服，并通过电脑端进行设置'

export const WALLET_SERVICE_TYPE_MAP = new Map<string, SwitchedService | WalletServiceInfo>([
  [
    WALLET_SERVICE_TYPE_MESSAGE,
    {
      off: {
        title: '短信服务',
        header: '短信通知服务',
        description: '需要短信签名，短信内容以及使用场景设置，如需开通请联系客服，并通过电脑端进行设置',
        time: SERVICE_HOURS,
      },
      on: {
        title: '短信服务',
        header: '短信通知服务',
        description: '您可以去电脑端应用中心的短信服务进行设置',
      },
    },
  ],
  [
    WALLET_SERVICE_TYPE_DELIVERY,
    {
      off: {
        title: '快递助手',
        header: '快递物流信息回传',
        description: '适用于饿了么零售全国快递类型的店铺用于实时同步快递物流信息回传给饿了么平台',
        note: askUs,
        time: SERVICE_HOURS,
      },
      on: {
        title: '快递助手',
        header: '快递物流信息回传',
        description: '您可以去电脑端应用中心的快递助手进行设置',
      },
    },
  ],
  [
    WALLET_SERVICE_TYPE_EXPRESS_DELIVERY,
    {
      off: {
        title: '开通发快递',
        header: '发快递',
        description: '在平台使用发快递功能可查看物流信息以及打印面单。',
        note: askUs,
        time: SERVICE_HOURS,
      },
      on: {
        title: '设置发快递',
        header: '发快递',
        description: '您可以去电脑端应用中心的发快递进行设置',
      },
    },
  ],
  [
    WALLET_SERVICE_TYPE_REMIND,
    {
      title: '催单服务',
      header: '开通催单提醒服务',
      description: '如有顾客催单后可自动回复顾客和催单给骑手',
      function: [
        {
          name: '自动回复催单',
          tips: '有催单时将根据当前订单状态自动回复顾客',
          field: 'auto_reply_remind',
        },
        {
          name: '发送催单短信给骑手',
          tips: '催单后自动发送一条催单短信给骑手',
          field: 'auto_send_remind_sms',
        },
      ],
    },
  ],
  [
    WALLET_SERVICE_TYPE_PHONE,
    {
      title: '开通电话提醒服务',
      header: '开通电话提醒服务',
      description: '订单配送各阶段出现严重异常情况系统通过电话机器人强制提醒，以便及时响应和处理',
      function: [
        { name: '预约单发单前通知', tips: '预约单发单前通知提醒', field: 'subscribe_send_notify_type' },
        {
          name: '及时单未及时发单通知',
          tips: '及时单设置时长后未发单进行提醒',
          field: 'order_send_timeout_notify_type',
        },
        { name: '订单修改通知', tips: '订单被修改后通知提醒', field: 'order_edit_notify_type' },
        {
          name: '配送超时未接单通知',
          tips: '配送下单后15分钟后未接单通知提醒',
          field: 'delivery_timeout_confirm',
        },
        { name: '配送异常通知', tips: '配送方骑手或平台取消订单通知提醒', field: 'delivery_except' },
        { name: '配送取消失败通知', tips: '自动取消配送如果失败通知提醒', field: 'delivery_cancel_fail' },
        { name: '自动发单配送余额不足提醒', tips: '自动发单配送余额不足提醒', field: 'balance_lack' },
        { name: '外卖店铺下线通知', tips: '外卖店铺下线或被置休进行通知。', field: 'channel_offline' },
        {
          name: '超时未到店呼叫骑手',
          tips: '配送员接单15分钟未到店呼叫骑手',
          field: 'arrive_shop_overtime_auto_call',
        },
      ],
    },
  ],
])
