/*
 * Works the level sheet without rendering it: `changeLevel` opens it, and the test takes its
 * options and events from `popups` and calls them directly. The first request is refused and the
 * second accepted, so confirming twice shows that the choice survives a failure.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { ApiMake } from '@/api/make'
import { popups } from '@/utils/popup'
import { changeLevel } from './changeLevel'

const levels = [4, 5].map((id) => ({ id, name: `${id}级`, order_number: 0, amount: 0 }))
const call = vi.spyOn(ApiMake, 'callSign')

test.each([
  ['the level that is marked', 5, undefined, { account_id: 7, level_id: 5 }],
  ['the one that was tapped', '5', 4, { account_id: 7, level_id: 4 }],
  ['none for who has none', '', undefined, { account_id: 7 }],
])('confirmed is %s; a refusal leaves the choice open', async (_kind, level_id, tapped, sent) => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="app"></div>'
  call
    .mockReset()
    .mockRejectedValueOnce({ code: 400, message: '等级不存在' })
    .mockResolvedValue({ code: 200 })
  const change = changeLevel({ account_id: 7, account_name: 'a', real_name: 'b', level_id }, levels)
  const { options, events } = popups.at(-1)!.options
  if (tapped) events!.select!(levels.find(({ id }) => id === tapped) as never)

  const confirm = options!.buttons![1]!.cb!
  confirm()
  await vi.waitFor(() => expect(call).toHaveBeenCalledOnce())
  // Lets the promise callbacks of the refusal run, since a sheet closed by mistake would still
  // look open before them.
  await new Promise((resolve) => setTimeout(resolve))
  expect(popups.at(-1)!.isEnded).toBe(false)

  confirm()
  await change
  // JSON drops undefined properties, so this shows that no level is sent for someone without one.
  expect(JSON.parse(JSON.stringify(call.mock.lastCall![1]))).toEqual(sent)
})
