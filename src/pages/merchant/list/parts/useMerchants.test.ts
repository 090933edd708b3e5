/*
 * Checks that pushes and the merchant on show agree after two overlapping switches, the first from
 * a page that was left. The replaced API call plays the service: it moves the pushes as soon as a
 * switch is asked for, but answers only when the test says so.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { changePage } from '@/utils/layers'
import { service } from '@/utils/service'
import type { ChainMerchant } from './MerchantRow.vue'
import { useMerchants } from './useMerchants'

test('who leaves a slow switch, comes back and switches again gets the pushes of the merchant on show', async () => {
  const pinia = createPinia()
  setActivePinia(pinia)
  service.setMerchantInfo({ id: '1001' })
  /** The merchant whose pushes the service sends to this phone. */
  let pushing = '1001'
  const answers: (() => void)[] = []
  vi.spyOn($api, 'call').mockImplementation((path) => {
    // Announcing the phone moves the pushes to the merchant that it shows at that moment.
    if (path === '/init/init/') pushing = String(service.getMerchantInfo().id)
    if (path !== '/login/switch/') return Promise.resolve({ data: {} } as never)
    pushing = '1002'
    const data = { token: 'new', accountInfo: { id: '2011' }, merchantInfo: { id: '1002' } }
    return new Promise((resolve) => answers.push(() => resolve({ data } as never)))
  })

  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  await router.push('/')
  function tapFlorist(visit: string) {
    // A new key makes this another visit, so the second tap leaves the first page while its answer
    // is pending.
    changePage({ key: visit, isBrowser: false })
    let merchants!: ReturnType<typeof useMerchants>
    const page = { setup: () => ((merchants = useMerchants(() => {})), () => null) }
    createApp(page).use(pinia).use(router).mount(document.createElement('div'))
    return merchants.loginSwitch({ merchant_id: 1002 } as ChainMerchant)
  }
  const taps = ['first', 'second'].map(tapFlorist)
  for (const [at, tap] of taps.entries()) {
    answers[at]!()
    await tap
    // The first answer changes no merchant, so the pushes must return to 1001; the second brings
    // both to 1002.
    expect(pushing).toBe(service.getMerchantInfo().id)
  }
  expect(pushing).toBe('1002')
})
