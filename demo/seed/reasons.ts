const list = (...names: string[]) => [
  ...names.map((name, index) => ({ name, value: index + 1 })),
  { name: '其他原因', value: 99 },
]

/** Why a merchant may refuse a cancel or refund request, by the kind of request. */
export const cancelReasons = {
  cancel: list('商品已制作完成', '已安排骑手配送', '与顾客协商一致继续配送', '顾客误操作'),
  cancel_default: list('商品已送达且无质量问题', '已与顾客协商一致', '退款理由与实际不符', '商品已制作完成'),
  cancel_first: list('商品不支持退货', '退货理由与实际不符', '已超过售后时效', '已与顾客协商一致'),
  cancel_last: list('未收到退回商品', '退回商品有破损', '退回商品数量不符'),
}
