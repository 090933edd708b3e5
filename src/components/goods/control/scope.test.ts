/*
 * Exercises the scope steps without a component: `scopeCells` turns a record and its steps into
 * form rows, and the tests click these and then look at the record or the toast. The order of the
 * steps matters, since a choice empties those after it. Clicks change the record in place, so
 * later expectations build on earlier ones.
 */
import { expect, test, vi } from 'vitest'
import { toast } from '@/utils/toast'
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

  // The middle step goes first: `account_ids` before it keeps both ids, `goods_ids` after it is
  // emptied.
  await second!.onClick()
  expect(record).toEqual({ account_ids: ['1', '2'], category_ids: ['8'], goods_ids: [] })
  await first!.onClick()
  expect(record).toEqual({ account_ids: ['8'], category_ids: [], goods_ids: [] })

  // Closing the list without an answer changes nothing.
  choose.mockRejectedValueOnce('close')
  // The earlier clicks have emptied this field; without a value here, the last expectation
  // couldn't show that it is kept.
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
  // Both steps have the obstacle, so each click ends with its message before `choose` could open a
  // list.
  for (const cell of scopeCells(record, steps)) await cell.onClick()
  expect(record).toEqual({ account_ids: [], category_ids: ['3'], goods_ids: ['4'] })
})

test('who can choose no goods any more is told that all are meant, others are asked to choose anew', async () => {
  const chosen = (ids: string[]) => async () => ids
  async function choose(ids: string[]) {
    const widened = ({ account_ids }: Scope) => (account_ids.length > 1 ? '对全部商品生效' : undefined)
    const owner = { field: 'account_ids', name: '门店', counter: '家', widened, choose: chosen(ids) } as const
    // `goods_ids` is empty from the start, so only the category step counts as emptied and is
    // named in the message.
    const record: Scope = { account_ids: ['1'], category_ids: ['3'], goods_ids: [] }
    const cells = scopeCells(record, [owner, ...goodsSteps<Scope>('shop', () => ({}), undefined)])
    await cells[0]!.onClick()
    return toast.value?.text
  }
  // Two stores make `widened` return its text. With one store it returns undefined, and the
  // request to choose anew is shown instead.
  expect(await choose(['1', '2'])).toBe('对全部商品生效')
  expect(await choose(['2'])).toBe('请重新选择分类')
})
