import { vi } from 'vitest'
import { $api } from '@/api'
import type { SignInReply } from '@/store/session'
import { service } from '@/utils/service'
import { createDemo } from './demo'
import { demoFetch } from './fetch'
import { createWorld } from './world'

export async function signIn(username = 'demo') {
  const { data } = await $api.call<SignInReply>('/login/in/', { username, password: 'demo123' })
  service.setAccountInfo({ token: data!.token })
}

/** For unit tests: the client's calls now reach a new demo service, signed in at the first merchant. */
export async function startDemo() {
  const world = createWorld()
  vi.stubGlobal('fetch', demoFetch(createDemo(world)))
  await signIn()
  return world
}
