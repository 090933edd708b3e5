/*
 * Runs the shop form in a small mounted app and checks what it sends, which messages it shows and
 * when it goes back. open() sets the answers of $api.call by path, mounts useShopForm on
 * /shop/form and returns once the shop was read or reading failed. Tests then edit page.form, call
 * an action and look at sent(), told, the toast and the dialogs. The spy, the event listener and
 * the dialog lists outlive a test, so open() and afterEach clear them.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useInitStore } from '@/store/modules/init'
import { dialogs, endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { changePage } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { endLoading, isLoading, toast } from '@/utils/toast'
import { findFault, newShop } from './shopForm'
import { useShopForm } from './useShopForm'

/**
 * Vitest moves vi.mock above the imports, so its factory can only use what vi.hoisted has created
 * even earlier.
 */
const { choose } = vi.hoisted(() => ({ choose: vi.fn() }))
vi.mock('@/components/map/useMapAddress', () => ({ useMapAddress: () => ({ mapAddressSelector: choose }) }))

/**
 * The longitude is text while the other coordinates are numbers. The gaode case below expects it
 * back as '120.14', so a coordinate that wasn't chosen anew keeps its type.
 */
const shop = {
  ...newShop,
  id: 301,
  city: '330100',
  title: '文三路店',
  mobile: '13800138000',
  address: '数码城',
  address_detail: '1楼',
  longitude: '120.14',
  latitude: 30.28,
  gcj02_longitude: 120.13,
  gcj02_latitude: 30.27,
}
const place = { name: '文华苑', address: '3幢', longitude: 121, latitude: 31 }
const call = vi.spyOn($api, 'call')
const told = vi.fn()
eventBus.$on('shopSaved', told)

// A dialog left open by one test would be dialogs[0] in the next.
afterEach(() => {
  endDialogs()
  endPopups()
})

async function open(id = '', answers: Record<string, unknown> = {}, platform = 'gaode') {
  document.body.innerHTML = '<div id="app"></div>'
  toast.value = undefined
  told.mockClear()
  // mockReset also drops a mockRejectedValueOnce that was never used. An Error among the answers
  // becomes a rejection with a plain { message }; a path without an answer replies with data
  // undefined.
  call.mockReset().mockImplementation(async (path) => {
    const answer = { '/shop/detail/': shop, ...answers }[path]
    if (answer instanceof Error) throw { message: answer.message }
    return { data: answer }
  })
  const routes = ['/', '/shop/form'].map((path) => ({ path, component: {} }))
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push(`/shop/form?id=${id}`)
  let page!: ReturnType<typeof useShopForm>
  // The composables need a running setup with pinia and the router. The map platform is set first,
  // as it decides which coordinate fields the form uses.
  const setup = () => {
    useInitStore().mapConfig = { platform }
    page = useShopForm()
    return () => null
  }
  createApp({ setup }).use(createPinia()).use(router).mount(document.createElement('div'))
  // Without this wait an action could run on the blank form. isFailed ends it when the shop can't
  // be read.
  await vi.waitFor(() => expect(page.loaded.data ?? page.loaded.isFailed).toBeTruthy())
  return { page, router }
}
const sent = (path: string) => call.mock.calls.filter(([url]) => url === path).map(([, fields]) => fields)

const names = { longitude: 'longitude', latitude: 'latitude' }
// findFault stops at the first fault: the first row lacks title, number and address, and only the
// title is reported. '1380013800' is one digit short for a mobile number, and a landline can't
// start with 1. '0571-88001234-12' passes with area code and extension, so the missing address
// comes next.
test.each([
  [{ title: '', mobile: '1', address: '' }, '门店名称不能为空'],
  [{ mobile: '12800138000', address: '' }, '手机号格式不正确'],
  [{ mobile: '18800123' }, '手机号格式不正确'],
  [{ mobile: '1380013800' }, '手机号格式不正确'],
  // The check must be fast for this long text, too.
  [{ mobile: `${'2'.repeat(500)}x` }, '手机号格式不正确'],
  [{ mobile: '0571-88001234-12', address: '' }, '请选择店铺地址'],
  [{ mobile: '88001234', latitude: 0 }, '请选择店铺地址'],
  [{}, undefined],
])('a shop with %o can’t be saved', (fields, fault) => {
  expect(findFault({ ...shop, longitude: 120, ...fields }, names)).toBe(fault)
})

test.each([
  ['baidu', { use_gcj02: 0, longitude: 121, latitude: 31, gcj02_longitude: 120.13 }],
  ['gaode', { use_gcj02: 1, gcj02_longitude: 121, gcj02_latitude: 31, longitude: '120.14' }],
])(
  'a place chosen on %s goes into its own coordinates, and providers are asked',
  async (platform, fields) => {
    const { page, router } = await open('301', { '/shop/sync/': [{ name: '甲' }, { name: '乙<' }] }, platform)
    choose.mockResolvedValue(place)
    await page.chooseAddress()
    await page.save()
    const saved = { ...shop, ...fields, address: '文华苑', address_detail: '3幢' }
    expect(sent('/shop/submit/')).toEqual([saved])
    expect(told).toHaveBeenCalledWith(saved)
    expect(dialogs[0]!.message).toContain('<b>甲、乙&lt;</b>')
    expect(router.currentRoute.value.path).toBe('/shop/form')
    // The form goes back only after this tap.
    dialogs[0]!.buttons[0]!.tap()
    await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
  },
)

// Address and coordinates are as loaded, so hasMoved is false and the form goes back without
// asking /shop/sync/.
test('another name alone concerns no provider', async () => {
  const { page, router } = await open('301', { '/shop/submit/': { data: null } })
  page.form.value.title = '新店名'
  await page.save()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/'))
  expect([toast.value?.text, sent('/shop/sync/')]).toEqual(['门店信息保存成功', []])
})

// '+86 571 8888 1234' loses its spaces, then '+86' becomes '0', and '057188881234' gets its dash
// after '0571'. NFKC turns the full-width brackets into plain ones, which are then removed.
test.each([
  ['0571-8888 1234 ', '0571-88881234'],
  ['0571 88881234', '0571-88881234'],
  ['02162345678', '021-62345678'],
  ['（0571）88881234', '0571-88881234'],
  ['+86 571 8888 1234', '0571-88881234'],
  ['+86 138-0013-8000', '13800138000'],
  ['\u202d138 0013 8000\u202c', '13800138000'],
  ['8800 1234-12', '88001234-12'],
])('the number %o is saved as %o', async (typed, mobile) => {
  const { page } = await open('301', { '/shop/submit/': { data: null } })
  page.form.value.mobile = typed
  await page.save()
  expect(sent('/shop/submit/')).toMatchObject([{ mobile }])
})

test('what a colleague has changed meanwhile stays, and a correction after a lost save is sent', async () => {
  const { page } = await open('301', { '/shop/submit/': new Error('网络开小差') })
  page.form.value.title = '文三店'
  await page.save()
  // Only the answer to the first save was lost: the service already has the new title. The form
  // now shows the title it was opened with, and that must still be sent, along with the
  // colleague's mobile number.
  page.form.value.title = shop.title
  const now = { ...shop, use_gcj02: 1, title: '文三店', mobile: '13900139000' }
  call.mockImplementation(async (path) => ({ data: path === '/shop/detail/' ? now : undefined }))
  await page.save()
  expect(sent('/shop/submit/').at(-1)).toMatchObject({ ...now, title: shop.title })
})

test('without a look at the shop nothing is saved, and a deleted shop is told', async () => {
  const { page } = await open('301', { '/shop/isBindChannelOrLogistic/': {} })
  // This hits the fresh read of the shop with which save begins. When it fails, no submit may
  // follow.
  call.mockRejectedValueOnce({ message: '网络开小差' })
  await page.save()
  expect([sent('/shop/submit/'), toast.value?.text]).toEqual([[], '网络开小差'])
  const deleted = vi.fn()
  eventBus.$on('shopDeleted', deleted)
  void page.remove()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.at(-1)!.tap()
  await vi.waitFor(() => expect(deleted).toHaveBeenCalledWith('301'))
})

// A list in the reply counts as a refusal: no event, no success toast and no way back, so the
// address can be edited again.
test('providers that refuse the address keep the form open', async () => {
  const refused = { data: [{ tag: 'vmzb', name: '维墨跑腿', msg: '超出范围' }] }
  const { page, router } = await open('301', { '/shop/submit/': refused })
  await page.save()
  expect(popups[0]!.options.title).toBe('配送修改失败通知')
  expect([told.mock.calls, toast.value, router.currentRoute.value.path]).toEqual([
    [],
    undefined,
    '/shop/form',
  ])
})

// If a reply without an id filled the form with blanks, its id 0 would stand for a new shop.
test('without its shop the form has nothing that could be saved as another one', async () => {
  const { page } = await open('301', { '/shop/detail/': {} })
  expect([page.loaded.data, toast.value?.text]).toEqual([undefined, '门店不存在'])
})

// The flags may be text or numbers. In the third row bind_logistic is 1 but bind_channel is 0,
// which gives the plain wording.
test.each([
  [{ bind_channel: '1', bind_logistic: 1 }, '删除后将解除渠道关联并自动分单，同时删除配送。'],
  [{ bind_channel: 1 }, '删除后将解除渠道关联并自动分单！'],
  [{ bind_channel: 0, bind_logistic: 1 }, '是否确认删除该条数据？<br>删除后将不可恢复！'],
])('before it is deleted the form tells what goes with a shop: %o', async (binding, words) => {
  const { page } = await open('301', { '/shop/isBindChannelOrLogistic/': binding })
  void page.remove()
  await vi.waitFor(() => expect(dialogs[0]?.title).toContain(words))
  expect(sent('/shop/delete/')).toEqual([])
})

test('a new shop whose answer got lost is not saved twice unawares', async () => {
  const { page } = await open('', { '/shop/submit/': new Error('网络开小差') })
  page.form.value = { ...page.form.value, ...shop, id: 0, longitude: 120.14 }
  void page.save()
  await vi.waitFor(() => expect(dialogs.at(-1)?.message).toContain('请先核对门店列表'))
})

test('whose login ends while a new shop is saved gets no warning over the login page', async () => {
  const { page } = await open()
  page.form.value = { ...page.form.value, ...shop, id: 0, longitude: 120.14 }
  // A rejection without a message must not be taken for a lost answer, which would bring up the
  // warning to check the shop list.
  call.mockRejectedValueOnce({})
  await page.save().catch(() => {})
  expect([dialogs, told.mock.calls]).toEqual([[], []])
})

test('who leaves while a shop is being saved has it saved, and the next page uncovered', async () => {
  const refused = { data: [{ tag: 'vmzb', name: '维墨跑腿', msg: '超出<范围' }] }
  const { page } = await open('301')
  const covered: boolean[] = []
  call.mockImplementation(async (path) => {
    // Notes whether the loading mask is up at each request. The fresh read is covered; the page
    // changes during it, and later requests must not cover the next page.
    covered.push(isLoading.value)
    if (path !== '/shop/detail/') return { data: refused }
    changePage({ key: 'next', isBrowser: false })
    endLoading()
    return { data: shop }
  })
  await page.save()
  expect([covered, popups]).toEqual([[true, false, false], []])
  expect(dialogs[0]).toMatchObject({
    title: shop.title,
    message: expect.stringContaining('<br>维墨跑腿：超出&lt;范围'),
  })
  dialogs[0]!.buttons[0]!.tap()
})
