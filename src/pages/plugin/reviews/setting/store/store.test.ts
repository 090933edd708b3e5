/*
 * Mounts the page of the shops and works it like a user, by clicking buttons found by their text.
 * `DAL.call` is mocked with a tiny service: a switch request puts its ids into `on`, and the next
 * read of the settings builds the groups from it, so a change shows on the page after the shops
 * are read again. `refusal`, once set, answers the switch requests instead.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import { eventBus } from '@/utils/eventBus'
import { $toast, toast } from '@/utils/toast'
import Store from './index.vue'

const shop = (id: number, auto_reply = 0) => ({ id, name: `${id}号店`, auto_reply })
/** Ids of the shops whose reviews the service answers by itself. */
let on: number[]
let refusal: object | undefined
const groups = () => ({
  eleme: { name: 'A', number: 3, list: [11, 12, 13].map((id) => shop(id, Number(on.includes(id)))) },
  weimob: { name: 'B', number: 1, list: [shop(21)] },
  other: { name: 'C', number: 0 },
})
const call = vi.spyOn(DAL, 'call').mockImplementation(async (path = '', fields) => {
  if (path === '/reviews/setting/') return { errno: 1, data: groups() }
  if (refusal) return refusal
  // The `status` plays no part here: whatever ids are sent count as switched on.
  on = (fields as unknown as { ids: number[] }).ids
  return { errno: 1 }
})
const sent = () => call.mock.calls.filter(([path]) => path!.includes('Switch')).map(([, fields]) => fields)

/**
 * Shop buttons contain 开通 too, in 已开通 and 未开通, so the last match is taken to reach the action.
 */
const button = (text: string) =>
  [...document.querySelectorAll('button')].findLast(({ textContent }) => textContent.includes(text))
async function press(...texts: string[]) {
  for (const text of texts) {
    await vi.waitFor(() => expect(button(text)).toBeDefined())
    button(text)!.click()
  }
}
const shows = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text))
const isOn = (name: string) => vi.waitFor(() => expect(button(name)!.textContent).toContain('已开通'))
const says = (text: string) => vi.waitFor(() => expect(toast.value?.text).toBe(text))

let app: App
beforeEach(async () => {
  on = []
  refusal = undefined
  // Empties the list of calls but keeps the mocked answers.
  call.mockClear()
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: Store }] })
  await router.push('/')
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
  await shows('A (3)')
})
afterEach(() => app.unmount())

test('only the ticked shops of the tab on show are switched, and begin anew without ticks', async () => {
  // Shop 11 stays ticked while tab B is on show, where 21 alone counts; back on A, 11 and 12 make
  // two.
  await press('11号店', 'B (1)', '21号店')
  await shows('已选择1个店铺')
  await press('A (3)', '12号店')
  await shows('已选择2个店铺')
  // Pressed twice in a row, yet one request goes out.
  await press('开通', '开通')
  await says('开通成功')
  await shows('已选择0个店铺')
  expect(sent()).toEqual([{ status: 1, ids: [11, 12] }])
  await isOn('12号店')
  expect(button('13号店')!.textContent).toContain('未开通')

  await press('B (1)')
  await shows('21号店')
  // The toast of the last success isn't replaced by the one about missing ticks.
  await press('关闭')
  await says('开通成功')
  $toast.close()
  await press('关闭')
  await says('请选择要关闭的店铺')
  expect(sent()).toHaveLength(1)
})

test('after a refusal the ticks remain, and the shops are read again', async () => {
  await press('13号店', '全选')
  await shows('已选择3个店铺')
  refusal = { errno: 2, message: '店铺已解绑' }
  // Another phone has switched shop 12 on meanwhile.
  on = [12]
  await press('关闭')
  await says('店铺已解绑')
  // `on` was changed without the page knowing, so this state proves a new read.
  await isOn('12号店')
  await shows('已选择3个店铺')
})

test('what is ticked while others are being switched stays ticked', async () => {
  await press('11号店')
  await shows('已选择1个店铺')
  // Shop 13 is tapped right after the switch, so it isn't among the ids sent and must survive the
  // clearing of the ticks.
  await press('开通', '13号店')
  await says('开通成功')
  await isOn('11号店')
  await shows('已选择1个店铺')
  expect(button('13号店')!.getAttribute('aria-checked')).toBe('true')
})

test('a tab without shops says so; each binding reads the shops again', async () => {
  await press('C (0)')
  await shows('暂无数据')
  // Two rounds show that the page still listens after the first event.
  for (const id of [11, 12]) {
    on = [id]
    eventBus.$emit('channelBindSuccess')
    await press('A (3)')
    await isOn(`${id}号店`)
  }
})
