/*
 * Runs the photo sheet's first button against a mocked `$api.call` and looks at the toast, the
 * save requests and whether the sheet was closed. An empty list is the interesting input: it is
 * refused if the customer can have no photos, but sent as a withdrawal if there are some or a save
 * was lost.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { Order } from '@/types/order'
import { toast } from '@/utils/toast'
import { isChanging } from '../changeOrder'
import { useGoodsPhotos } from './useGoodsPhotos'

const sent = { src: 'cake.png', source_type: 1 }

test.each([
  ['without a picture nothing is sent', [], '请上传图片', false],
  ['pictures that the customer has are taken back', [sent], '返图成功，可在详情中查看返图记录', true],
])('%s', async (_what, media_images, told, isSent) => {
  setActivePinia(createPinia())
  const call = vi.spyOn($api, 'call').mockReset().mockResolvedValue({})
  const close = vi.fn()
  const order = { id: '12', media_images, media_btn_show: true } as unknown as Order
  const { photos, buttons } = useGoodsPhotos(order, close)
  // Only `photos` is emptied. `order.media_images` keeps its content, and that decides between the
  // two cases.
  photos.value = []
  await buttons.value[0]!.run()
  expect(toast.value?.text).toBe(told)
  const requests = call.mock.calls.filter(([path]) => path === '/order/saveOrderMedia/')
  expect([requests.length, close.mock.calls.length]).toEqual(isSent ? [1, 1] : [0, 0])
})

test('a picture whose answer was lost can be taken back', async () => {
  setActivePinia(createPinia())
  const call = vi.spyOn($api, 'call').mockReset().mockRejectedValueOnce({ message: '网络开小差' })
  const close = vi.fn()
  const order = { id: '13', media_images: [], media_btn_show: true } as unknown as Order
  const { photos, buttons } = useGoodsPhotos(order, close)
  photos.value = [sent]
  await buttons.value[0]!.run()
  // The customer may have it by now: nothing else is done with the order before a list shows that.
  expect([close.mock.calls.length, isChanging(order.id)]).toEqual([0, true])
  call.mockResolvedValue({})
  // `media_images` is still empty here, so only the remembered lost save lets an empty list
  // through instead of "请上传图片".
  photos.value = []
  await buttons.value[0]!.run()
  expect(call.mock.lastCall![1]).toMatchObject({ images: '[]' })
  expect(close).toHaveBeenCalledOnce()
})
