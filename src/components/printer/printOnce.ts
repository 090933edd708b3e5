import { holdOrder, isUnderWay, nameOrders } from '@/components/order/changeOrder'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { escapeText } from '@/utils/markup'

type Paper = '贺卡' | '标签'
const keyOf = (order: string, paper: Paper) => `${paper} ${order}`

/** Whether an order's paper is on its way to the printer: who has left its page meanwhile may ask for it again. */
export const isPrinting = (order: string, paper: Paper) => isUnderWay(keyOf(order, paper))

/** Has paper of an order printed. Without an answer staff look at the printer before a second one comes out. */
export const printOnce = (order: string, paper: Paper, print: () => Promise<unknown>) =>
  sendOrWarn(
    () => holdOrder(keyOf(order, paper), print),
    `${escapeText(nameOrders([order]))}${paper}是否已打印`,
  )
