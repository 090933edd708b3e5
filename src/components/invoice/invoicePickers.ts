import { pickOne } from '@/composables/pickers'
import { level } from '@/styles/tokens'
import type { InvoiceChoice } from '@/types/invoice'

/** Lets the user pick one of the options in `listData`, and resolves to its `value`. */
export async function invoicePickers(question: {
  title: string
  listData: InvoiceChoice[]
  /** The current value, as a number or as text; an empty text stands for 0. */
  popVal?: string | number
}) {
  const { title, listData, popVal = '' } = question
  const { key } = await pickOne({
    title,
    itemData: listData.map((entry) => entry.title),
    value: listData.findIndex(({ value }) => Number(value) === Number(popVal)),
    zIndex: level.drawer,
  })
  return listData[Number(key)]!.value
}
