/*
 * Mounts the card with two orders of a merged order and goes through a tab click, a replacement of
 * the group data and a second mount. The parent passes `groupData.value` anew on each render, so
 * assigning the ref is what delivers the news.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import type { OrderDetail } from '@/types/orderDetail'
import GroupListCard from './GroupListCard.vue'

vi.mock('./OrderSections.vue', () => ({
  default: { props: ['order'], render: ({ order }: { order: OrderDetail }) => h('p', order.real_name) },
}))

const order = (id: string, sn: string, real_name: string) => ({ id, sn, real_name }) as OrderDetail

test('a merged order shows one of its orders, and follows news of it under the same tab', async () => {
  const groupData = ref<Record<string, OrderDetail>>({
    21: order('21', '8', '周女士'),
    22: order('e22', '9', '李先生'),
  })
  const onChangeSn = vi.fn()
  const root = document.createElement('div')
  const item = order('20', '8', '')
  createApp({
    render: () => h(GroupListCard, { item, groupData: groupData.value, onChangeSn }),
  }).mount(root)
  const tabs = () => [...root.querySelectorAll<HTMLElement>('[role=tab]')]
  expect(tabs().map(({ textContent }) => textContent)).toEqual(['# 8', '# 9'])

  tabs()[1]!.click()
  await nextTick()
  expect(root.querySelector('p')!.textContent).toBe('李先生')
  // Integer keys are iterated in ascending order, so 20 comes before 21 and 22 and the chosen
  // order moves from the second tab to the third. The choice has to follow the order, not the
  // tab's position.
  groupData.value = { 20: order('20', '7', '新'), 21: groupData.value[21]!, 22: order('e22', '9', '李女士') }
  await nextTick()
  expect(root.querySelector('p')!.textContent).toBe('李女士')
  expect(tabs()[2]!.getAttribute('aria-selected')).toBe('true')
  // The new data must not report the choice a second time.
  expect(onChangeSn.mock.calls).toEqual([['21'], ['e22']])

  // After a look at another page, such as the order form, the page is built again.
  createApp({ render: () => h(GroupListCard, { item, groupData: groupData.value }) }).mount(root)
  // No tab is clicked in this second app, so the earlier choice of e22 must outlive the component.
  expect(root.querySelector('p')!.textContent).toBe('李女士')
})
