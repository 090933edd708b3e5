/*
 * Mounts an app with two routes into the document: a list with one review card, and the appeal
 * page. Upload and picker are replaced, and `$api.call` gives the reasons for an appeal or, for a
 * submission, whatever `answer` returns at that time. The tests fill in the form like a user and
 * check the toasts, the route and the requests. What has been written can outlive the app and its
 * store, so each test has a review id of its own.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import Card from '@/components/reviews/Card.vue'
import { pageInput } from '@/composables/pageInput'
import { useAppStore } from '@/store/modules/app'
import type { Picture } from '@/types/picture'
import type { Review } from '@/types/reviews'
import { dialogs, endDialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { endLoading, isLoading, toast } from '@/utils/toast'
import Appeal from './index.vue'

let pick: (pictures: Picture[]) => void
// Vitest moves this call above the imports, so the factory itself must not touch `pick`; `setup`
// does so later, when the page is mounted. `pick` therefore works only after `open`, and belongs
// to the page mounted last.
vi.mock('@/components/kit/Upload.vue', () => ({
  default: {
    emits: ['update:value'],
    setup(_props: object, { emit }: { emit: (event: string, pictures: Picture[]) => void }) {
      pick = (pictures) => emit('update:value', pictures)
      return () => null
    },
  },
}))
// Always chooses the entry at index 1 of the reasons, which is '其他'.
vi.mock('@/composables/pickers', () => ({ pickOne: async () => ({ key: 1 }) }))

let answer: () => Promise<object>
const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
  if (path === '/reviews/reviewAppealSubmit/') return answer()
  return { data: { appeal_reason_type: [{ value: '恶意差评' }, { value: '其他' }] } }
})
const sent = () => call.mock.calls.filter(([path]) => path === '/reviews/reviewAppealSubmit/')

let app: App
let router: Router
async function open(item: object) {
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: { render: () => h(Card, { item: item as Review, status: '回复' }) } },
      { path: '/appeal', name: 'appeal', component: Appeal },
    ],
  })
  const place = pageInput('appeal', { item })
  // A memory history doesn't write to the browser's `history`, so the state that holds the review
  // is put there by hand, before the route is entered.
  history.replaceState((place as { state: object }).state, '')
  await router.push(place)
  app = createApp({ render: () => h(RouterView) }).use(router)
  app.use(createPinia()).mount(document.body)
  await vi.waitFor(() => expect(button('提交申诉')).toBeDefined())
}
beforeEach(() => {
  call.mockClear()
  answer = async () => ({})
})
afterEach(() => {
  endDialogs()
  app.unmount()
})

const button = (name: string) =>
  [...document.querySelectorAll('button')].find((each) => each.textContent?.trim() === name)
/** Taps "提交申诉" until a toast follows, and gives its text. */
async function submit() {
  // Without this, the toast of the previous submission would end the wait at once and its text
  // would be returned again.
  toast.value = undefined
  await vi.waitFor(() => {
    // After a successful appeal the page has closed, and the button with it.
    button('提交申诉')?.click()
    expect(toast.value).toBeDefined()
  })
  return toast.value!.text
}
function write(text: string) {
  const field = document.querySelector('textarea')!
  field.value = text
  // Setting `value` from code fires no event, so the page would not learn of the text.
  field.dispatchEvent(new Event('input'))
}

test('an appeal goes out whole: with its reasons, and with every picture uploaded once', async () => {
  await open({ id: 7 })
  // The store belongs to the Pinia that `open` has just installed, so the spy can only be set
  // after it.
  const upload = vi.spyOn(useAppStore(), 'upload')
  upload.mockImplementation(async ({ file }) => ({
    data: { url: `https://pictures/${(file as File).name}` },
  }))
  // Only the first upload fails, which is that of picture a; b gets through in the same attempt.
  upload.mockRejectedValueOnce({ message: '上传失败' })
  pick(['a', 'b'].map((name) => ({ file: new File([], name), path: `blob:${name}` })))

  expect(await submit()).toBe('上传失败')
  expect(await submit()).toBe('请输入申诉内容')
  // The first attempt uploads a and b, the second only a, as b already has its address. The later
  // attempts upload nothing, so their checks of text and type cost no further upload.
  expect(upload.mock.calls.map(([{ file }]) => (file as File).name)).toEqual(['a', 'b', 'a'])
  // 19 characters are one too few, and 20 are just enough.
  write('字'.repeat(19))
  expect(await submit()).toBe('申诉原因不少于20字')
  write('字'.repeat(20))
  expect(await submit()).toBe('请输入申诉类型')
  // None of the attempts so far has passed the checks, so no appeal has gone out.
  expect(sent()).toEqual([])

  button('请选择申诉类型')!.click()
  await vi.waitFor(() => expect(button('其他')).toBeDefined())
  expect(await submit()).toBe('申诉已提交')
  const fields = {
    channel_review_id: 7,
    appeal_type: '其他',
    content: '字'.repeat(20),
    images: 'https://pictures/a,https://pictures/b',
  }
  // The addresses are joined in the order in which the pictures were chosen, although that of b
  // was known before that of a.
  expect(sent()).toEqual([['/reviews/reviewAppealSubmit/', fields]])
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
})

test('who finds that an appeal without an answer hasn’t arrived needn’t write it anew', async () => {
  await open({ id: 8 })
  write('字'.repeat(20))
  button('请选择申诉类型')!.click()
  await vi.waitFor(() => expect(button('其他')).toBeDefined())
  // A failure of this kind leaves open whether the appeal has arrived, so a dialog is expected
  // here instead of a mere toast.
  answer = () => Promise.reject({ message: '网络开小差' })
  await vi.waitFor(() => {
    button('提交申诉')!.click()
    expect(dialogs).toHaveLength(1)
  })
  dialogs[0]!.buttons.find(({ text }) => text === '去核对')!.tap()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
  // The next `open` makes a new app, router and Pinia, so the text can come back only if it is
  // kept outside all of them.
  app.unmount()

  answer = async () => ({})
  await open({ id: 8 })
  expect(await submit()).toBe('申诉已提交')
  expect(sent()).toHaveLength(2)
  // Nothing was written or chosen the second time, so equal requests prove that both the text and
  // the type were restored.
  expect(sent()[1]).toEqual(sent()[0])
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
  app.unmount()
  // Once an appeal has been accepted, what was kept for it is gone, and the form starts empty.
  await open({ id: 8 })
  expect(await submit()).toBe('请输入申诉内容')
})

test('who has left an appeal on its way can’t send it once more', async () => {
  await open({ id: 9, is_reply: '1' })
  write('字'.repeat(20))
  button('请选择申诉类型')!.click()
  await vi.waitFor(() => expect(button('其他')).toBeDefined())
  let arrive = () => {}
  // The promise stays open until `arrive` is called, which holds the submission on its way while
  // the page is left.
  answer = () => new Promise((resolve) => (arrive = () => resolve({})))
  await vi.waitFor(() => {
    button('提交申诉')!.click()
    expect(sent()).toHaveLength(1)
  })
  await router.push('/')
  // This is the button on the card in the list. It must refuse while the appeal is still under
  // way, or a second one could be written.
  button('评价申诉')!.click()
  expect(toast.value?.text).toBe('正在提交，请稍候')
  arrive()
  await vi.waitFor(() => expect(toast.value?.text).toBe('申诉已提交'))
})

test('an appeal whose page was left covers nothing; if it can’t be sent, that is told and it needn’t be written anew', async () => {
  const covered: boolean[] = []
  answer = async () => {
    // Noted at the moment the appeal itself is sent. By then the page has been left, so no mask
    // may lie over the list.
    covered.push(isLoading.value)
    return {}
  }
  let settle = (_isLost: boolean) => {}
  /** Sends an appeal with a picture, and leaves while that is being uploaded. */
  async function leave() {
    await open({ id: 10 })
    vi.spyOn(useAppStore(), 'upload').mockImplementation(
      () =>
        new Promise((resolve, reject) => {
          settle = (isLost) => (isLost ? reject({ message: '网络开小差' }) : resolve({ data: { url: 'a' } }))
        }),
    )
    // The second time, the form comes back filled in, and the picture with it, so there is nothing
    // to write, choose or pick again.
    if (!document.querySelector('textarea')!.value) {
      write('字'.repeat(20))
      button('请选择申诉类型')!.click()
      await vi.waitFor(() => expect(button('其他')).toBeDefined())
      pick([{ file: new File([], 'a'), path: 'blob:a' }])
    }
    button('提交申诉')!.click()
    expect(isLoading.value).toBe(true)
    await router.push('/')
    // The router made in `open` has no hooks of its own, so the change of page and the end of the
    // mask are brought about by hand. The random key makes every list a different page.
    changePage({ key: `list ${Math.random()}`, isBrowser: false })
    endLoading()
  }

  await leave()
  // The upload fails after the page has gone, so the appeal is never sent. That is why `covered`
  // has just one entry in the end, from the second round.
  settle(true)
  await vi.waitFor(() => expect(toast.value?.text).toBe('申诉未提交，请重新操作'))
  app.unmount()

  await leave()
  settle(false)
  await vi.waitFor(() => expect(toast.value?.text).toBe('申诉已提交'))
  expect(covered).toEqual([false])
})
