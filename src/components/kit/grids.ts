/** A cell of the grid. All fields that the service sends with an entry are emitted with the choice. */
export interface GridEntry {
  name?: string
  value?: number | string
  /** "customer" and "input" both mark the cell in which the user types a value. */
  type?: string
  input_placeholder?: string
  [field: string]: unknown
}

/**
 * The selected entry. For minutes before an order's time, `timeType` can list the times to choose from, such as
 * 期望送达时间; `typeVal` is the chosen one.
 */
export interface GridChoice extends GridEntry {
  timeType?: { val: number; title: string }[]
  typeVal?: number | string
}

const presets = (values: number[], placeholder: string, none?: string): GridEntry[] => [
  ...(none ? [{ name: none, value: 0 }] : []),
  ...values.map((value) => ({ name: String(value), value })),
  { name: '', value: '', type: 'customer', input_placeholder: placeholder },
]

const grids = new Map([
  ['add_tip', presets([1, 2, 3, 4, 5, 10, 15], '其他金额', '不加')],
  ['tip', presets([1, 2, 3, 4, 5, 6, 10, 15], '其他金额')],
  ['recharge', presets([100, 200, 500, 1000, 2000, 5000, 10000, 20000], '其他金额')],
  ['time', presets([1, 2, 3, 4, 5, 6, 10, 15], '其他时间')],
  ['subscribe_time', presets([20, 25, 30, 35, 40, 45, 60], '其他时间', '系统建议')],
  ['max_price', presets([100, 200, 300, 400, 500], '其他金额')],
])

/** The built-in grid of a type. For other types it is empty, and the entries come in `options`. */
export const gridOf = (type: string) => grids.get(type) ?? []

export const isTyped = (entry: GridEntry) => entry.type === 'customer' || entry.type === 'input'

const hasValue = ({ value }: GridEntry) => Number(value ?? 0) !== 0

/** The selected cell: a preset, or else the cell to type. Presets without a value are found by name. */
export function chosenOf(entries: GridEntry[], choice: GridChoice) {
  const typed = entries.find(isTyped)
  if (isTyped(choice)) return typed
  const isChosen = (entry: GridEntry) =>
    hasValue(entry) ? String(entry.value) === String(choice.value) : entry.name === choice.name
  return entries.find((entry) => entry !== typed && isChosen(entry)) ?? (hasValue(choice) ? typed : undefined)
}
