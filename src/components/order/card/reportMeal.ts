import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { useSettingStore } from '@/store/modules/setting'
import type { Order } from '@/types/order'
import { $toast } from '@/utils/toast'
import { changeOrder } from '@/components/order/changeOrder'

/** Tells the sales platform that the meal is ready or the goods picked. Resolves with whether that worked. */
export async function reportMeal(order: Order) {
  const { baseUrl, orderId: id } = orderRoot(order.id)
  const report = () => $api.call(`${baseUrl}/order/mealComplete/`, { id })
  if (!(await changeOrder(order.id, report))) return false
  $toast(`上报${useSettingStore().mealTypeText}成功`)
  Object.assign(order, { meal_status: 1, show_meal_confirm: 0 })
  return true
}
