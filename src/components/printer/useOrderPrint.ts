import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useInitStore } from '@/store/modules/init'
import type { OrderDetail } from '@/types/orderDetail'
import { $confirmNew } from '@/utils/dialog'
import { $toast } from '@/utils/toast'
import { printOnce } from './printOnce'

const ended = ['cancel', 'done', 'delete']

/** Values of the merchant's setting for printing orders that have ended; any other value prints at once. */
const NEVER = 0
const ASK = 2

/** Printing from an order's page. */
export function useOrderPrint() {
  const init = useInitStore()

  /** Resolves if the order may be printed now. Rejects after the user was told why not, or has said no. */
  async function isPrintConfirm({ status }: Pick<OrderDetail, 'status'>) {
    if (!ended.includes(status)) return
    const choice = Number(init.getPrint.order_print_confirm ?? 1)
    if (choice === NEVER) {
      $toast('当前订单状态已设置不打印')
      throw 'close'
    }
    if (choice === ASK) await $confirmNew({ title: '当前订单已结束，是否继续打印？', titleAlign: 'center' })
  }

  /** Has the service print the labels of the order's goods. */
  async function printLabels(order: Pick<OrderDetail, 'id' | 'status' | 'label_print_count'>) {
    const { baseUrl, orderId: id } = orderRoot(order.id)
    await printOnce(order.id, '标签', async () => {
      await isPrintConfirm(order)
      $toast('开始打印标签')
      await $api.call(`${baseUrl}/printer/shoplabelList/`, { id })
      $toast('成功发送打印任务')
      order.label_print_count = Number(order.label_print_count ?? 0) + 1
    })
  }

  return { isPrintConfirm, printLabels }
}
