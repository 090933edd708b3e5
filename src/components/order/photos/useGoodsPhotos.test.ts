import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { Order } from '@/types/order'
import { toast } from '@/utils/toast'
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
  photos.value = []
  await buttons.value[0]!.run()
  expect(toast.value?.text).toBe(told)
  const requests = call.mock.calls.filter(([path]) => path === '/order/saveOrderMedia/')
  expect([requests.length, close.mock.calls.length]).toEqual(isSent ? [1, 1] : [0, 0])
})
