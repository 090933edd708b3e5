import { createPinia, setActivePinia } from 'pinia'
import { $api } from '@/api'
import { platform } from '@/platform'
import { memoryDatabase } from '@/platform/memoryDatabase'
import { resetMerchant, startSession, type SignInReply } from '@/store/session'
import { startDemo } from './testing'

export const memory = await memoryDatabase()

/** Signs in as the login page does, because the chats on a phone belong to an account. */
export async function signInToChats(username = 'demo') {
  const { data } = await $api.call<SignInReply>('/login/in/', { username, password: 'demo123' })
  startSession(data)
}

/** For unit tests: a new demo service, and a phone that has no data yet. */
export async function startChats() {
  // Ends what the previous test has left running.
  resetMerchant()
  memory.clear()
  platform.database = memory
  window.localStorage.clear()
  setActivePinia(createPinia())
  const world = await startDemo()
  await signInToChats()
  return world
}
