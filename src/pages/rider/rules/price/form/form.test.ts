/*
 * Mounts the real price rule page in a router with memory history and works it through the DOM, as
 * a user would. The spy on `$api.call` plays the service: it answers by path and reads `layout`,
 * `change` and `refusal` at each call, so a test can alter the service's state while the page is
 * open. `beforeEach` resets these three and the stored shops, then each test calls `open` with the
 * page's input. `find` and `field` locate elements by the words they show, and the outcome is read
 * from toasts, sent fields and local storage.
 */
import { createApp, h, KeepAlive, type App, type VNode } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import type { RiderPriceRuleTpl } from '@/types/rider'
import { localStorage } from '@/utils/storage'
import { toast } from '@/utils/toast'
import Form from './index.vue'

/**
 * The title of the `out` group decides how distances are paid: as written here it means a
 * surcharge per further distance, and the tests that rename it to '区间加价' switch to ranges. In
 * '超出##公里' the page puts the start of the step for '##', or '??' if it is empty. The amount of a
 * step has no field here, so it only shows up in what is saved.
 */
const groups: RiderPriceRuleTpl[] = [
  { title: '时间段', child: [{ field: 'start_time', title: '开始' }] },
  {
    title: '基础价格',
    child: [
      { field: 'base_distance', title: '起步距离', unit: '公里' },
      { field: 'base_amount', title: '起步价', unit: '元' },
    ],
  },
  { title: '特殊加价', child: [{ field: 'holiday_amount', title: '节假日', unit: '元' }] },
  {
    title: '距离加价',
    flag: 'out',
    child: [
      {
        child: [
          { field: 'out_distance', title: '超出##公里', unit: '公里' },
          { field: 'out_raise', title: '至公里', unit: '公里' },
        ],
      },
    ],
  },
]
/** The rule that the service has stored. */
const stored = {
  id: 7,
  base_distance: 3,
  base_amount: '5',
  out: [{ out_distance: 3, out_raise: 1, out_amount: 1 }],
  weight: [],
  kept: 'as it came',
}
/** The groups as the service sends them now. */
let layout: RiderPriceRuleTpl[]
/** What a colleague has changed in it meanwhile. */
let change: object
/** Why the service refuses to save. */
let refusal: string
/**
 * Paths without a line of their own get the rule's details, which exist for id 7 alone. The record
 * is cloned for each reply, so edits in the form can't reach `stored`. The reply to a saved price,
 * 12, is the id of its scheme.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  if (path === '/rider/priceRuleTpl/') return { data: layout }
  if (path === '/rider/submitPrice/' && refusal) throw { errno: 0, message: refusal }
  if (path === '/rider/submitPrice/') return { data: 12 }
  if (path === '/rider/priceScheme/') return { data: [{ id: 12, title: '夜间' }] }
  if (path === '/rider/getRiderShops/') return { data: [{ id: 1, is_check: 1 }] }
  return { data: Number(fields?.id) === stored.id ? structuredClone({ ...stored, ...change }) : undefined }
})

let app: App
let router: Router
/**
 * `KeepAlive` keeps the form's instance when the router leaves it, so coming back activates the
 * same form instead of building a new one.
 */
const Kept = () =>
  h(RouterView, null, { default: ({ Component }: { Component: VNode }) => h(KeepAlive, () => Component) })
/** Opens the page as after a reload, when only the address still holds the page's input. */
async function open(input: object) {
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: { render: () => null } },
      { path: '/form', name: 'riderRulesPriceForm', component: Form },
    ],
  })
  // The input has no shops, so the page takes them from `selectedShopList`, which `beforeEach`
  // fills.
  await router.push(pageInput('riderRulesPriceForm', { title: '夜间', ...input }))
  app = createApp(Kept)
  app
    .use(createPinia())
    .use(router)
    .mount(document.body.appendChild(document.createElement('div')))
}

beforeEach(() => {
  document.body.innerHTML = ''
  layout = groups
  change = {}
  refusal = ''
  localStorage('selectedShopList', ['0'])
})
// Without this, the page of one test would stay mounted during the next.
afterEach(() => app.unmount())

const find = (css: string, words: string) =>
  [...document.querySelectorAll<HTMLElement>(css)].find((each) => each.textContent!.includes(words))
const field = (title: string) => find('.qvr-cell', title)!.querySelector('input')!

test('the base distance begins the first surcharge, and the default rule is saved without times', async () => {
  await open({ id: 7, schemeId: 12, is_default: 1 })
  await vi.waitFor(() => expect(field('起步距离').value).toBe('3'))
  // The layout does contain this group; the page leaves it out for a default rule.
  expect(find('h2', '时间段')).toBeUndefined()

  field('起步距离').value = '4'
  // Setting `value` by script fires no event, so the page learns of it only through this one.
  field('起步距离').dispatchEvent(new Event('input'))
  // The new base distance is copied to the start of the first step, and its title follows: 3
  // becomes 4.
  await vi.waitFor(() => expect(field('超出4公里').value).toBe('4'))
  find('button', '保存设置')!.click()
  await vi.waitFor(() => expect(toast.value?.text).toBe('保存设置成功'))

  const { content, scheme } = call.mock.lastCall![1] as Record<string, string>
  // Typed numbers are sent as text, and `kept`, which has no field in the form, must come through
  // untouched.
  expect(JSON.parse(content!)).toMatchObject({
    id: 7,
    base_distance: '4',
    out: [{ out_distance: '4' }],
    is_default: '1',
    kept: 'as it came',
  })
  expect(JSON.parse(scheme!)).toEqual({ id: '12', title: '夜间', shops: ['0'], is_default: '1' })
  // It was '0' from opening until the reply brought the id.
  expect(localStorage('newSchemeId')).toBe('12')
})

// The user changes only the holiday surcharge. The steps pass through a failed check and a refused
// save, and neither may mark them as the user's own; otherwise the last save would overwrite the
// colleague's steps.
test('a mistake and a refusal make nothing the user’s that a colleague has changed', async () => {
  await open({ id: 7, schemeId: 12, is_default: 1 })
  await vi.waitFor(() => expect(field('节假日').value).toBe(''))
  field('节假日').value = '2'
  field('节假日').dispatchEvent(new Event('input'))
  const save = async (said: string) => {
    find('button', '保存设置')!.click()
    await vi.waitFor(() => expect(toast.value?.text).toBe(said))
  }
  // The added step is empty, so its title shows '??' and the check refuses it. Deleting it brings
  // the steps back to what was loaded.
  find('button', '增加一项')!.click()
  await vi.waitFor(() => expect(field('超出??公里')).toBeDefined())
  await save('距离加价规则设置错误')
  ;[...document.querySelectorAll('button')]
    .findLast((each) => each.textContent!.includes('删除此项'))!
    .click()

  const out = [3, 6].map((out_distance) => ({ out_distance, out_raise: 1, out_amount: 2 }))
  const weight = [{ out_weight: 5, out_weight_raise: 1, out_weight_amount: 1 }]
  change = { out, weight }
  refusal = '系统繁忙'
  await save('系统繁忙')
  // The refused save had already fetched the newer record, so the colleague's second step, from 6
  // km on, is now in the form.
  await vi.waitFor(() => expect(field('超出6公里').value).toBe('6'))
  // The colleague takes that step away again. If the form held the two steps for its own, the next
  // save would send both.
  change = { out: out.slice(0, 1), weight }
  refusal = ''
  await save('保存设置成功')
  const { content } = call.mock.lastCall![1] as Record<string, string>
  expect(JSON.parse(content!)).toMatchObject({ holiday_amount: '2', ...change })
})

test('a new scheme’s first rule is checked by the way of pay that its fields have', async () => {
  layout = groups.map((group) => (group.flag === 'out' ? { ...group, title: '区间加价' } : group))
  await open({ id: '', schemeId: '', is_default: 1 })
  await vi.waitFor(() => expect(field('起步距离')).toBeDefined())
  for (const [title, value] of [
    ['起步距离', '3'],
    ['起步价', '5'],
  ]) {
    field(title!).value = value!
    field(title!).dispatchEvent(new Event('input'))
  }
  // Forgets the calls made on opening, so that the last check covers the save alone.
  call.mockClear()
  const shown = vi.spyOn(Element.prototype, 'scrollIntoView')
  find('button', '保存设置')!.click()
  await vi.waitFor(() => expect(toast.value?.text).toBe('区间加价规则设置错误'))
  // `contexts` holds the elements that the method was called on. The start was filled from the
  // base distance, so the end is the field left empty, and its card is scrolled to.
  await vi.waitFor(() => expect(shown.mock.contexts).toEqual([field('至公里').closest('.card')]))
  expect(call).not.toHaveBeenCalled()
})

test('distance prices aren’t saved once they would mean something else', async () => {
  await open({ id: 7, schemeId: 12, is_default: 1 })
  await vi.waitFor(() => expect(field('起步距离')).toBeDefined())
  // The service changes its layout after the form has loaded. The save fetches the layout again
  // and must stop at the difference, before it submits.
  layout = groups.map((group) => (group.flag === 'out' ? { ...group, title: '区间加价' } : group))
  call.mockClear()
  find('button', '保存设置')!.click()
  await vi.waitFor(() => expect(toast.value?.text).toBe('加价方式已更改，请返回后重新设置'))
  expect(call.mock.calls.map(([path]) => path)).not.toContain('/rider/submitPrice/')
})

test('a rule that does not load is not saved as a new one', async () => {
  // The service knows no rule 8, so the load fails. A form shown anyway would hold only the
  // defaults of a new rule.
  await open({ id: 8, schemeId: 12, is_default: 0 })
  await vi.waitFor(() => expect(find('button', '重新加载')).toBeDefined())
  expect(find('button', '保存设置')).toBeUndefined()
  expect(localStorage('newSchemeId')).toBe('0')
})

test('what another scheme has left behind in the meantime is not taken for this one', async () => {
  await open({ id: 7, schemeId: 12, is_default: 0 })
  // Leaves the form alive in the background, while the next lines write what another scheme's page
  // would.
  await router.push('/')
  localStorage('newSchemeId', '')
  localStorage('schemeName', '午间')
  localStorage('selectedShopList', ['5'])
  router.back()
  // '0' shows that the form has written its own values again on being activated, since the test
  // had just emptied this one.
  await vi.waitFor(() => expect(localStorage('newSchemeId')).toBe('0'))
  expect(localStorage('schemeName')).toBe('夜间')
  expect(localStorage('selectedShopList')).toBe('["0"]')
})
