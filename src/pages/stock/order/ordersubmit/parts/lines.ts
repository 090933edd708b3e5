import type { StockCategoryKey } from '@/lib/const/stock'
import type { StockOrderLine } from '@/types/stock'
import { count } from '@/utils/data'

/** A document's category, or what else lines are edited for: a slot of a shelf, the agreement with a supplier. */
export type LinesKind = StockCategoryKey | 'location' | 'supplierForm'

/** Money is in yuan. */
export interface EditedLine extends StockOrderLine {
  /** What is entered; `totalNumber` is what there is. */
  number: number
  totalNumber: number
  fee: number
  /** As it is typed. */
  unit_price: string | number
  supplier_id: string | number
}

/** What is bought, in purchase units, each item from a supplier of its own. */
export const isBought = (kind: LinesKind) => kind === 'buy' || kind === 'in'

/** Of these the price counts, too. */
const priced: LinesKind[] = ['buy', 'in', 'out', 'refund']
export const hasPrice = (kind: LinesKind) => priced.includes(kind)

/** Of these no more can go than there is. */
export const isLimited = (kind: LinesKind) => kind === 'shift' || kind === 'refund'

/** How a line begins. Who may see what there is counts on from there. */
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
    // Since it was entered, some may have gone; what was sold before it came in makes the stock negative.
    number: isLimited(kind) ? Math.max(Math.min(number, known), 0) : number,
  }
}

/** What keeps the lines from being sent. */
export function faultOf(lines: EditedLine[], kind: LinesKind) {
  if (hasPrice(kind) && lines.some(({ number, unit_price }) => !number || !(Number(unit_price) > 0)))
    return '数量和单价不能为0'
  if (kind === 'shift' && lines.some(({ number }) => !number)) return '调拨数量不能为0'
}

/** Nobody has entered how many there are. */
export const untouchedIn = (lines: EditedLine[]) =>
  lines.filter(({ entered }) => entered?.number === undefined)

/** A blind count begins at 0, as do the items of a slot: how many would be left without stock though nobody has said so. */
export const uncountedIn = (lines: EditedLine[]) =>
  untouchedIn(lines).filter(({ number, totalNumber }) => number !== totalNumber).length

export const totalOf = ({ number, unit_price }: EditedLine) =>
  count.multiplication(Number(unit_price), number)

/** A document's line, as the service takes it. */
export const sentLine = (line: EditedLine) => ({
  id: line.id,
  goods_id: line.goods_id,
  number: line.number,
  amount: totalOf(line),
  fee: Number(line.unit_price),
  supplier: line.supplier_id,
})
