import { holdOrder, isUnderWay, nameOrders } from '@/components/order/changeOrder'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { escapeText } from '@/utils/markup'

type Paper = '贺卡' | '标签'
const keyOf = (order: string, paper: Paper) => `${paper} ${order}`

/** Whether an order's greeting card or labels are being printed: a user who left the page could print them again. */
export const isPrinting = (order: string, paper: Paper) => isUnderWay(keyOf(order, paper))

/** Prints an order's greeting card or labels. Without an answer staff are told to check the printer before a retry. */
export const printOnce = (order: string, paper: Paper, print: () => Promise<unknown>) =>
  sendOrWarn(
    () => holdOrder(keyOf(order, paper), print),
    `${escapeText(nameOrders([order]))}${paper}是否已打印`,
  )
