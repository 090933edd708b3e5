/*
 * Checks which online shop an order shows and is sent with, whether the shop list or the order
 * arrives first or both come together. `open()` mounts a bare app in place of the form, holds back
 * both answers and releases them as the case says. The tests then read the shop's name, or call
 * `settle()` and look at the record.
 */
import { createPinia } from 'pinia'
import { createApp, ref, watch } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { useOnlineShop } from './useOnlineShop'

const shops = [
  { value: 7, name: '滨江店' },
  { value: 8, name: '武林店' },
]

/** Opens the form for an order with this online shop, and waits for the answers, of which some come together. */
async function open(channel_id: number | string, answers: string[]) {
  let sendShops!: (reply: object) => void
  vi.spyOn($api, 'call').mockReturnValue(new Promise((resolve) => (sendShops = resolve)))
  const order = ref({})
  let shop!: ReturnType<typeof useOnlineShop>
  const setup = () => {
    watch(order, useOrderFormStore().takeFields)
    shop = useOnlineShop()
    return () => null
  }
  createApp({ setup }).use(createPinia()).mount(document.createElement('div'))
  for (const answer of answers) {
    // 'order and shops' matches both conditions, so both answers are there before the watcher has
    // run.
    if (answer.includes('shops')) sendShops({ data: shops })
    if (answer.includes('order')) order.value = { channel_id }
    await new Promise((resolve) => setTimeout(resolve))
  }
  return { order: useOrderFormStore().getForm, shop }
}

test.each([[['order', 'shops']], [['shops', 'order']], [['order and shops']]])(
  'an order without an online shop gets the first one, another keeps its own: %j',
  async (answers) => {
    expect((await open(0, answers)).shop.name.value).toBe('滨江店')
    // The order holds '8' as text and the list 8 as a number; the name is found because both are
    // compared as text.
    expect((await open('8', answers)).shop.name.value).toBe('武林店')
  },
)

test.each([
  ['the default', 0, 7],
  ['what a colleague has chosen meanwhile', 8, 8],
])('an order without an online shop is sent with %s', async (_, chosen, sent) => {
  const { order, shop } = await open(0, ['order', 'shops'])
  // Only what differs from the loaded order counts as the user's own change.
  expect(order.channel_id).toBe(0)
  order.channel_id = chosen
  shop.settle(order)
  expect(order.channel_id).toBe(sent)
})
