import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import type { GoodsItem } from '@/types/goods'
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
  find(keyword.value)
  expect(isAsked.value).toBe(true)
  keyword.value = ''
  await nextTick()
  expect(isAsked.value).toBe(false)
  await expect.poll(() => list.isEnded.value).toBe(true)
  expect(asked).toEqual(['蛋糕 1', '蛋糕 2', '蛋糕 3'])
})
