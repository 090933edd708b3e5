/*
 * Mounts the real `FinishImage` on a detached element and checks it from outside: the footer
 * button starts the upload, `holds` tells whether leaving must wait, and `onFinishUpload` receives
 * the result. Each test replaces the store's `upload`, so no photo is sent. The replacement has to
 * come before `draw`, on the store of the pinia that was activated for this test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Picture } from '@/types/picture'
import { useAppStore } from '@/store/modules/app'
import { toast } from '@/utils/toast'
import FinishImage from './FinishImage.vue'

const photo = (name: string) => ({ file: new File([], name), path: `blob:${name}` }) as never

function draw(...media_images: (string | { src: string })[]) {
  const content = ref<{ holds(): boolean }>()
  const onFinishUpload = vi.fn<(photos: Picture[]) => void>()
  const root = document.createElement('div')
  const app = createApp(() => h(FinishImage, { orderData: { media_images }, onFinishUpload, ref: content }))
  app.mount(root)
  const finish = () => root.querySelector<HTMLElement>('footer button')!.click()
  return { app, holds: () => content.value!.holds(), finish, onFinishUpload }
}

beforeEach(() => void setActivePinia(createPinia()))

test('whoever leaves while photos are uploaded is warned first, then told that nothing was reported', () => {
  // This promise never settles, so the upload is still running at every check below.
  vi.spyOn(useAppStore(), 'upload').mockReturnValue(new Promise(() => {}))
  const { app, holds, finish } = draw(photo('a'))
  expect(holds()).toBe(false)

  finish()
  // `holds` is called before the toast is read, because the call itself brings up the warning.
  // Asked again, it answers false and the user may go.
  expect([holds(), toast.value?.text]).toEqual([true, '正在提交，再按一次返回'])
  expect(holds()).toBe(false)
  app.unmount()
  expect(toast.value?.text).toBe('成品图未传完，订单仍在制作中')
})

test('photos are handed over once all are uploaded; the next tap sends only what is missing', async () => {
  // The mock counts a call before it runs it: a is call 1 and fails, b is call 2 and gets no url,
  // c succeeds.
  const upload = vi.spyOn(useAppStore(), 'upload').mockImplementation(async ({ file }) => {
    if (upload.mock.calls.length === 1) throw { message: '上传失败' }
    return { data: upload.mock.calls.length === 2 ? {} : { url: `new ${(file as File).name}` } }
  })
  const { finish, onFinishUpload } = draw('old 1', { src: 'old 2' }, photo('a'), photo('b'), photo('c'))
  finish()
  await new Promise((resolve) => setTimeout(resolve))
  expect(onFinishUpload).not.toHaveBeenCalled()
  finish()
  await vi.waitFor(() => expect(onFinishUpload).toHaveBeenCalledOnce())
  // Three calls after the first tap and two after the second: c keeps its url, and the old
  // pictures are never uploaded.
  expect(upload).toHaveBeenCalledTimes(5)
  const [photos] = onFinishUpload.mock.lastCall!
  expect(photos.map(({ src }) => src)).toEqual(['old 1', 'old 2', 'new a', 'new b', 'new c'])
})
