/** Names the function in `useOrderBatch` that a button of the batch bar runs. */
export type BatchCallback =
  | 'batchConfirm'
  | 'batchOrder'
  | 'againDelivery'
  | 'printTicket'
  | 'ignoreDelivery'
  | 'cancelDelivery'
  | 'batchAddTips'
  | 'batchDining'

export interface BatchAction {
  flag: string
  text: string
  callback: BatchCallback
  /** Access id that the account needs; 0 for none. */
  access: number
}

const DISPATCH = 4
const IGNORE = 64

type Row = [
  flag: string,
  text: string,
  callback: BatchCallback,
  isFor: (tab: string) => boolean,
  access?: number,
]

const on =
  (...tabs: string[]) =>
  (tab: string) =>
    tabs.includes(tab)

const actions: Row[] = [
  ['BATCH_CONFIRM', '批量确认', 'batchConfirm', on('created')],
  ['BATCH_ORDER', '批量发单', 'batchOrder', on('confirm'), DISPATCH],
  ['AGAIN_DELIVERY', '再次配送', 'againDelivery', on('delivery', 'expect'), DISPATCH],
  ['PRINT_TICKET', '打印小票', 'printTicket', on('created')],
  ['IGNORE_DELIVERY', '忽略配送', 'ignoreDelivery', on('confirm', 'expect'), IGNORE],
  ['CANCEL_DELIVERY', '取消配送', 'cancelDelivery', on('pickup', 'delivering', 'delivery')],
  ['BATCH_ADD_TIPS', '添加小费', 'batchAddTips', on('delivery')],
  ['BATCH_DINING', '批量出餐', 'batchDining', (tab) => !on('created', 'delivery')(tab)],
]

/** What can be done with several orders of a tab at once. */
export const getOptions = (tab: string): BatchAction[] =>
  actions
    .filter(([, , , isFor]) => isFor(tab))
    .map(([flag, text, callback, , access = 0]) => ({ flag, text, callback, access }))
