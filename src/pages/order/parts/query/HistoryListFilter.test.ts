/*
 * Mounts the filter bar on an element outside the page and drives it by clicking buttons found by
 * their text. `open` builds the reactive filters and groups that the bar works on, and a spy for
 * its `selected` event. `choose` then clicks, and `bar` reads the texts to compare.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick, reactive } from 'vue'
import type { FilterMap, QueryFilters } from '@/types/orderQuery'
import HistoryListFilter from './HistoryListFilter.vue'

function open() {
  const filters = reactive({
    filter_type: 'all',
    filter_channel: 'all',
    date_type: 'order_date',
    filter_logistic: 'all',
  }) as QueryFilters
  const all = { name: '全部', value: 'all' }
  const filterMap: FilterMap = reactive({
    filter_type: {
      label: '订单类型',
      items: [all, { name: '已发配送', value: 'history' }, { name: '预约单', value: 'subscribe' }],
      isShow: true,
    },
    filter_channel: { label: '销售渠道', items: [all, { name: '维墨', value: 'velmora' }], isShow: true },
    date_type: {
      label: '时间类型',
      items: [{ name: '按下单时间', desc: '下单时间', value: 'order_date' }],
      isShow: true,
    },
    filter_logistic: { label: '配送渠道', items: [all], isShow: false },
  })
  const selected = vi.fn()
  const root = document.createElement('div')
  createApp(HistoryListFilter, { filters, filterMap, onSelected: selected }).mount(root)

  const buttons = () => [...root.querySelectorAll('button')]
  const bar = () => [...root.querySelectorAll('.buttons button')].map((each) => each.textContent!.trim())
  // Looks the buttons up again for each text, since a click can change which ones are there. A
  // text that no button has makes this throw.
  async function choose(...texts: string[]) {
    for (const text of texts) {
      buttons()
        .find((button) => button.textContent!.trim() === text)!
        .click()
      await nextTick()
    }
  }
  return { filters, selected, bar, choose }
}

test('a choice names its button, is written and told, and brings the filters that belong to it', async () => {
  const { filters, selected, bar, choose } = open()
  // With nothing chosen a button shows its group's label, but the time button shows the `desc` of
  // its item.
  expect(bar()).toEqual(['订单类型', '销售渠道', '下单时间'])
  await choose('订单类型', '已发配送')
  expect(bar()).toEqual(['已发配送', '销售渠道', '下单时间', '配送渠道'])
  expect([filters.filter_type, selected.mock.lastCall]).toEqual(['history', ['filter_type', 'history']])
  await choose('销售渠道', '维墨')
  expect(bar()).toEqual(['已发配送', '维墨', '下单时间'])
  await choose('已发配送', '预约单')
  expect(bar()).toEqual(['预约单', '维墨'])
  await choose('预约单', '全部')
  // Choosing "全部" by hand names the button "全部", not "订单类型" as at the start.
  expect(bar()).toEqual(['全部', '维墨', '下单时间'])
})
