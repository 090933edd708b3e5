/*
 * Lists for each category of stock document the fields in its head, as pairs of field and label.
 * Entries used once, such as the two dates of a purchase, are written in place.
 */
import type { StockCategoryKey } from '@/lib/const/stock'
import type { StockOrder } from '@/types/stock'

/**
 * The field comes first. As `keyof StockOrder` it can't be swapped with the label unnoticed.
 */
type Field = [field: keyof StockOrder, label: string]

const supplier: Field = ['supplier_name', '供应商']
const warehouse: Field = ['warehouse_name', '仓库']
const code: Field = ['code', '编码']
const amount: Field = ['amount', '金额']
const date: Field = ['cdate', '日期']

/** What the head of each document tells. */
export const orderFields: Record<StockCategoryKey, Field[]> = {
  buy: [supplier, warehouse, code, amount, ['cdate', '下单日期'], ['pdate', '期望到货']],
  in: [warehouse, ['type_str', '入库类型'], code, amount, date],
  out: [warehouse, ['type_str', '出库类型'], code, amount, date],
  shift: [['warehouse_name', '来源仓库'], ['target_warehouse', '目标仓库'], code, amount, date],
  refund: [supplier, warehouse, code, amount, date],
  check: [['type_str', '盘点类型'], warehouse, code, date],
}
