/*
 * Runs the staff list against a replaced API call that records level and page of each request,
 * while tabs are switched and a level disappears.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { ApiMake } from '@/api/make'
import { service } from '@/utils/service'
import { useStaff } from './useStaff'

let levels = [{ id: '4', name: '学徒' }]
const asked: unknown[] = []
vi.spyOn(ApiMake, 'callSign').mockImplementation(async (url, params) => {
  if (url.endsWith('/level_list/')) return { data: { data: levels } as never }
  const { level_id, page } = params as { level_id: number; page: number }
  asked.push([level_id, page])
  // Each page claims that more follow, so `next` really asks for page 2.
  return { data: { data: [{ account_id: `${level_id}/${page}` }], is_last: false } as never }
})

test('each tab begins with its first page; when its level is gone, everybody is listed', async () => {
  service.setMakeConfig({ access_token: 'maker' })
  setActivePinia(createPinia())
  const { levels: known, tabs, current, list } = useStaff()
  await vi.waitUntil(() => known.data && list.rows.value.length)
  await list.next()
  for (const tab of [1, 2]) {
    current.value = tab
    await list.restart()
  }
  expect(tabs.value.map(({ name }) => name)).toEqual(['全部', '未分组', '学徒'])
  expect(list.rows.value.map(({ id }) => id)).toEqual(['4/1'])

  levels = []
  await list.reload()
  expect(current.value).toBe(0)
  // Tab 0 is read twice, the second time by `next`. Tabs 1 and 2, with the ids -1 and 4, begin at
  // page 1. Once level 4 is gone, the reload asks for 0.
  expect(asked).toEqual([
    [0, 1],
    [0, 2],
    [-1, 1],
    [4, 1],
    [0, 1],
  ])
})
