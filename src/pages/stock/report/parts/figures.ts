import type { StockReportKind } from '@/lib/const/stock'
import type { StockReportRow } from '@/types/stock'

/** Signs and units before and after the figures of a report, by their field. */
const signs: Record<StockReportKind, Record<string, [before: string, after?: string]>> = {
  inout: { in_num: ['+'], out_num: ['-'] },
  buy: { buy_num: ['+'], buy_price: ['¥'] },
  profit: { pre_profit: ['¥'] },
  finance: { buy_num: ['', '笔'], buy_price: ['¥'] },
  check: {},
}

/** The figure of a row for the selected tab; empty if the row has none. */
export function figureOf(row: StockReportRow, kind: StockReportKind, field: string) {
  if (row[field] === undefined) return ''
  const [before = '', after = ''] = signs[kind][field] ?? []
  return `${before}${row[field]}${after}`
}

export const unitOf = ({ stock_unit, buy_unit }: StockReportRow, kind: StockReportKind) =>
  kind === 'inout' || kind === 'check' ? stock_unit : buy_unit
