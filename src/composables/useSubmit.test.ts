/*
 * Compares the toast of a failed `submit` with and without a page change during the request.
 */
import { expect, test } from 'vitest'
import { changePage } from '@/utils/layers'
import { toast } from '@/utils/toast'
import { useSubmit } from './useSubmit'

test('a failure names the page of its button once another one is on show', async () => {
  const fail = () => Promise.reject({ message: '网络开小差' })
  document.body.innerHTML = '<h1>订单</h1><h1>调整顺序</h1>'
  const { submit } = useSubmit()
  await submit(fail)
  expect(toast.value?.text).toBe('网络开小差')
  const late = submit(fail)
  // `submit` has already noted its page and the last `h1`, so `isHere()` turns false and the title
  // is added.
  changePage({ key: 'orders', isBrowser: false })
  await late
  expect(toast.value?.text).toBe('“调整顺序”：网络开小差')
})
