import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { usePrinterStore, type PrintTarget } from '@/store/modules/printer'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { $createDialog } from '@/utils/dialog'
import { Popup } from '@/utils/popup'
import { throttle } from '@/utils/timing'
import { $toast } from '@/utils/toast'
import { pageInput } from '@/composables/pageInput'

/** No greeting card has been laid out yet. */
const NO_CARD_STYLE = 6005

/** Which of several targets print: all, until the user unticks some. */
function choosePrintMode(targets: PrintTarget[], print: (chosen: PrintTarget[]) => void) {
  let chosen = targets
  const confirm = throttle(() => {
    if (!chosen.length) return $toast('请选择打印方式')
    popup.destroy()
    print(chosen)
  }, 1000)
  const popup = Popup.new({
    component: () => import('./PrintSelect.vue'),
    options: {
      modes: targets,
      buttons: [
        { text: '取消', class: 'default', cb: () => popup.destroy() },
        { text: '打印', class: 'primary', cb: confirm },
      ],
    },
    events: { select: (ticked: PrintTarget[]) => void (chosen = ticked) },
    position: 'bottom',
    showHeader: true,
    title: '选择打印机',
    showClose: true,
    closeOnClickOverlay: true,
    showFooter: true,
    zIndex: level.preview,
  })
  popup.show()
}

/** Prints what belongs to an order. */
export function usePrinter() {
  const router = useRouter()
  const printer = usePrinterStore()

  function print(id: string, targets: PrintTarget[]) {
    for (const { id: printer_id, module } of targets) {
      const job = { id, printer_id }
      if (module === 'wifi') printer.print(job).catch(showFailure)
      if (module === 'box') printer.cloudBoxPrint(job).catch(showFailure)
    }
  }

  /** Prints the ticket; where one target prints at once, a second copy is asked for. */
  async function printerPrint({ id, print_num }: Pick<Order, 'id' | 'print_num'>) {
    try {
      const targets = await printer.shopPrinterList(id)
      if (!targets.length) return $toast('尚未绑定打印机')
      if (targets.length > 1) return choosePrintMode(targets, (chosen) => print(id, chosen))
      if (!(Number(print_num) > 0)) return print(id, targets)
      $createDialog({
        type: 'confirm',
        title: '该订单已打印，是否重复打印？',
        zIndex: level.dialog,
        onConfirm: () => print(id, targets),
      }).show()
    } catch (error) {
      showFailure(error)
    }
  }

  /** Lays out the order's greeting card for printing. */
  async function printerCard({ id, shop_id }: Pick<Order, 'id' | 'shop_id'>) {
    const { baseUrl, orderId } = orderRoot(id)
    try {
      const { data } = await $api.call<object[]>(`${baseUrl}/order/printcard/`, { id: orderId })
      void router.push(pageInput('printerCard', { orderId: id, shopId: shop_id, data }))
    } catch (error) {
      if (Number((error as Failure).errno) !== NO_CARD_STYLE) return showFailure(error)
      void router.push(pageInput('printerCard', { flag: 'card' }))
    }
  }

  return { printerPrint, printerCard }
}
