/*
 * Runs the activation of a courier company from the consent dialog to the final message, with the
 * API replaced. The wallet's balance decides between the success toast and the dialog about
 * missing money, and a failed balance request counts as an empty wallet.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { dialogs, endDialogs } from '@/utils/dialog'
import { service } from '@/utils/service'
import { $toast, toast } from '@/utils/toast'
import { useOrderFinish } from './useOrderFinish'

/** Opens 达达秒送 for a shop whose merchant has this balance, and returns what the user is told. */
async function open(balance: string | undefined) {
  // Toast and dialogs are shared by all cases, so a toast left from the previous one would be
  // heard as this one's answer.
  $toast.close()
  const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
    if (path !== '/service/juhe/') return { data: { logistic_id: 7 } }
    // Only the balance request fails; the activation before it has succeeded.
    if (balance === undefined) throw {}
    return { data: { balance } }
  })
  service.setLoginInfo({ isComplyAgreement: true })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const provider = { tag: 'dada', name: '达达秒送', type: 4 }
  // The composable needs the app's router, so it is called inside `setup`, which then returns an
  // empty render function.
  const app = createApp({ setup: () => (useOrderFinish().openJuhe(provider, 302), () => null) })
  app.use(createPinia()).use(router).mount(document.createElement('div'))
  // The last button confirms. The agreement was accepted above, so the activation starts directly.
  dialogs[0]!.buttons.at(-1)!.tap()
  const heard = () => toast.value?.text ?? dialogs[0]?.title
  await vi.waitFor(() => expect(heard()).toMatch(/余额不足|开通成功/))
  const told = heard()
  // The provider's record must be updated even when money is missing, because it is written before
  // the balance is asked for.
  expect(provider).toMatchObject({ type: 1, id: 7 })
  endDialogs()
  app.unmount()
  call.mockRestore()
  return told
}

test.each([
  ['0.00', '聚合配送余额不足'],
  [undefined, '聚合配送余额不足'],
  ['1596.70', '达达秒送聚合送开通成功'],
])('with a balance of %s the new courier company says %s', async (balance, told) =>
  expect(await open(balance)).toBe(told),
)
