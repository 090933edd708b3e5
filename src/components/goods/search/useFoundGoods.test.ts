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
  void find(keyword.value)
  expect(isAsked.value).toBe(true)
  keyword.value = ''
  await nextTick()
  expect(isAsked.value).toBe(false)
  await expect.poll(() => list.isEnded.value).toBe(true)
  expect(asked).toEqual(['蛋糕 1', '蛋糕 2', '蛋糕 3'])
})

test('a refused question leaves what was found before, and without that the prompt', async () => {
  const { isAsked, list, find } = useFoundGoods<string>(async (_page, question) => {
    if (question === '!') throw { errno: 2, message: '条码不正确' }
    return { rows: [{ id: question }] as GoodsItem[], isLast: true }
  })
  await find('!')
  expect([toast.value?.text, isAsked.value]).toEqual(['条码不正确', false])
  await find('蛋糕')
  await find('!')
  expect(isAsked.value).toBe(true)
  expect(list.rows.value).toEqual([{ id: '蛋糕' }])
  // Read again, it is still that.
  await list.renew()
  expect(list.rows.value).toEqual([{ id: '蛋糕' }])
})
