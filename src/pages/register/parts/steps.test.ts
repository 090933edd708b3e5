import { createPinia, setActivePinia } from 'pinia'
import { createApp, type App } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { useInitStore } from '@/store/modules/init'
import { dialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { popups, type PopupButton } from '@/utils/popup'
import { service } from '@/utils/service'
import { Statistic } from '@/utils/statistic'
import { toast } from '@/utils/toast'
import { useChannelStep } from '../channel/parts/useChannelStep'
import { useLogisticStep } from '../logistic/parts/useLogisticStep'
import { useShopStep } from '../shop/parts/useShopStep'
import { useSignUp } from './useSignUp'

/**
 * What the mocked map returns. The shop test expects these values again in the request, with name
 * sent as map_address.
 */
const place = {
  name: '星光国际',
  address: '',
  longitude: 120.2,
  latitude: 30.2,
  province: '浙江省',
  city: '杭州市',
}
vi.mock('@/components/map/useMapAddress', () => ({
  useMapAddress: () => ({ mapAddressSelector: async () => place }),
}))
vi.mock('@/composables/pickers', () => ({
  openGridSelector: async () => ({ name: '咖啡饮品', value: 'kafei' }),
}))

vi.spyOn(Statistic, 'eventTrig').mockReturnValue()

/** What the service answers, by path. */
let answers: Record<string, unknown>
/**
 * A function gives the whole reply itself, so it can reject or do something first, and has to wrap
 * its result in data. Other values are wrapped here, and a path without an entry answers with data
 * undefined.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
  const answer = answers[path]
  if (typeof answer === 'function') return answer()
  return { data: answer }
})
/**
 * The fields of each request to one path, in the order of the calls. No request gives an empty
 * array, so a test can also prove that nothing was sent.
 */
const sent = (path: string) => call.mock.calls.filter(([url]) => url === path).map(([, fields]) => fields)

let app: App | undefined
let router: Router
const names = ['login', 'register', 'registerShop', 'registerChannel', 'registerLogistic', 'orderIndex']

/**
 * Goes to the page before it mounts, because a step reads the input of its page during setup.
 * Mounting runs setup synchronously, so step is set by the time it is returned. The component
 * renders nothing, as only the composable is under test.
 */
async function open<T>(page: string, use: () => T, values = {}) {
  await router.push(pageInput(page, values))
  let step!: T
  app = createApp({
    setup() {
      step = use()
      return () => null
    },
  })
  app.use(router).mount(document.createElement('div'))
  return step
}

beforeEach(() => {
  localStorage.clear()
  // Forgets the calls but keeps the implementation, so the replies still come from answers.
  call.mockClear()
  toast.value = undefined
  answers = { '/register/index/': { categorys: { kafei: '咖啡饮品' } } }
  // The app below is given no pinia, so the stores are found through the active one. A new one for
  // each test keeps their state apart.
  setActivePinia(createPinia())
  router = createRouter({
    history: createMemoryHistory(),
    routes: names.map((name) => ({ path: `/${name}`, name, component: {} })),
  })
})
// Unmounting runs the clean-up that a step has registered, such as the closing of popups in the
// shop step.
afterEach(() => app?.unmount())

/**
 * The spaces matter: those around the name are sent as typed, while those in the number are
 * removed, giving 13912340000.
 */
const account = { merchant_name: ' 小满茶铺 ', mobile: '139 1234 0000', code: '123456' }

test('the account that a sign-up has made is signed in', async () => {
  const step = await open('register', useSignUp)
  answers['/register/registerBase/'] = {
    token: 't',
    accountInfo: { id: 7, account_name: '13912340000' },
    merchantInfo: { id: 8 },
  }
  Object.assign(step.form, account)
  // Two taps at once must lead to one request, so the second entry read from sent is undefined.
  await Promise.all([step.signUp(), step.signUp()])
  const [fields, second] = sent('/register/registerBase/')
  expect(second).toBeUndefined()
  expect(fields).toEqual({
    ...account,
    mobile: '13912340000',
    cid: expect.any(String),
    device: expect.stringMatching(/^{"alias":.*"type":.*"lang":.*}$/),
  })
  expect(service.getToken()).toBe('t')
  expect(service.getLoginInfo()).toEqual({ userName: '13912340000', type: 'captcha' })
  expect(router.currentRoute.value).toMatchObject({
    name: 'registerShop',
    query: { refer: 'register', mobile: '13912340000', merchant_name: ' 小满茶铺 ' },
  })
})

test.each([
  [{ merchant_name: '  ' }, '店铺名称不能为空'],
  [{ mobile: '' }, '手机号不能为空'],
  [{ code: '' }, '验证码不能为空'],
])('an account without %o is not sent', async (missing, message) => {
  const step = await open('register', useSignUp)
  // The missing field is assigned last and so overrides the good one. A name of two spaces counts
  // as empty because it is trimmed for the check.
  Object.assign(step.form, account, missing)
  await step.signUp()
  expect([toast.value?.text, sent('/register/registerBase/')]).toEqual([message, []])
})

// No reply is set for the request, so its data is undefined and no session starts. The account
// still counts as made, hence the toast of success on the way to the login.
test('a reply that signs nobody in leads to the login page', async () => {
  const step = await open('register', useSignUp)
  Object.assign(step.form, account)
  await step.signUp()
  expect([toast.value?.text, router.currentRoute.value.name]).toEqual(['注册成功', 'login'])
})

test('a number that has an account by now is offered the login', async () => {
  const step = await open('register', useSignUp)
  // The number comes as a string here and as a number in the next test; both have to be
  // recognised.
  answers['/register/registerBase/'] = () => Promise.reject({ errno: '1001', message: '手机号已注册' })
  Object.assign(step.form, account)
  // Not awaited, since the sign-up goes on only once the dialog has been answered.
  void step.signUp()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.at(-1)!.tap()
  await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('login'))
  // The dialog has already told the user, so the rejection that ends the sign-up must not show a
  // toast as well.
  expect(toast.value).toBeUndefined()
})

test.each([
  ['made', () => ({ data: { token: 't', accountInfo: { id: 7 } } }), '注册成功，请登录'],
  ['refused', () => Promise.reject({ errno: 1001, message: '手机号已注册' }), '手机号已注册'],
])('who has left the sign-up stays where they are once it is %s', async (_how, answer, told) => {
  // The step compares the page at the start with the page at the reply, so the test has to set
  // both: register here, login inside the answer.
  changePage({ key: 'register', isBrowser: false })
  const step = await open('register', useSignUp)
  // The user leaves while the request is still under way, and only then does the reply arrive,
  // once as a success and once as a refusal.
  answers['/register/registerBase/'] = async () => {
    await router.push('/login')
    changePage({ key: 'login', isBrowser: false })
    return answer()
  }
  Object.assign(step.form, account)
  await step.signUp()
  const { name } = router.currentRoute.value
  // Even the successful reply must not store its token, and the known number must not open the
  // login dialog over another page.
  expect([toast.value?.text, name, service.getToken(), dialogs]).toEqual([told, 'login', '', []])
})

test.each([
  ['baidu', 0, { longitude: 120.2, latitude: 30.2, gcj02_longitude: '', gcj02_latitude: '' }],
  ['gaode', 1, { longitude: '', latitude: '', gcj02_longitude: 120.2, gcj02_latitude: 30.2 }],
])('a shop chosen on a map of %s', async (platform, use_gcj02, point) => {
  useInitStore().mapConfig = { platform }
  const step = await open('registerShop', useShopStep, { merchant_name: '小满茶铺', mobile: '139' })
  // Nothing is chosen yet, so the address is the first check to fail. Once it is filled in, the
  // next save gets as far as the category.
  await step.save()
  expect(toast.value?.text).toBe('请选择门店地址')
  // The detail typed by hand is a field of its own; choosing a place on the map sets map_address
  // and must leave this one alone.
  step.form.address = '2幢'
  await step.chooseAddress()
  await step.save()
  expect(toast.value?.text).toBe('请选择经营类型')
  await step.chooseCategory()
  answers['/register/completeShop/'] = { id: 401 }
  await step.save()
  // Three saves but one request, as the first two ended at a check. The pair of coordinates that
  // the map does not use is sent as empty strings.
  expect(sent('/register/completeShop/')).toEqual([
    {
      merchant_name: '小满茶铺',
      mobile: '139',
      category: 'kafei',
      category_name: '咖啡饮品',
      province: '浙江省',
      city: '杭州市',
      map_address: '星光国际',
      address: '2幢',
      use_gcj02,
      cid: expect.any(String),
      ...point,
    },
  ])
  expect(service.getRegisterShopInfo()).toEqual({ id: 401 })
  expect(router.currentRoute.value).toMatchObject({ name: 'registerChannel', query: { refer: 'next_step' } })
})

test('whoever binds no online shop is asked, and the service told', async () => {
  service.setRegisterShopInfo({ id: 401 })
  answers['/register/getChannelList/'] = [{ tag: 'eleme', name: '饿了么', list: [] }]
  const step = await open('registerChannel', useChannelStep)
  await vi.waitFor(() => expect(step.list.value).toHaveLength(1))
  expect(sent('/register/getChannelList/')).toEqual([{ shop_id: 401 }])

  // Holds the promise of next, taps the button once the dialog is there, and then waits for the
  // step to end, so that the expectations see the final state.
  const answer = async (text: string) => {
    const next = step.next()
    await vi.waitFor(() => expect(dialogs).toHaveLength(1))
    dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
    await next
  }
  // The same page is used for both answers: staying must send nothing and must leave next usable
  // for the second try.
  await answer('继续绑定')
  expect([router.currentRoute.value.name, sent('/register/ignoreStatus/')]).toEqual(['registerChannel', []])
  await answer('以后再说')
  expect(sent('/register/ignoreStatus/')).toHaveLength(1)
  expect(router.currentRoute.value.name).toBe('registerLogistic')
})

test('whoever has bound one goes on at once', async () => {
  answers['/register/getChannelList/'] = [{ tag: 'eleme', name: '饿了么', list: [{ id: 1 }] }]
  const step = await open('registerChannel', useChannelStep)
  await vi.waitFor(() => expect(step.list.value).toHaveLength(1))
  // Skipping takes the same path as next, so with a shop bound it neither asks nor tells the
  // service.
  await step.skip()
  expect([router.currentRoute.value.name, sent('/register/ignoreStatus/')]).toEqual(['registerLogistic', []])
})

describe('at the end aggregated delivery', () => {
  const offered = [
    { tag: 'dada', name: '达达秒送' },
    { tag: 'uupt', name: 'UU跑腿' },
    { tag: 'gdps', name: '高德配送' },
  ]
  const at = () => router.currentRoute.value.name
  // Popups that have ended may still be in the list, so the open one is searched for. Without one
  // this is undefined in spite of the type, which is what the tests wait on.
  const prompt = () => popups.find(({ isEnded }) => !isEnded)!
  const tap = (text: string) =>
    (prompt().options.options!.buttons as PopupButton[]).find((button) => button.text === text)!.cb!()
  async function says(text: string) {
    await vi.waitFor(() => expect(toast.value?.text).toBe(text))
    // The toast comes just before the button can be tapped again.
    await new Promise((resolve) => setTimeout(resolve))
  }

  // The promise returned settles only when the step itself has ended. Tests that expect a prompt
  // therefore keep it and await it after their last tap.
  async function finish(logistic: object[]) {
    document.body.innerHTML = '<div id="app"></div>'
    service.setRegisterShopInfo({ id: 401 })
    answers['/logistic/checkOpenJuhe/'] = { logistic }
    const step = await open('registerLogistic', useLogisticStep)
    const done = step.finish()
    await vi.waitFor(() => expect(sent('/logistic/checkOpenJuhe/')).toEqual([{ shop_id: 401 }]))
    return done
  }

  test('is not spoken of when there is nothing to open', async () => {
    await finish([])
    expect(at()).toBe('orderIndex')
  })

  test('is opened for the ticked providers, and be it none, once its agreement is', async () => {
    const done = finish(offered)
    await vi.waitFor(() => expect(prompt()).toBeTruthy())
    const { logistic } = prompt().options.options as { logistic: { checked: boolean }[] }
    // With all entries unticked the request still goes out, with an empty tag.
    for (const entry of logistic) entry.checked = false
    tap('一键开通')
    await says('请先阅读并同意勾选《聚合配送服务协议》')

    prompt().options.events!.checkJuheAgree!(true as never)
    answers['/logistic/openAllJuhe/'] = () => Promise.reject({ message: '系统繁忙' })
    // The failed request leaves the prompt open and the page unchanged, so the same button can be
    // tapped again below.
    tap('一键开通')
    await says('系统繁忙')
    expect(at()).toBe('registerLogistic')

    // Ticks the first and third of the three, which gives the tag 'dada,gdps'.
    logistic[0]!.checked = logistic[2]!.checked = true
    answers['/logistic/openAllJuhe/'] = {}
    tap('一键开通')
    await done
    const fields = { shop_id: 401, agree_juhe_protocol: 1 }
    // Two requests for three taps: the one before the agreement was ticked sent nothing.
    expect(sent('/logistic/openAllJuhe/')).toEqual([
      { ...fields, tag: '' },
      { ...fields, tag: 'dada,gdps' },
    ])
    expect(at()).toBe('orderIndex')
  })

  test.each([
    ['不需要', () => tap('不需要'), 'orderIndex'],
    ['关闭', () => prompt().closed(), 'registerLogistic'],
  ])('can be left: %s', async (_name, leave, page) => {
    const done = finish(offered)
    await vi.waitFor(() => expect(prompt()).toBeTruthy())
    leave()
    await done
    // Declining goes on to the order list, closing the prompt stays on the step, and neither opens
    // a provider.
    expect([at(), sent('/logistic/openAllJuhe/')]).toEqual([page, []])
  })
})
