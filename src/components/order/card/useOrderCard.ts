import { getCurrentInstance, onMounted, reactive, toRefs } from 'vue'
import { showFailure } from '@/api'
import type { Order } from '@/types/order'
import { afterPaint, throttle } from '@/utils/timing'
import { useCustomerInfo } from './useCustomerInfo'
import { useDetailEntry } from '@/components/order/detail/openDetail'
import type { Customer } from '@/components/order/contact/useOrderContact'

interface OrderCardProps {
  item: Order
  /** The tab under which the card stands, or the order's own status. */
  status: string
  /** Where the detail page is opened from. */
  entry?: string
  /** Name of the page, for statistics. */
  parentName?: string
}

/** A card as its actions see it. */
export interface OrderCard extends OrderCardProps {
  /** The customer's real data, once they were shown here. */
  orderInfo: Customer
}

/** The first card on screen fetches the actions for all. */
let isWarm = false

/** One interval for all cards: a double tap opens one thing. */
const tap = throttle((run: () => void) => run(), 500)

/**
 * What a card knows beside its order, and the way to its actions: `act((to) => to.print())`. They load once the cards
 * are on screen, or with the first tap. An action rejects when the service refuses or the user turns back.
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

  /** For what opens or prints something. */
  const open = (run: (to: Actions) => unknown) => tap(() => void act(run))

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
