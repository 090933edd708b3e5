import type { AccountInfo } from '@/types/account'

/** Whether an account may use what the access id unlocks. Id 0 asks for nothing; role 1 passes always. */
export function hasAccess(account: AccountInfo, id: number | string) {
  if (!Number(id) || Number(account.type) === 1) return true
  const unlocked = String(account.access ?? '').split(',')
  return unlocked.includes(String(id))
}
