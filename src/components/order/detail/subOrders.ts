import { reactive } from 'vue'
import type { OrderDetail } from '@/types/orderDetail'

/** The orders that a merged one bundles, by their ids. What is written into them shows, as in the order itself. */
export const subOrders = ({ group_list }: Pick<OrderDetail, 'group_list'>): Record<string, OrderDetail> =>
  reactive(group_list ?? {})
