import { reactive } from 'vue'
import type { OrderDetail } from '@/types/orderDetail'

/** The orders in a merged order, by id. They are reactive: what is written into their records shows at once. */
export const subOrders = ({ group_list }: Pick<OrderDetail, 'group_list'>): Record<string, OrderDetail> =>
  reactive(group_list ?? {})
