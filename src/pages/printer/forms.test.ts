/*
 * Opens the real ticket, label and cloud forms at a path, edits them through the page, and checks
 * which fields reach the service. `$api.call` is mocked: `answers` gives the data for a path, and
 * `sent` lists the fields of the calls to it. The answers for loading must be in place before
 * `open`, which waits until the form or its failure is on show. Later changes to them act on the
 * next request, which is how retries and edits made elsewhere are played.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { usePrinterStore } from '@/store/modules/printer'
import { eventBus } from '@/utils/eventBus'
import { toast } from '@/utils/toast'
import CloudForm from './cloud/form/index.vue'
import LabelForm from './label/form/index.vue'
import TicketForm from './ticket/form/index.vue'

const shops = [1, 2].map((id) => ({ id, title: `${id}店` }))
const config = { platform: [{ value: 'feie', name: '飞鹅', is_volume: 1 }] }
const numbers = { machine_code: '900', machine_sign: 'k7' }
const ticket = { id: 5, platform: 'feie', print_name: '前台', print_volume: 2, shop_id: '0', ...numbers }

/** What the service answers, by path; a function can throw to refuse the call. */
let answers: Record<string, unknown>
const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
  const answer = answers[path]
  return { data: typeof answer === 'function' ? answer() : answer }
})
const sent = (path: string) => call.mock.calls.filter(([url]) => url === path).map(([, fields]) => fields)

let app: App
async function open(path: string) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: { render: () => null } },
      { path: '/ticket', component: TicketForm },
      { path: '/label', component: LabelForm },
      { path: '/cloud', component: CloudForm },
    ],
  })
  await router.push(path)
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
  // Either text ends the wait, so a test of a failed load doesn't time out here.
  await vi.waitFor(() => expect(document.body.textContent).toMatch(/保 存|加载失败/))
}
/**
 * Compares the whole trimmed text and gives `undefined` if there is no such button, which some
 * tests rely on.
 */
const button = (text: string) =>
  [...document.querySelectorAll('button')].find((each) => each.textContent?.trim() === text)
const save = () => button('保 存')!.click()
function rename(name: string) {
  const input = document.querySelector<HTMLInputElement>('[aria-label="名称"]')!
  input.value = name
  // Setting `value` from code fires no event, so the form would miss the new name without this.
  input.dispatchEvent(new Event('input'))
}

beforeEach(() => {
  call.mockClear()
  // The toast is shared by the module, so one test's message could still be there in the next.
  toast.value = undefined
  setActivePinia(createPinia())
  answers = { '/shop/list/': shops, '/printer/': { config }, '/printer/detail/': ticket }
})
afterEach(() => app.unmount())

// With shops 1 and 2 known, "2,9" still counts two shops, while "1,2,9" covers both known ones and
// so reads as all. What is sent keeps the id 9.
test.each([
  ['all shops', '0', '全部门店'],
  ['a list of shops', [2], '选择1个门店'],
  ['a shop that is gone', '2,9', '选择2个门店'],
  ['all shops and one that is gone', '1,2,9', '全部门店'],
])('a printer for %s keeps them', async (_which, shop_id, text) => {
  answers['/printer/detail/'] = { ...ticket, shop_id }
  await open('/ticket?id=5')
  expect(document.body.textContent).toContain(text)
  save()
  await vi.waitFor(() => expect(sent('/printer/submit/')).toEqual([{ ...ticket, shop_id: String(shop_id) }]))
})

test.each([
  ['/ticket', '/printer/detail/', ticket],
  ['/label', '/printer/labelDetail/', ticket],
  ['/cloud', '/printerbox/getCloudDetail/', { id: 5, box_name: '后厨' }],
])('on %s nothing can be done with a device that did not load', async (page, path, device) => {
  answers[path] = () => {
    throw { message: '系统繁忙' }
  }
  await open(`${page}?id=5`)
  expect([button('保 存'), button('删除'), toast.value?.text]).toEqual([undefined, undefined, '系统繁忙'])
  answers[path] = device
  button('重新加载')!.click()
  await vi.waitFor(() => expect(button('保 存')).toBeDefined())
})

test('what the service has not saved is still the user’s with the next save', async () => {
  await open('/ticket?id=5')
  rename('后厨')
  // Without an error: the service takes nothing and says nothing.
  answers['/printer/submit/'] = false
  save()
  await vi.waitFor(() => expect(sent('/printer/submit/')).toHaveLength(1))
  // A disabled button ignores clicks, so the second save has to wait for the first to end.
  await vi.waitFor(() => expect(button('保 存')!.disabled).toBe(false))
  answers['/printer/submit/'] = 5
  // The record has changed at the service since it was read. The new code and shop go out, but the
  // name typed here wins, as it was not saved before.
  const change = { machine_code: '901', shop_id: '2', print_name: '吧台' }
  answers['/printer/detail/'] = { ...ticket, ...change }
  save()
  await vi.waitFor(() => expect(sent('/printer/submit/')).toHaveLength(2))
  expect(sent('/printer/submit/')[1]).toEqual({ ...ticket, ...change, print_name: '后厨' })
})

test('a label printer goes back flat, and what it is linked to stays known', async () => {
  // Two entries under 31 and one under 32 make the three goods on the page.
  const goods = { goods: [{ 31: ['a', 'b'] }, { 32: ['a'] }] }
  const tpl = { id: 7, printer_id: 5, size: '50', show_price: '0', custom_text: 'null' }
  answers['/printer/labelDetail/'] = { ...ticket, goods, shop: [shops[0]], tpl }
  await open('/label?id=5')
  expect(document.body.textContent).toContain('已关联3个商品')
  save()
  // The fields of `tpl` are laid beside those of the printer, without its id 7, and the text
  // "null" becomes empty.
  const label = { printer_id: 5, size: '50', show_price: '0', custom_text: '' }
  await vi.waitFor(() => expect(sent('/printer/labelSubmit/')).toEqual([{ ...ticket, ...label }]))
  expect(usePrinterStore().labelPrintDetail.goods).toEqual(goods)
})

test('a new box is of the kind that its tab asked for', async () => {
  answers['/printerbox/getCloudPrinter/'] = [{ printer_id: 'p1', value: '激光打印机' }]
  await open('/cloud?type=a4&machine_code=900&machine_sign=k7')
  save()
  await vi.waitFor(() =>
    expect(sent('/printerbox/cloudSubmit/')).toMatchObject([{ ...numbers, type: 0, shop_id: '0' }]),
  )
  // The lookup gets the `a4` from the query, while the box itself is sent with type 0.
  expect(sent('/printerbox/getCloudPrinter/')).toMatchObject([{ ...numbers, type: 'a4' }])
})

test('who binds a sales channel hears of a refused printer, which can be sent again', async () => {
  const heard = vi.fn()
  eventBus.$on('printerSubmit', heard)
  answers['/printer/submit/'] = () => {
    throw { errno: 3, message: '该打印机已被绑定', data: '' }
  }
  await open(
    '/ticket?refer=pre_auth_bind_printer&logo=a.png&platform=guanjia&platform_name=管家&machine_code=900',
  )
  rename('吧台')
  save()
  // The listener gets the refusal without its `data`, and no toast appears.
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith({ errno: 3, message: '该打印机已被绑定' }))
  expect(toast.value).toBeUndefined()

  answers['/printer/submit/'] = 9
  await vi.waitFor(() => expect(button('保 存')!.disabled).toBe(false))
  save()
  const printer = {
    platform: 'guanjia',
    print_name: '吧台',
    machine_code: '900',
    machine_sign: '',
    logo: 'a.png',
  }
  await vi.waitFor(() => expect(heard).toHaveBeenLastCalledWith(expect.objectContaining(printer)))
  // Printers of this brand don't speak, so no volume is sent.
  expect(sent('/printer/submit/')[1]).not.toHaveProperty('print_volume')
  // The bus outlives the app of this test, so the listener has to be taken off.
  eventBus.$off('printerSubmit', heard)
})
