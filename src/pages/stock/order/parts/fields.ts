/*
 * Holds two tables from a document's category to labelled fields of a `StockOrder`, one for the
 * card in a list and one for the document's own page. Both draw on the same constants, so a change
 * to one of these reaches both tables.
 */
import type { StockCategoryKey } from '@/lib/const/stock'
import type { StockOrder } from '@/types/stock'

type Field = { label: string; field: keyof StockOrder }

const supplier: Field = { label: '供应商', field: 'supplier_name' }
const warehouse: Field = { label: '仓库', field: 'warehouse_name' }
/**
 * Reads the same field as `warehouse`. Just the label differs, because a `shift` names two
 * warehouses.
 */
const source: Field = { label: '来源仓库', field: 'warehouse_name' }
const target: Field = { label: '目标仓库', field: 'target_warehouse' }
const code: Field = { label: '编码', field: 'code' }
const amount: Field = { label: '金额', field: 'amount' }
const date: Field = { label: '日期', field: 'cdate' }
/**
 * A function, as the label varies while the field stays `type_str`: '类型' on a card, but '入库类型' on
 * the page of a stock-in.
 */
const type = (label: string): Field => ({ label, field: 'type_str' })

/** The facts on a document's card in the list, by category. */
export const cardFields: Record<StockCategoryKey, Field[]> = {
  buy: [warehouse, date, amount, { label: '期望', field: 'pdate' }],
  in: [warehouse, date, amount, type('类型')],
  out: [warehouse, date, amount, type('类型')],
  shift: [source, target, date],
  refund: [warehouse, date, amount, type('类型')],
  check: [warehouse, date, type('类型')],
}

/** The facts on a document's own page, by category. */
export const orderFields: Record<StockCategoryKey, Field[]> = {
  buy: [
    supplier,
    warehouse,
    code,
    amount,
    { label: '下单日期', field: 'cdate' },
    { label: '期望到货', field: 'pdate' },
  ],
  in: [warehouse, type('入库类型'), code, amount, date],
  out: [warehouse, type('出库类型'), code, amount, date],
  shift: [source, target, code, amount, date],
  refund: [supplier, warehouse, code, amount, date],
  check: [type('盘点类型'), warehouse, code, date],
}
