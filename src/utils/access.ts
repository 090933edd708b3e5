import type { AccountInfo } from '@/types/account'

/** The super administrator, who may do everything. */
export const isSuperAdmin = ({ type }: AccountInfo) => Number(type) === 1

/** Whether an account may use what the access id unlocks. Id 0 asks for nothing. */
export function hasAccess(account: AccountInfo, id: number | string) {
  if (!Number(id) || isSuperAdmin(account)) return true
  const unlocked = String(account.access ?? '').split(',')
  return unlocked.includes(String(id))
}
