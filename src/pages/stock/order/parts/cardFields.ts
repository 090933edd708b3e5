/*
 * Lists for each category of stock document which fields of a `StockOrder` are told, and under
 * which label. The `Record` type makes the compiler demand an entry for every category.
 */
import type { StockCategoryKey } from '@/lib/const/stock'
import type { StockOrder } from '@/types/stock'

type Field = { label: string; field: keyof StockOrder }

/**
 * Shared by several categories, so a changed label shows in all of them.
 */
const warehouse: Field = { label: '仓库', field: 'warehouse_name' }
const date: Field = { label: '日期', field: 'cdate' }
const amount: Field = { label: '金额', field: 'amount' }
const type: Field = { label: '类型', field: 'type_str' }

/** What is told of each document in a list. */
export const cardFields: Record<StockCategoryKey, Field[]> = {
  buy: [warehouse, date, amount, { label: '期望', field: 'pdate' }],
  in: [warehouse, date, amount, type],
  out: [warehouse, date, amount, type],
  shift: [
    { label: '来源仓库', field: 'warehouse_name' },
    { label: '目标仓库', field: 'target_warehouse' },
    date,
  ],
  refund: [warehouse, date, amount, type],
  check: [warehouse, date, type],
}
