import type { AccountInfo } from '@/types/account'

/** The super administrator, who may do everything. */
export const isSuperAdmin = ({ type }: AccountInfo) => Number(type) === 1

/** Whether an account has the right with this id. Id 0 means that no right is needed. */
export function hasAccess(account: AccountInfo, id: number | string) {
  if (!Number(id) || isSuperAdmin(account)) return true
  const unlocked = String(account.access ?? '').split(',')
  return unlocked.includes(String(id))
}
