import type { AccountForm } from '@/types/channel'
import { $toast } from '@/utils/toast'

/** Says what is missing of a platform account's shop. */
export function isAccountComplete({ account_id, shop_id }: AccountForm) {
  if (!account_id) $toast('请输入账户ID')
  else if (!shop_id) $toast('请输入门店ID')
  return !!(account_id && shop_id)
}
