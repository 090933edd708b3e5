import type { Order } from '@/types/order'

export const seedOrders = (): Order[] => []
