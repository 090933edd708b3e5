import { holdOrder, isUnderWay, nameOrders } from '@/components/order/changeOrder'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { escapeText } from '@/utils/markup'
import { $toast } from '@/utils/toast'

type Paper = '小票' | '标签' | '贺卡'
const keyOf = (order: string, paper: Paper) => `${paper} ${order}`

/** Whether this paper is being printed for an order. If so, the user is told that the first tap was heard. */
export function isPrinting(order: string, paper: Paper) {
  const isBusy = isUnderWay(keyOf(order, paper))
  if (isBusy) $toast(`${paper}正在打印，请稍候`)
  return isBusy
}

/**
 * Prints a paper of an order, unless it is being printed already: a user who left the page could tap again. Locks only
 * the printing, not the order: staff often accept it before the printers have answered.
 */
export async function holdPrint(order: string, paper: Paper, print: () => Promise<unknown>) {
  if (isPrinting(order, paper)) throw 'close'
  await holdOrder(keyOf(order, paper), print)
}

/** Prints an order's greeting card or labels. Without an answer staff are told to check the printer before a retry. */
export const printOnce = (order: string, paper: Paper, print: () => Promise<unknown>) =>
  sendOrWarn(() => holdPrint(order, paper, print), `${escapeText(nameOrders([order]))}${paper}是否已打印`)
