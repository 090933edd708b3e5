import { useRouter } from 'vue-router'
import { $api, isUnanswered, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { nameOrders } from '@/components/order/changeOrder'
import { usePrinterStore } from '@/store/modules/printer'
import { useAppStore } from '@/store/modules/app'
import { onMerchantEnd } from '@/store/merchant'
import type { GreetingCardItem, PrintTarget } from '@/types/printer'
import { level, tokens } from '@/styles/tokens'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { onThisPage, onThisView, whileHere } from '@/utils/layers'
import { openSheet, Popup } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import { pageInput } from '@/composables/pageInput'
import { holdPrint, isPrinting } from './printOnce'

/** Error code: the merchant can't print greeting cards yet, and has to begin in the card settings. */
const NO_CARD_PRINTER = 6005

interface CardToShow {
  /** The order id as the client writes it: with "e" for the second back end. */
  id?: string
  shop_id?: number | string
  data?: GreetingCardItem[]
  mode: 'setting' | 'print'
  draggable?: boolean
}

const keyOf = ({ module, id }: PrintTarget) => `${module} ${id}`
/** By order, the printers that failed in the last try. */
const failed = new Map<string, string[]>()
onMerchantEnd(() => failed.clear())

/** Asks which of several printers are to print. At first those are ticked that failed the last time, or else all. */
const choosePrintMode = (targets: PrintTarget[], order: string) =>
  openSheet<PrintTarget[]>((sheet) => {
    const left = targets.filter((target) => failed.get(order)?.includes(keyOf(target)))
    let chosen = left.length ? left : targets
    const confirm = () => (chosen.length ? sheet.answer(chosen) : $toast('请选择打印方式'))
    return {
      title: '选择打印机',
      component: () => import('./PrintSelect.vue'),
      options: {
        modes: targets,
        chosen,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '打印', class: 'primary', cb: confirm },
        ],
      },
      events: { select: (ticked: PrintTarget[]) => void (chosen = ticked) },
      showFooter: true,
      zIndex: level.preview,
    }
  })

/** Prints an order's ticket or its greeting card. */
export function usePrinter() {
  const router = useRouter()
  const printer = usePrinterStore()
  const app = useAppStore()

  /** The request for each kind of printer. The service may know more kinds, which are skipped. */
  const send: Record<string, typeof printer.print> = { wifi: printer.print, box: printer.cloudBoxPrint }

  /** The user has to confirm a second copy, unless there are several printers to choose from. */
  async function printTicket(order: Pick<Order, 'id' | 'print_num'>) {
    const begin = () => $toast('开始打印小票')
    begin()
    const isRepeated = Number(order.print_num) > 0
    const isHere = onThisPage()
    const targets = await printer.shopPrinterList(order.id)
    if (!targets.length) return $toast('尚未绑定打印机')
    let chosen = targets
    if (targets.length > 1 || isRepeated) {
      if (!isHere()) throw { message: `${nameOrders([order.id])}小票未打印` } satisfies Failure
      $toast.close()
      if (targets.length > 1) chosen = await choosePrintMode(targets, order.id)
      else await $confirmNew({ title: '该订单已打印，是否重复打印？', titleAlign: 'center' })
      begin()
    }
    const printers = chosen.filter(({ module }) => send[module])
    const results = await Promise.allSettled(
      printers.map(({ id, module }) => send[module]!({ id: order.id, printer_id: id })),
    )
    const failures = results.flatMap((result, at) =>
      result.status === 'rejected' ? { target: printers[at]!, failure: result.reason as Failure } : [],
    )
    // The copies are counted here too, so that the user must confirm a second one even before the list reloads.
    // Without an answer a copy may have been printed as well.
    if (failures.length < results.length || failures.some(({ failure }) => isUnanswered(failure)))
      order.print_num = Number(order.print_num ?? 0) + 1
    tellFailures(order.id, failures)
  }

  /** Names the printers that have failed, and has the next try begin with them. */
  function tellFailures(order: string, failures: { target: PrintTarget; failure: Failure }[]) {
    failed.set(
      order,
      failures.map(({ target }) => keyOf(target)),
    )
    // A line that fails isn't the printer's fault.
    const texts = failures.map(({ target, failure }) =>
      failure.isUnsent || isUnanswered(failure)
        ? failure.message
        : `${target.title}：${failure.message ?? '打印失败'}`,
    )
    showFailure({ message: [...new Set(texts)].filter(Boolean).join('\n') })
  }

  /** Prints the ticket, after the question `ask` if there is one. A further tap meanwhile is told to wait. */
  const printerPrint = (order: Pick<Order, 'id' | 'print_num'>, ask?: () => Promise<unknown>) =>
    holdPrint(order.id, '小票', async () => {
      if (ask) await ask()
      await printTicket(order)
    })

  /** Opens the greeting card editor: for the layout alone, or with an order's texts. */
  function printerCardPreview({ id, shop_id, data, mode, draggable }: CardToShow) {
    // On a tablet the editor's page is no wider than other pages.
    const width = Math.min(app.clientInfo.resolutionWidth, Number.parseInt(tokens['content-w']))
    const popup = Popup.new({
      component: () => import('./card/CardPreview.vue'),
      options: {
        orderId: id,
        shopId: shop_id,
        data: listOf(data),
        mode,
        draggable,
        clientInfo: { width: width - 20 },
      },
      events: { close: () => popup.destroy() },
      position: 'right',
      zIndex: level.preview,
    })
    popup.show()
  }

  /** Opens the order's greeting card, to be arranged and printed. */
  async function printerCard({ id, shop_id }: Pick<Order, 'id' | 'shop_id'>) {
    if (isPrinting(id, '贺卡')) return
    const { baseUrl, orderId } = orderRoot(id)
    const ask = () => $api.call<GreetingCardItem[]>(`${baseUrl}/order/printcard/`, { id: orderId })
    const isHere = onThisView()
    try {
      const { data } = await whileHere(underMask(ask))
      printerCardPreview({ id, shop_id, data, mode: 'print', draggable: true })
    } catch (error) {
      if (Number((error as Failure).errno) !== NO_CARD_PRINTER || !isHere()) return showFailure(error)
      void router.push(pageInput('printerCard', { flag: 'card' }))
    }
  }

  return { printerPrint, printerCard, printerCardPreview }
}
