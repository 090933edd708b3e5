import type { AuthMode, LogisticEntry } from '@/types/logistic'
import type { LogisticHost } from '../host'

/** Opens an account with a provider for a merchant who has none yet. */
export function useAccountRegister(_host: LogisticHost) {
  async function authWithRegister(_mode: AuthMode, _logistic: LogisticEntry): Promise<void> {}

  return { authWithRegister }
}
