/*
 * Runs the search state against page functions that answer from memory, and reads back the rows,
 * the flag and the questions asked. No component is mounted, so a test that fills or empties the
 * field awaits a tick for the watcher on `keyword` to run.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import type { GoodsItem } from '@/types/goods'
import { toast } from '@/utils/toast'
import { useFoundGoods } from './useFoundGoods'

test('what follows belongs to the question that was asked, whatever is typed meanwhile', async () => {
  const asked: string[] = []
  const { keyword, isAsked, list, find } = useFoundGoods<string>(
    async (page, question) => {
      asked.push(`${question} ${page}`)
      return { rows: [{ id: page }] as GoodsItem[], isLast: page === 3 }
    },
    { isWhole: true },
  )
  keyword.value = '蛋糕'
  await nextTick()
  await find(keyword.value)
  expect(isAsked.value).toBe(true)
  keyword.value = ''
  await nextTick()
  expect(isAsked.value).toBe(false)
  await expect.poll(() => list.isEnded.value).toBe(true)
  // Page 1 appears once although `find` asks for it before the list restarts: the list takes that
  // answer over instead of asking again. Pages 2 and 3 keep the old keyword.
  expect(asked).toEqual(['蛋糕 1', '蛋糕 2', '蛋糕 3'])
})

test('a refused question leaves what was found before as it was, and without that the prompt', async () => {
  const { isAsked, list, find } = useFoundGoods<string>(async (page, question) => {
    if (question === '!') throw { errno: 2, message: '条码不正确' }
    return { rows: [{ id: `${question} ${page}` }] as GoodsItem[], isLast: page === 3 }
  })
  const found = () => list.rows.value.map(({ id }) => id)
  await find('!')
  expect([toast.value?.text, isAsked.value]).toEqual(['条码不正确', false])
  await find('蛋糕')
  await list.next()
  await Promise.all([find('!'), find('!')])
  expect([isAsked.value, found()]).toEqual([true, ['蛋糕 1', '蛋糕 2']])
  // Scrolling and reloading still belong to the last search that succeeded.
  await list.next()
  await list.renew()
  expect(found()).toEqual(['蛋糕 1', '蛋糕 2', '蛋糕 3'])
  await find('可颂')
  expect(found()).toEqual(['可颂 1'])
})

test('what comes once the field is emptied is not shown', async () => {
  const { keyword, isAsked, find } = useFoundGoods<string>(async () => ({ rows: [], isLast: true }))
  keyword.value = '蛋糕'
  await nextTick()
  const answer = find(keyword.value)
  // No tick is awaited here, so the watcher and the answer are both pending; in either order
  // `isAsked` must end as false.
  keyword.value = ''
  await answer
  expect(isAsked.value).toBe(false)
})
