import type { AccountInfo } from '@/types/account'
import { hasAccess } from '@/utils/access'
import { refuse } from './reply'

/** Says no to a staff member who lacks what the access id unlocks. */
export function needAccess(account: AccountInfo, id: number) {
  if (!hasAccess(account, id)) throw refuse('您没有该操作的权限')
}
