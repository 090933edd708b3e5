import { getCurrentInstance, onMounted, reactive, toRefs } from 'vue'
import { showFailure } from '@/api'
import type { Order } from '@/types/order'
import { onThisView } from '@/utils/layers'
import { afterPaint, throttle } from '@/utils/timing'
import { useCustomerInfo } from './useCustomerInfo'
import { useDetailEntry } from '@/components/order/detail/openDetail'
import type { Customer } from '@/components/order/contact/useOrderContact'

interface OrderCardProps {
  item: Order
  /** The tab under which the card stands, or the order's own status. */
  status: string
  /** Where the order's page is opened from: see `DetailInput`. */
  entry?: string
  /** Name of the page, for statistics. */
  parentName?: string
}

/** A card in the form that its actions need. */
export interface OrderCard extends OrderCardProps {
  /** The customer's unmasked data, once they were shown on this card. */
  orderInfo: Customer
}

/** The first card on the screen loads the code of the actions for all cards. */
let isWarm = false

/** Shared by all cards, so that a double tap opens only one thing. */
const tap = throttle((run: () => void) => run(), 500)

/**
 * The customer data of a card, and the way to run its actions: `act((to) => to.print())`. Their code loads
 * after the cards are drawn or with the first tap. Actions reject if the service refuses or the user cancels.
 */
export function useOrderCard<Actions>(
  props: OrderCardProps,
  load: () => Promise<(card: OrderCard) => Actions>,
) {
  const { app } = getCurrentInstance()!.appContext
  const { onSubtleOrderInfo: orderInfo, ...eye } = useCustomerInfo(() => props.item, {
    orderId: () => props.item.id,
    page: () => props.parentName ?? '',
  })

  let actions: Actions | undefined
  let isLoading = false

  async function getActions() {
    isLoading = true
    try {
      const use = await load().catch(() => {
        throw { message: '页面加载失败，请重试' }
      })
      const card = reactive({ ...toRefs(props), orderInfo }) as OrderCard
      return app.runWithContext(() => use(card))
    } finally {
      isLoading = false
    }
  }

  async function act(run: (to: Actions) => unknown) {
    if (isLoading) return
    try {
      actions ??= await getActions()
      await run(actions)
    } catch (error) {
      showFailure(error)
    }
  }

  /** For actions that open something: a double tap runs them only once, and code that comes late opens nothing. */
  const open = (run: (to: Actions) => unknown) =>
    tap(() => {
      const isHere = onThisView()
      void act((to) => isHere() && run(to))
    })

  onMounted(async () => {
    if (isWarm) return
    isWarm = true
    await afterPaint()
    load().catch(() => {})
  })

  const enter = useDetailEntry()
  const openDetail = () =>
    void enter(props.item, { entry: props.entry, page: props.parentName, orderInfo: orderInfo.value })

  return { ...eye, act, open, openDetail }
}
