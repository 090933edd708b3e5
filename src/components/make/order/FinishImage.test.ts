import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { useAppStore } from '@/store/modules/app'
import { toast, waitingTexts } from '@/utils/toast'
import FinishImage from './FinishImage.vue'

test('whoever leaves while photos are uploaded is warned first, then told that nothing was reported', () => {
  setActivePinia(createPinia())
  vi.spyOn(useAppStore(), 'upload').mockReturnValue(new Promise(() => {}))
  const content = ref<{ stepBack(): boolean }>()
  const root = document.createElement('div')
  const orderData = { media_images: [{ file: new File([], 'a'), path: 'blob:a' }] } as never
  const app = createApp(() => h(FinishImage, { orderData, ref: content }))
  app.mount(root)
  expect(content.value!.stepBack()).toBe(false)

  root.querySelector<HTMLElement>('footer button')!.click()
  expect([content.value!.stepBack(), toast.value?.text]).toEqual([true, '正在提交，再按一次返回'])
  expect(content.value!.stepBack()).toBe(false)
  app.unmount()
  expect([waitingTexts.size, toast.value?.text]).toEqual([0, '成品图未传完，订单仍在制作中'])
})
