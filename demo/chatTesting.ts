import { createPinia, setActivePinia } from 'pinia'
import { $api } from '@/api'
import { platform } from '@/platform'
import { memoryDatabase } from '@/platform/memoryDatabase'
import { resetMerchant, startSession, type SignInReply } from '@/store/session'
import { startDemo } from './testing'

export const memory = await memoryDatabase()

/** As on the login page: the chats belong to an account. */
export async function signInToChats(username = 'demo') {
  const { data } = await $api.call<SignInReply>('/login/in/', { username, password: 'demo123' })
  startSession(data)
}

/** For unit tests: a service of their own, and a phone that has nothing yet. */
export async function startChats() {
  // What the former test has left under way ends here.
  resetMerchant()
  memory.clear()
  platform.database = memory
  window.localStorage.clear()
  setActivePinia(createPinia())
  const world = await startDemo()
  await signInToChats()
  return world
}
