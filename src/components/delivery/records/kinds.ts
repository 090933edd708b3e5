/** Titles of the sheet `OrderMore`, by the kind of records that it shows. */
export const moreTitles: Record<string, string> = {
  goods: '商品明细',
  log: '操作记录',
  delivery: '已发配送',
  pickup: '配送跟踪',
  delivering: '配送跟踪',
  expect: '配送跟踪',
  done: '配送跟踪',
  cancel: '取消跟踪',
  audit: '申请动态',
  refuse: '拒绝取消',
}

/** The kinds that show an order's deliveries. */
export const deliveryKinds = ['delivery', 'pickup', 'delivering', 'remind', 'expect', 'done']
