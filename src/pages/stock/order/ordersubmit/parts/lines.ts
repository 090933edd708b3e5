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
  unit_price: number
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
    unit_price: 0,
    supplier_id: line.supplier_id || '0',
    ...line.entered,
    // Since it was entered, some may have gone.
    number: isLimited(kind) ? Math.min(number, known) : number,
  }
}

/** What keeps the lines from being sent. */
export function faultOf(lines: EditedLine[], kind: LinesKind) {
  if (hasPrice(kind) && lines.some(({ number, unit_price }) => !number || !unit_price))
    return '数量和单价不能为0'
  if (kind === 'shift' && lines.some(({ number }) => !number)) return '调拨数量不能为0'
}

/** A blind count begins at 0: how many items would be left without stock because nobody has counted them. */
export const uncountedIn = (lines: EditedLine[]) =>
  lines.filter(({ entered, number, totalNumber }) => entered?.number === undefined && number !== totalNumber)
    .length

export const totalOf = ({ number, unit_price }: EditedLine) => count.multiplication(unit_price, number)

/** A document's line, as the service takes it. */
export const sentLine = (line: EditedLine) => ({
  id: line.id,
  goods_id: line.goods_id,
  number: line.number,
  amount: totalOf(line),
  fee: line.unit_price,
  supplier: line.supplier_id,
})
