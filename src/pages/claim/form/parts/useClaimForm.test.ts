/*
 * Runs the claim form in a small app with a real router, while the two $api calls and the picture
 * compressor are replaced. openForm mounts the page and waits for its first load; the tests then
 * call send and judge by the requests recorded, the toast, the open dialogs and the route. Toasts
 * and dialogs live outside the app and outlast a test, so the first test closes its dialog: the
 * second expects none to be left open.
 */
import { createPinia } from 'pinia'
import { createApp, defineComponent, h, KeepAlive } from 'vue'
import { createRouter, createWebHashHistory, RouterView, type RouteLocationMatched } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { dialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { isLoading, toast } from '@/utils/toast'
import { useClaimForm } from './useClaimForm'

// Tests can't compress pictures, because only a browser can draw them.
vi.mock('@/utils/image', () => ({ compressor: async (file: File) => file }))

const call = vi.spyOn($api, 'call')
const upload = vi.spyOn($api, 'callUpload')
/**
 * A picture that still has its `file` counts as not uploaded, and the form isn't filed while a
 * proof holds one.
 */
const picture = (name: string) => ({ file: new File([], name), path: `blob:${name}` })
const filed = () => call.mock.calls.filter(([path]) => path.endsWith('/claim/submit/'))

/** The form of a claim that lacks nothing, with two pictures that are still on the phone. */
async function openForm() {
  // This stays the default reply for later calls too, so a filing succeeds unless a test queues
  // another reply for it.
  call.mockResolvedValue({
    data: {
      order_id: '7',
      logistic_mode: '2',
      linkman: '王芳',
      contact_phone: '13800138000',
      claim_type: { options: [], value: '1' },
      goods_type: { options: [], value: 'cake' },
      apply_claim_amount: 88,
      apply_desc: '蛋糕压坏',
      damage_proves: [picture('damage')],
      value_proves: [picture('value')],
      able_pay_type: { options: [], value: 'alipay' },
      pay_info: { pay_account_name: '王芳', pay_account_no: 'wang@example.com' },
    },
  })
  let page!: ReturnType<typeof useClaimForm>
  const component = defineComponent({
    setup() {
      page = useClaimForm({ orderId: '7', deliveryId: 1 })
      return () => null
    },
  })
  const other = { render: () => null }
  const routes = [
    { path: '/', component: other },
    { path: '/form', component },
    { path: '/claims', name: 'claimList', component: other },
  ]
  const router = createRouter({ history: createWebHashHistory(), routes })
  // Kept alive, the form is the same instance when the user comes back from /claims, so `page`
  // still belongs to what is shown.
  const shown = ({ Component }: { Component: RouteLocationMatched }) => h(KeepAlive, () => Component)
  createApp({ render: () => h(RouterView, null, { default: shown }) })
    .use(createPinia())
    .use(router)
    .mount(document.createElement('div'))
  // Visited first, so that going back from the form has somewhere to lead.
  await router.push('/')
  await router.push('/form')
  // Until the form has rendered, `page` is undefined and this check throws; waitFor then tries
  // again.
  await vi.waitFor(() => expect(page.loaded.data).toBe(true))
  const isAt = (path: string) => vi.waitFor(() => expect(router.currentRoute.value.path).toBe(path))
  return { ...page, back: () => router.back(), isAt }
}

beforeEach(() => void vi.clearAllMocks())

test('nothing is filed without a picture that could not be uploaded; the next tap uploads that one alone', async () => {
  const page = await openForm()
  upload.mockResolvedValueOnce({ data: { url: '/damage.jpg' } }).mockRejectedValueOnce({ message: '太大' })
  await page.send()
  expect(toast.value?.text).toBe('太大')
  expect(filed()).toHaveLength(0)

  upload.mockResolvedValue({ data: { url: '/value.jpg' } })
  await page.send()
  // Two uploads in the first try and one in the second make three: the damage picture already has
  // its address and isn't sent again.
  expect(upload).toHaveBeenCalledTimes(3)
  const [, fields] = filed()[0]!
  expect(fields).toMatchObject({
    damage_proves: expect.stringContaining('/damage.jpg'),
    value_proves: expect.stringContaining('/value.jpg'),
  })
  // send doesn't wait for this dialog, so it may open only after send has resolved.
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.close()
})

test('a claim without an answer may be filed: the user is sent to look, and leaves the form if he finds it', async () => {
  const page = await openForm()
  upload.mockResolvedValue({ data: { url: '/1.jpg' } })
  async function answer(title: string, button: string) {
    await vi.waitFor(() => expect(dialogs[0]?.title).toMatch(title))
    dialogs[0]!.buttons.find(({ text }) => text === button)!.tap()
    await new Promise((resolve) => setTimeout(resolve))
  }
  async function send(button: string) {
    // Meets the filing and not an upload, because uploads go through callUpload.
    call.mockRejectedValueOnce({ message: '网络开小差' })
    const sent = page.send()
    await answer('操作可能已生效', button)
    await sent
  }
  await send('我知道了')
  for (const found of ['没找到', '已找到']) {
    expect(dialogs).toHaveLength(0)
    expect(page.form.value.apply_desc).toBe('蛋糕压坏')
    await send('去核对')
    await page.isAt('/claims')
    page.back()
    await answer('找到了吗', found)
  }
  // Who has found the claim isn't asked whether to look at it.
  await page.isAt('/')
  expect(dialogs).toHaveLength(0)
  // One filing was answered with "我知道了" and two were sent in the loop, so even after a lost answer
  // each tap files again.
  expect(filed()).toHaveLength(3)
})

test('who leaves before a picture fails to upload is told that the claim isn’t filed', async () => {
  const page = await openForm()
  let fail = (_reason: object) => {}
  upload.mockReturnValue(new Promise((_resolve, reject) => (fail = reject)))
  const sent = page.send()
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  // Stands for leaving the page while the upload is still open, without a change of route.
  changePage({ key: 'order list', isBrowser: false })
  fail({ message: '网络开小差' })
  await sent
  // The toast isn't the upload's own message: for a user who has left, uploadProofs throws a
  // sentence that names the consequence.
  expect([filed().length, toast.value?.text]).toEqual([0, '图片未上传，请重新操作'])
})

test('who leaves while pictures are uploaded has the claim filed, and the next page uncovered', async () => {
  const page = await openForm()
  let finish = (_reply: object) => {}
  upload.mockReturnValue(new Promise((resolve) => (finish = resolve)))
  const covered: boolean[] = []
  // Takes the next call, which is the filing, and notes whether the loading mask is up at that
  // moment.
  call.mockImplementationOnce(async () => {
    covered.push(isLoading.value)
    return {}
  })
  const sent = page.send()
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  changePage({ key: 'orders', isBrowser: false })
  finish({ data: { url: '/picture.jpg' } })
  await sent
  expect([filed().length, covered]).toEqual([1, [false]])
})
