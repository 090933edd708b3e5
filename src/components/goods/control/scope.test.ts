import { expect, test, vi } from 'vitest'
import { goodsSteps, scopeCells, type ScopeStep } from './scope'

interface Scope {
  account_ids: string[]
  category_ids: string[]
  goods_ids: string[]
}

test('what is chosen again empties what was chosen below it, and only that', async () => {
  const choose = vi.fn(async () => ['8'])
  const steps: ScopeStep<Scope>[] = (['account_ids', 'category_ids', 'goods_ids'] as const).map((field) => ({
    field,
    name: '分类',
    counter: '个',
    choose,
  }))
  const record: Scope = { account_ids: ['1', '2'], category_ids: ['3'], goods_ids: ['4'] }
  const [first, second] = scopeCells(record, steps)
  expect(first!.content).toBe('已选2个分类')

  await second!.onClick()
  expect(record).toEqual({ account_ids: ['1', '2'], category_ids: ['8'], goods_ids: [] })
  await first!.onClick()
  expect(record).toEqual({ account_ids: ['8'], category_ids: [], goods_ids: [] })

  // Closing the list without an answer changes nothing.
  choose.mockRejectedValueOnce('close')
  record.goods_ids = ['4']
  await expect(scopeCells(record, steps)[0]!.onClick()).rejects.toBe('close')
  expect(record.goods_ids).toEqual(['4'])
})

test('goods are not listed before it is clear whose they are', async () => {
  const steps = goodsSteps<Scope>(
    'mer',
    () => ({}),
    () => '请先选择商户',
  )
  const record: Scope = { account_ids: [], category_ids: ['3'], goods_ids: ['4'] }
  for (const cell of scopeCells(record, steps)) await cell.onClick()
  expect(record).toEqual({ account_ids: [], category_ids: ['3'], goods_ids: ['4'] })
})
