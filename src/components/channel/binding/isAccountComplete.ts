import type { AccountForm } from '@/types/channel'
import { $toast } from '@/utils/toast'

/** Whether account and shop are filled in. If not, a toast says what is missing. */
export function isAccountComplete({ account_id, shop_id }: AccountForm) {
  if (!account_id) $toast('请输入账户ID')
  else if (!shop_id) $toast('请输入门店ID')
  return !!(account_id && shop_id)
}
