/*
 * Binds the contact, photo, printer and request helpers to one card, so that its buttons needn't
 * pass the order. The actions that concern the order read `card.item` when they run, not when they
 * are made, so they use the record that the card shows by then.
 */
import { useRouter } from 'vue-router'
import { plainText } from '@/components/kit/markup'
import { pageInput } from '@/composables/pageInput'
import { usePrinter } from '@/components/printer/usePrinter'
import { openCancel, openDeliveries, submitOrder } from '@/components/order/actions/orderRequests'
import type { OrderCard } from './useOrderCard'
import { useOrderContact } from '@/components/order/contact/useOrderContact'
import { useOrderEvidence } from '@/components/order/photos/useOrderEvidence'

/** The actions that all order cards share. */
export function useCardBasics(card: OrderCard) {
  // `useRouter` injects, so these calls belong here, where the actions are made within the app's
  // context, and not in a function that a tap runs later.
  const router = useRouter()
  const { coryText, callPhoneWithOrder, checkOrderGoods } = useOrderContact()
  const { checkImg } = useOrderEvidence()
  const { printerCard } = usePrinter()

  return {
    submit: (path: string, fields: object, text: string, how?: { isAgreed: boolean }) =>
      submitOrder(card.item.id, path, fields, text, how),

    openLocation: () => router.push(pageInput('orderMap', { orderId: card.item.id })),
    openGoods: () => checkOrderGoods(card.item),
    openDeliveries: (type: string) => openDeliveries(card.item.id, type),
    openCancel: () => openCancel(card.item.id),
    copyText: (text: string) => coryText(plainText(text)),
    printCard: () => printerCard(card.item),
    callCustomer: (scene?: string) => callPhoneWithOrder({ order: card.item, scene }),
    checkImg: () => checkImg(card.item),
  }
}

export type CardBasics = ReturnType<typeof useCardBasics>
