import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { openOrderMore } from '@/components/delivery/records/openOrderMore'
import { plainText } from '@/components/kit/markup'
import { pageInput } from '@/composables/pageInput'
import { usePrinter } from '@/components/printer/usePrinter'
import type { Order } from '@/types/order'
import { $loading, $toast } from '@/utils/toast'
import { changeOrder } from '@/components/order/changeOrder'
import type { OrderCard } from './useOrderCard'
import { useOrderContact } from '@/components/order/contact/useOrderContact'
import { useOrderEvidence } from '@/components/order/photos/useOrderEvidence'

/** What every order card can do. */
export function useCardBasics(card: OrderCard) {
  const router = useRouter()
  const { coryText, callPhoneWithOrder, checkOrderGoods } = useOrderContact()
  const { checkImg } = useOrderEvidence()
  const { printerCard } = usePrinter()

  /** Asks the order's own back end about the order. */
  async function ask<T>(path: string, name: 'id' | 'order_id' = 'id') {
    const { baseUrl, orderId } = orderRoot(card.item.id)
    return (await $api.call<T>(baseUrl + path, { [name]: orderId }, 'get')).data
  }

  /** Shows the details that a path answers with. */
  async function openMore(type: string, path: string) {
    const load = () => ask(path)
    void openOrderMore({ type, data: await load(), load })
  }

  /** Covers the screen until what a tap opens is there. */
  async function underMask<T>(load: () => Promise<T>) {
    $loading.open()
    try {
      return await load()
    } finally {
      $loading.close()
    }
  }

  /** Changes the order on its back end and says so. Answers whether that was done. */
  async function submit(path: string, fields: object, text: string) {
    const order = card.item
    const { baseUrl, orderId: id } = orderRoot(order.id)
    const isDone = await changeOrder(order.id, () => $api.call(baseUrl + path, { id, ...fields }))
    if (!isDone) return false
    $toast(text)
    return true
  }

  /** Asks whether the order has an album for the photo sheet. Photos of all orders are on the main back end. */
  async function loadAlbum(order: Order) {
    const query = { order_id: orderRoot(order.id).orderId }
    const { data } = await $api.call<Partial<Order>>('/order/getOrderMedia/', query, 'get')
    order.show_system_album = data?.show_system_album
    order.system_album_id = data?.system_album_id
  }

  return {
    ask,
    submit,
    openMore,
    underMask,
    loadAlbum,

    orderDetail() {
      const { item, entry, orderInfo, parentName: page } = card
      return router.push(pageInput('orderDetail', { orderId: item.id, entry, orderInfo, page }))
    },
    openLocation: () => router.push(pageInput('orderMap', { orderId: card.item.id })),
    openGoods: () => checkOrderGoods(card.item),
    openDeliveries: (type: string) => underMask(() => openMore(type, '/delivery/list/')),
    openCancel: () => openMore('cancel', '/cancel/detail/'),
    copyText: (text: string) => coryText(plainText(text)),
    printCard: () => printerCard(card.item),
    callCustomer: (scene?: string) => callPhoneWithOrder({ order: card.item, scene }),
    checkImg: () => checkImg(card.item),
  }
}

export type CardBasics = ReturnType<typeof useCardBasics>
