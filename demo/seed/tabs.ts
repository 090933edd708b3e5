import type { OrderTab } from '@/types/setting'

/** The tabs of the order list, in their order until a merchant moves them. */
export const seedTabs = (): OrderTab[] => [
  { value: 'created', title: '待确认' },
  { value: 'confirm', title: '待配送' },
  { value: 'subscribe', title: '预约单' },
  { value: 'delivery', title: '待接单' },
  { value: 'pickup', title: '待取货' },
  { value: 'delivering', title: '配送中' },
  { value: 'expect', title: '异常' },
  { value: 'cancel', title: '取消退款' },
  { value: 'remind', title: '催单' },
  { value: 'meal', title: '待出餐' },
  { value: 'media', title: '待返图' },
  { value: 'audit', title: '改单' },
]
