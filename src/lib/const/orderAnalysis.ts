/** Titles for the kinds of orders in the statistics, and what the amount of each kind means. */
export const ORDER_ANALYSIS_MAP: Record<string, { title: string; text: string } | undefined> = {
  total: { title: '总订单', text: '预计收入' },
  done: { title: '已完成订单', text: '预计收入' },
  doing: { title: '进行中订单', text: '预计收入' },
  cancel: { title: '取消/退款', text: '预计损失' },
  delivery: { title: '已发配送', text: '预计支出' },
  ignore: { title: '忽略配送完单', text: '预计支出' },
  system: { title: '系统自动完单', text: '预计收入' },
  no_delivery: { title: '未发配送', text: '预计收入' },
  printed: { title: '已打印', text: '预计收入' },
  not_print: { title: '未打印', text: '预计收入' },
  timely: { title: '及时单', text: '预计收入' },
  subscribe: { title: '预约单', text: '预计收入' },
}
