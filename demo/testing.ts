import { vi } from 'vitest'
import { $api } from '@/api'
import { DAL } from '@/api/DAL'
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

/** The next call whose path ends like this is carried out, but its reply is lost. */
export function loseAnswer(end: string) {
  const { call } = DAL
  const line = vi.spyOn(DAL, 'call').mockImplementation(async (path, ...rest) => {
    const reply = await call(path, ...rest)
    if (!path?.endsWith(end)) return reply
    line.mockRestore()
    throw { message: '网络开小差' }
  })
}
