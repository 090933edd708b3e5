import type { StockCategoryKey } from '@/lib/const/stock'
import type { StockOrderLine } from '@/types/stock'
import { count } from '@/utils/data'

/** What the lines belong to: a document of this category, a shelf's slot, or a supplier's agreement. */
export type LinesKind = StockCategoryKey | 'location' | 'supplierForm'

/** A line that is being edited. Its amounts are in yuan. */
export interface EditedLine extends StockOrderLine {
  /** The quantity that the user enters. `totalNumber` is what the warehouse has. */
  number: number
  totalNumber: number
  fee: number
  /** The price as it was typed. */
  unit_price: string | number
  supplier_id: string | number
}

/** Whether items are bought: then they are counted in purchase units, and each has its own supplier. */
export const isBought = (kind: LinesKind) => kind === 'buy' || kind === 'in'

/** Whether items are taken from the stock, of which there must be enough. */
export const isTaken = (kind: LinesKind) => kind === 'out' || kind === 'shift' || kind === 'refund'

/** The kinds of lines that also need a price. */
const priced: LinesKind[] = ['buy', 'in', 'out', 'refund']
export const hasPrice = (kind: LinesKind) => priced.includes(kind)

/** Whether the quantity can't be higher than the current stock. */
export const isLimited = (kind: LinesKind) => kind === 'shift' || kind === 'refund'

/**
 * Prepares a line for editing. The quantity starts at 0; in agreements, and in counts that show the stock, it
 * starts at the known number.
 */
export function readLine(line: StockOrderLine, kind: LinesKind, isOpenCount: boolean): EditedLine {
  const known = Number(line.number) || 0
  const isKept = kind === 'supplierForm' || (kind === 'check' && isOpenCount)
  const number = line.entered?.number ?? (isKept ? known : 0)
  return {
    ...line,
    totalNumber: known,
    fee: Number(line.fee) || 0,
    unit_price: '',
    supplier_id: line.supplier_id || '0',
    ...line.entered,
    // The stock may have shrunk since the quantity was entered. It is negative if items were sold before they
    // were booked in.
    number: isLimited(kind) ? Math.max(Math.min(number, known), 0) : number,
  }
}

/** Returns a message if the lines can't be sent. */
export function faultOf(lines: EditedLine[], kind: LinesKind) {
  if (hasPrice(kind) && lines.some(({ number, unit_price }) => !number || !(Number(unit_price) > 0)))
    return '数量和单价不能为0'
  if (kind === 'shift' && lines.some(({ number }) => !number)) return '调拨数量不能为0'
}

/** The lines whose quantity the user hasn't entered. */
export const untouchedIn = (lines: EditedLine[]) =>
  lines.filter(({ entered }) => entered?.number === undefined)

/**
 * How many items would lose their stock although nothing was entered for them: in a shelf's slot, and in a count
 * that hides the known stock, each quantity starts at 0.
 */
export const uncountedIn = (lines: EditedLine[]) =>
  untouchedIn(lines).filter(({ number, totalNumber }) => number !== totalNumber).length

export const totalOf = ({ number, unit_price }: EditedLine) =>
  count.multiplication(Number(unit_price), number)

/** A document's line in the service's format. */
export const sentLine = (line: EditedLine) => ({
  id: line.id,
  goods_id: line.goods_id,
  number: line.number,
  amount: totalOf(line),
  fee: Number(line.unit_price),
  supplier: line.supplier_id,
})
