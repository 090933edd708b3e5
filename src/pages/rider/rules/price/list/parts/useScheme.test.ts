/*
 * Runs the scheme editor inside a small mounted app, with a memory router and a mocked service.
 * What the service answers follows from `isDown`, `isRefused`, `title` and `owners`, which are set
 * back before each test and may be changed in the middle of one, as if another phone had done it.
 * A test shows the editor through `open` or `show`, acts on `scheme`, and then reads the toast or
 * the schemes that were sent. The last two tests check the price lines on their own.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import { pageInput } from '@/composables/pageInput'
import { changePage } from '@/utils/layers'
import { localStorage } from '@/utils/storage'
import { toast } from '@/utils/toast'
import { priceLines } from './priceLines'
import { useScheme } from './useScheme'

/**
 * Fails the request for the shops alone; rules and scheme names are still answered.
 */
let isDown: boolean
let isRefused: boolean
/** Name of scheme 7. */
let title: string
/** For each shop, the id of the scheme that it belongs to. */
let owners: string[]
/**
 * `is_check` is 0 for a free shop, 1 for one of the asked scheme and 2 for one of another. With
 * owners 7, 8, none, none, scheme 7 gets 1, 2, 0, 0. The empty owner is tested first: otherwise a
 * free shop would match the empty id of a new scheme.
 */
const shopsFor = (scheme: string) => [
  { id: 0, is_check: 0 },
  ...owners.map((owner, at) => ({ id: at + 1, is_check: !owner ? 0 : owner === scheme ? 1 : 2 })),
]
const call = vi.spyOn(DAL, 'call').mockImplementation(async (path, fields) => {
  const { scheme_id = '' } = (fields ?? {}) as { scheme_id?: string }
  if (path === '/rider/price/') return { errno: 1, data: { data: [], price_type: '2' } }
  if (path === '/rider/priceScheme/') return { errno: 1, data: [{ id: 7, title }] }
  if (path === '/rider/submitPriceScheme/' && isRefused) throw { message: '所选门店已有其他计价规则' }
  if (path !== '/rider/getRiderShops/') return { errno: 1 }
  if (isDown) throw { message: '系统繁忙' }
  return { errno: 1, data: owners.length ? shopsFor(scheme_id) : [] }
})
/**
 * The scheme travels as JSON text in one field, so it is parsed before a test compares it.
 */
const saved = () =>
  call.mock.calls
    .filter(([path]) => path === '/rider/submitPriceScheme/')
    .map(([, fields]) => JSON.parse((fields as { scheme: string }).scheme))

let app: App
let router: Router
let scheme: ReturnType<typeof useScheme>
/**
 * Setup runs again when the router comes back to the editor, so `scheme` then points to a new
 * instance. Read it afresh after `open` or `back`.
 */
const Editor = { setup: () => ((scheme = useScheme()), () => null) }
/** Stands for the rule form when no rule was saved. */
const Form = { setup: () => (localStorage('newSchemeId', '0'), () => null) }

/**
 * A timer fires after the promise callbacks that are already waiting, so the mocked answers have
 * arrived by then.
 */
const answered = () => new Promise((resolve) => setTimeout(resolve))
/** The page reads its input from the browser's history, but this router has a history of its own. */
async function show(place: ReturnType<typeof pageInput>) {
  // This has to precede the push, because the editor reads its input during setup.
  history.replaceState((place as { state: object }).state, '')
  await router.push(place)
  await answered()
}
async function open(id: string, name = '夜间配送') {
  localStorage('schemeName', name)
  const place = pageInput('riderRulesPriceList', { def: 0, id, draft: {} })
  await show(place)
  return place
}
/**
 * `router.back()` returns no promise, so the route is polled until the editor is on show again.
 */
async function back() {
  router.back()
  await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('riderRulesPriceList'))
  await answered()
}

beforeEach(async () => {
  window.localStorage.clear()
  localStorage('schemeList', [{ id: 7, title: '午间配送' }])
  call.mockClear()
  isDown = isRefused = false
  title = '午间配送'
  // Shop 1 belongs to scheme 7 and shop 2 to scheme 8; shops 3 and 4 are free.
  owners = ['7', '8', '', '']
  const empty = { render: () => null }
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: empty },
      { path: '/list', name: 'riderRulesPriceList', component: Editor },
      { path: '/form', name: 'riderRulesPriceForm', component: Form },
    ],
  })
  await router.push('/')
  app = createApp(() => h(RouterView))
  app.use(createPinia()).use(router).mount(document.createElement('div'))
})
// Ends the editor's watchers, which would otherwise go on writing to the storage that the next
// test uses.
afterEach(() => app.unmount())

test('a new scheme is stored with its first rule, and from then on changed', async () => {
  await open('')
  scheme.shops.pick(['3'])
  await scheme.openRule()
  // Plays a form that has saved a rule. It must follow `openRule`, since the form stores "0" when
  // it is set up.
  localStorage('newSchemeId', 9)
  owners[2] = '9'
  await back()
  // The form for the next rule is left without saving.
  await scheme.openRule()
  expect(router.currentRoute.value.query).toMatchObject({ schemeId: '9' })
  await back()
  await scheme.save()
  // The second form left "0" behind, so this id can only come from the address that was replaced
  // on the first way back.
  expect(saved()).toMatchObject([{ id: '9', title: '夜间配送' }])
  expect(localStorage('newSchemeId')).toBeNull()
})

test('the default scheme can be changed once each shop has a scheme of its own', async () => {
  owners = ['8', '8']
  await show(pageInput('riderRulesPriceList', { def: 1, id: '7', draft: {} }))
  // `show` stores no name, unlike `open`, and a scheme without a name is refused.
  scheme.rename('午间配送')
  await scheme.openRule({ id: 3, start_time: '', end_time: '', is_default: 1 })
  expect(router.currentRoute.value.name).toBe('riderRulesPriceForm')
  await back()
  await scheme.save()
  expect(saved()).toMatchObject([{ id: '7', shops: [] }])
})

test('shops that were ticked but not saved are still chosen after a look at a rule', async () => {
  await open('7')
  expect(scheme.shops.chosen.value).toEqual(['1'])
  scheme.shops.pick(['1', '3'])
  await scheme.openRule()
  await back()
  expect(scheme.shops.chosen.value).toEqual(['1', '3'])
  expect(scheme.shops.summary.value).toBe('已选2家门店')
  expect(scheme.shops.taken.value).toEqual(['2'])
})

test('who has only looked at shops and rules undoes no change of a colleague', async () => {
  await open('7', title)
  // Ticks what is ticked already, so the draft stays without shops.
  scheme.shops.pick(['1'])
  await scheme.openRule()
  expect(router.currentRoute.value.query).toMatchObject({ isRenamed: 'false', hasNewShops: 'false' })
  await back()
  title = '日间配送'
  owners[2] = '7'
  await scheme.save()
  // Neither name nor shops were changed here, so both are read from the service just before saving
  // and include the colleague's changes.
  expect(saved()).toMatchObject([{ id: '7', title, shops: ['1', '3'] }])
})

test('name and shops wait while a notice leads elsewhere, even to another scheme', async () => {
  const place = await open('7')
  scheme.rename('夜宵配送')
  scheme.shops.pick(['1', '3'])
  await router.push('/')
  // Overwrites the stored name, so the one expected below has to come from the first scheme's
  // draft.
  await open('8', '午间配送')
  await router.push('/')
  await show(place)
  expect(scheme.name.value).toBe('夜宵配送')
  expect(scheme.shops.chosen.value).toEqual(['1', '3'])
})

test('who leaves before the shops fail to load is told that nothing is saved', async () => {
  isDown = true
  await open('7')
  // Not awaited, so that the page changes while the shops are still being asked for.
  const saving = scheme.save()
  changePage({ key: 'orders', isBrowser: false })
  await saving
  expect([saved(), toast.value?.text]).toEqual([[], '计价规则未保存，请重新操作'])
})

test('a shop that another phone has put into another scheme is no longer chosen after the refusal', async () => {
  await open('7', '午间配送')
  scheme.shops.pick(['1', '3'])
  owners[2] = '8'
  isRefused = true
  await scheme.save()
  await answered()
  // Shop 3 is still in the draft, but it now counts as taken and is filtered out.
  expect(scheme.shops.chosen.value).toEqual(['1'])
})

// The tick "0" means all shops that no other scheme has: 3 and 4 for a new scheme, also 1 for
// scheme 7. If all four are chosen, they are shortened to "0".
test.each([
  ['', ['0'], ['3', '4'], '8'],
  ['7', ['0'], ['1', '3', '4'], '8'],
  ['7', ['1', '2', '3', '4'], ['0'], ''],
])('in scheme "%s" the ticks %j choose %j', async (id, ticks, chosen, owner) => {
  owners[1] = owner
  await open(id)
  scheme.shops.pick(ticks)
  expect(scheme.shops.chosen.value).toEqual(chosen)
})

// The checks run in the order of the rows: empty name, name of another scheme, no shops. The last
// row keeps the scheme's own name, which is no duplicate.
test.each([
  ['', '', ['3'], '请填写规则名称'],
  ['', '午间配送', ['3'], '规则名称已存在,请重新填写'],
  ['', '夜间配送', [], '请选择门店后保存'],
  ['7', '午间配送', ['1'], '保存成功'],
])('scheme "%s" is saved as "%s" for the shops %j: %s', async (id, name, ticks, answer) => {
  await open(id, name)
  scheme.shops.pick(ticks)
  await scheme.save()
  expect(toast.value?.text).toBe(answer)
  expect(saved()).toHaveLength(answer === '保存成功' ? 1 : 0)
})

test.each([
  ['系统繁忙', () => (isDown = true)],
  ['门店加载失败', () => (owners = [])],
])('shops that could not be read (%s) are asked for again before anything is saved', async (why, fail) => {
  // Kept before `fail` runs, because one of the failures empties the list.
  const known = owners
  fail()
  await open('7', '午间配送')
  await scheme.save()
  expect([toast.value?.text, saved()]).toEqual([why, []])
  isDown = false
  owners = known
  await scheme.save()
  expect(saved()).toMatchObject([{ id: '7', shops: ['1'] }])
})

test('the title of the surcharge for the way stays without one, as after a change of 加价方式', () => {
  const price = {
    base_distance: 3,
    base_amount: 5,
    out: [],
    weight: [],
    weather_amount: 0,
    holiday_amount: 0,
  }
  // Weight, weather and holiday have no lines and are dropped; the second entry is kept although
  // it is empty too.
  expect(priceLines(price, 2).map(({ title }) => title)).toEqual(['基础价格', '区间加价'])
})

test('numbers that a rule was stored without read as 0', () => {
  const none = null as unknown as string
  const step = { out_distance: '3', out_raise: none, out_amount: '' }
  const price = { base_distance: 3, base_amount: none, out: [step], weight: [] }
  const lines = priceLines({ ...price, weather_amount: none, holiday_amount: '' }, 1).flatMap(
    (each) => each.lines,
  )
  // Null and empty text both become 0 in a line, while a surcharge of that kind gives no line at
  // all.
  expect(lines).toEqual(['起步 3 公里内 0 元；', '超出3 公里后，每增加 0 公里加 0 元；'])
})
