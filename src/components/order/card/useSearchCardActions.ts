/*
 * Builds the handlers of one card by spreading the shared basic actions and then replacing or
 * adding some. Later keys win, so the spread has to come first. The handlers read `card.item` only
 * when they are called, so they act on the order that the card holds at that moment.
 */
import { above0, enableDining } from './orderFacts'
import { reportMeal } from './reportMeal'
import { useCardBasics } from './useCardBasics'
import { loadAlbum } from '@/components/order/actions/orderRequests'
import { openUploadImage } from '@/components/order/photos/useMediaImages'
import type { SeenRequest } from '@/components/order/answers/sameRequest'
import { useOrderAnswers, type ReasonList } from '@/components/order/answers/useOrderAnswers'
import type { OrderCard } from './useOrderCard'

/** The actions of a card in the search results and the monitoring lists. */
export function useSearchCardActions(card: OrderCard) {
  const basics = useCardBasics(card)
  const { agreeCancel, refuseCancel } = useOrderAnswers()

  return {
    ...basics,
    // Drops whatever the caller passes, such as a click event, so that the basic action runs
    // without arguments.
    callCustomer: () => basics.callCustomer(),
    printRemark: basics.printCard,
    openDelivery: () => basics.openDeliveries(card.item.status),

    /** Does nothing, without a message, if the meal was reported before or isn't due yet. */
    async diningOrder() {
      const { item } = card
      return !above0(item.meal_status) && enableDining(item) && reportMeal(item)
    },
    async setDeliveryPhotoImg() {
      const { item } = card
      const album = loadAlbum(item)
      // The upload opens without waiting for the album, whose promise is awaited only afterwards.
      if (item.media_btn_show) openUploadImage(item)
      await album
    },

    agreeCancel: (status: 1 | 3, seen: SeenRequest) => agreeCancel({ orderId: card.item.id, status, seen }),
    refuseCancel: (flag: ReasonList) => refuseCancel(card.item, flag),
  }
}

export type SearchCardActions = ReturnType<typeof useSearchCardActions>
