import type { OrderFormRecord } from '@/types/orderForm'

/** What "/order/getEditDetail/" tells of an order. The real data come beside masked ones. */
export type EditedOrder = Partial<
  OrderFormRecord & {
    status: string
    is_group: number
    unencrypted_phone: string
    unencrypted_phone_extend: string
    unencrypted_map_address: string
    unencrypted_address: string
  }
>
