/*
 * Runs the goods form's composables against the demo service and checks the result in the
 * merchant's own catalogue and price requests. Each test starts a world with `startDemo`, opens a
 * form through `open`, edits its fields and sends them, then reads the very objects that the
 * service has changed. Failures are arranged beforehand, as an entry in `world.faults` or with
 * `loseAnswer`, and hit the next matching request. The signed-in account decides whether a price
 * holds at once or waits for approval, so the order of `signIn` calls matters. Store, router,
 * toasts, popups and dialogs are shared by all tests here.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { choosePlatformCategory } from '@/components/goods/property/choosePlatformCategory'
import { catalogueSeen, forgetMade, makeFrom } from '@/components/goods/standardGoods'
import { fieldsToSend } from '@/pages/goods/goods/form/parts/goodsRecord'
import { useGoodsForm, type GoodsFormInput } from '@/pages/goods/goods/form/parts/useGoodsForm'
import { useGoodsSave } from '@/pages/goods/goods/form/parts/useGoodsSave'
import { usePlatform, usePlatforms } from '@/pages/goods/goods/form/parts/usePlatforms'
import { $api } from '@/api'
import { API_GOODS } from '@/config/settings'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { QuotePage } from '@/types/quote'
import { dialogs, endDialogs } from '@/utils/dialog'
import { endPopups, popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { wait } from '@/utils/timing'
import { askForShopPrice, catalogueOf, controlsOf, priceIn, productsOf, reviewQuote, takeOver } from './goods'
import { shopGroups } from './orderGoods'
import { newSku } from './seed/goodsCatalogue'
import { loseAnswer, signIn, startDemo } from './testing'

// Vitest hoists this above the imports, so the form gets the mock too. Until a test gives it a
// result, it returns undefined.
vi.mock('@/components/goods/property/choosePlatformCategory', () => ({ choosePlatformCategory: vi.fn() }))

/**
 * `app.use(pinia)` also makes this the active store, which is why tests can call
 * `useGoodsFormStore()` outside a component.
 */
const pinia = createPinia()
/**
 * vue-router throws on a push to an unknown route name, so a name that the form navigates to has
 * to be listed here.
 */
const pages = ['goodsProperty', 'goodsList'].map((name) => ({ path: `/${name}`, name, component: {} }))
const router = createRouter({ history: createMemoryHistory(), routes: pages })

/**
 * Mounts a small app around the form, because the composables need the context of a `setup`
 * function. `setup` runs synchronously within `mount`, so `goods` is assigned before it is first
 * read.
 */
async function open(input: Partial<GoodsFormInput>) {
  let goods!: ReturnType<typeof useGoodsForm> & Omit<ReturnType<typeof useGoodsSave>, 'isSending'>
  const setup = () => {
    const form = useGoodsForm(input)
    const { publish, save, handIn } = useGoodsSave(form)
    goods = { ...form, publish, save, handIn }
    return () => null
  }
  const app = createApp({ setup }).use(pinia).use(router)
  app.mount(document.createElement('div'))
  // A failed load ends the wait as well, so a test whose goods can't be loaded fails at its own
  // expectations and not here.
  await vi.waitFor(() => expect(goods.loaded.data ?? goods.loaded.isFailed).toBeTruthy())
  return {
    ...goods,
    // By now `setup` is over. `runWithContext` lets `inject` find what this app provides, such as
    // the store and the router.
    platform: (tag: string) => app.runWithContext(() => usePlatform(goods.form, tag)),
    choosePlatforms: () => app.runWithContext(() => usePlatforms(goods.form)).choose(),
  }
}

test('a standard goods becomes a goods once, until that is saved or seen in the catalogue', async () => {
  const world = await startDemo()
  const { goods } = catalogueOf(world.merchants[0]!)
  const before = goods.length
  const made = () => goods.length - before

  // This fault is used up by the first call. That the next calls succeed shows that a failure
  // isn't remembered as a goods already made.
  world.faults.push({ path: '/standard/created/', errno: 5, times: 1 })
  await expect(makeFrom(1, false)).rejects.toMatchObject({ errno: 5 })
  // Both calls start before either has an answer, and one passes the id as a string. They must
  // still share one request. The result is `goods[0]` because `addGoods` puts new goods in front.
  const ids = await Promise.all([makeFrom(1, false), makeFrom('1', false)])
  expect([...ids, await makeFrom(1, true)]).toEqual(Array(3).fill(goods[0]!.id))
  expect(made()).toBe(1)
  const { form } = await open({ id: ids[0] })
  await useGoodsFormStore().goodsSubmit(fieldsToSend(form))
  forgetMade()
  expect(await makeFrom(1, false)).not.toBe(ids[0])

  // Without a reply nobody knows whether this goods was created.
  const unknown = { message: '商品可能已创建，请到商品列表中查看' }
  world.faults.push({ path: '/standard/created/', lost: true, times: 1 })
  await expect(makeFrom(2, false)).rejects.toBeDefined()
  await expect(makeFrom(2, false)).rejects.toEqual(unknown)
  await expect(makeFrom(3, true)).rejects.toEqual(unknown)
  // Standard goods 1 was made twice, before and after `forgetMade`, which gives 2. The lost
  // request and the two refused calls added nothing. The count becomes 3 only after
  // `catalogueSeen` lifts the refusal.
  expect(made()).toBe(2)
  catalogueSeen()
  await wait(0)
  await makeFrom(2, false)
  expect(made()).toBe(3)
})

test('another category has its own properties, also when the last answer is late', async () => {
  const world = await startDemo()
  const [goods] = catalogueOf(world.merchants[0]!).goods
  const store = useGoodsFormStore()
  const { form, platform } = await open({ id: goods!.id })
  form.short_title = '短'
  const entry = { propertyId: 1, propertyName: '口味', propertyValues: [] }
  form.propertys.swiftbuy = { 1: entry }
  // The entry for `ebai` is there for comparison: a new category on one platform must leave
  // another platform's properties alone.
  form.skus[0]!.sale_propertys = { swiftbuy: { 1: entry }, ebai: { 1: entry } }
  const swiftbuy = platform('swiftbuy')
  // The first definitions must have arrived before the fault is set. Otherwise their request could
  // use it up, and `undefined` further down would prove nothing.
  await vi.waitFor(() => expect(swiftbuy.definitions.value).toBeDefined())

  // The mock keeps this answer, so it also serves the second `chooseCategory` below.
  vi.mocked(choosePlatformCategory).mockResolvedValue({ name: '蛋糕烘焙', value: [201] })
  // The new category stands even though its properties fail to load. The old definitions must go
  // all the same, as they belong to the former category.
  world.faults.push({ path: '/goods/tagProperty/', errno: 5, times: 1 })
  await swiftbuy.chooseCategory()
  expect(form.propertys.swiftbuy).toEqual({})
  expect(form.skus[0]!.sale_propertys).toEqual({ swiftbuy: {}, ebai: { 1: entry } })
  expect(swiftbuy.definitions.value).toBeUndefined()
  // The properties that failed to load are loaded once somebody wants to fill them in.
  await swiftbuy.open('goodsProperty')
  expect(swiftbuy.definitions.value).toBeDefined()

  // The form of the next goods begins empty, and a late reply for this goods doesn't reach it.
  world.faults.push({ path: '/goods/tagProperty/', delay: 60, times: 1 })
  // Not awaited: `wait(0)` lets the request set off, and its answer, 60 ms late, then arrives when
  // the next form is already open.
  const late = swiftbuy.chooseCategory()
  await wait(0)
  const next = await open({})
  await late
  expect(next.form).toMatchObject({ name: '', propertys: {}, skus: [] })
  expect(next.form).not.toHaveProperty('short_title')
  expect(Object.keys(store.goodsPropertyMap)).toEqual([])
})

test('a save takes back nothing that somebody else has changed meanwhile', async () => {
  const world = await startDemo()
  const goods = catalogueOf(world.merchants[0]!).goods.find(({ skus }) => skus.length === 3)!
  const { form, save } = await open({ id: goods.id })
  // From here on the catalogue differs from what the form has loaded: another third SKU, another
  // name, and a new price and stock for the first SKU. The form itself changes only the second
  // SKU's price.
  goods.skus.splice(2, 1, newSku(7, '新款', 5))
  Object.assign(goods, { name: '新名字' })
  Object.assign(goods.skus[0]!, { price: '88.80', origin_price: '88.80', stock: 0 })
  form.skus[1]!.price = '55'

  // A save reads the goods again before it writes. If that fails, it must stop there, since it
  // couldn't tell its own changes from those of others.
  world.faults.push({ path: '/goods/detail/', errno: 5, message: '服务繁忙', times: 1 })
  await save()
  expect(toast.value?.text).toBe('服务繁忙')
  expect(goods.skus[1]!.price).not.toBe('55')
  await save()
  // In order: the price that somebody else set, the one from this form, and that of the SKU that
  // took the third place.
  const prices = ['88.80', '55', '5.00']
  expect(goods.skus.map(({ price }) => price)).toEqual(prices)
  // The form for price changes begins with these.
  expect(goods.skus.map(({ origin_price }) => origin_price)).toEqual(prices)
  expect(goods).toMatchObject({ name: '新名字', skus: [{ stock: 0 }, {}, {}] })
})

test('what is put right after a lost answer is saved, and a SKU is added once', async () => {
  const world = await startDemo()
  const goods = catalogueOf(world.merchants[0]!).goods.find(({ skus }) => skus.length === 3)!
  // Name and price are copied now, because the save below changes this same goods object.
  const { name } = goods
  const [{ price }] = goods.skus as [(typeof goods.skus)[0]]
  const { form, save } = await open({ id: goods.id })
  form.name = '错名字'
  form.skus[0]!.price = '2.4'
  form.skus.push({ ...useGoodsFormStore().skuTpl(), name: '四只装', price: '99', stock: '5' })
  // The service carries out the submit and only its answer is lost. The form therefore can't know
  // that the wrong values were stored.
  loseAnswer('/goods/submit/')
  await save()
  expect(goods).toMatchObject({ name: '错名字', skus: [{ price: '2.4' }, {}, {}, { price: '99' }] })
  // These are the values that the form was loaded with. Compared with those alone, nothing would
  // seem changed and the wrong name would stay.
  form.name = name
  form.skus[0]!.price = price
  await save()
  // `toMatchObject` also compares the length of arrays, so a second “四只装” would fail here.
  expect(goods).toMatchObject({ name, skus: [{ price }, {}, {}, { name: '四只装' }] })
})

test("a store's wrong price no longer waits for approval once it is put right after a lost answer", async () => {
  const merchant = (await startDemo()).merchants[0]!
  await signIn('dianzhang')
  // Requests are added and removed within this array, so the reference stays current. Only
  // `removeGoods` puts a new array in its place.
  const { quotes } = controlsOf(merchant)
  const goods = catalogueOf(merchant).goods.find((each) => !quotes.some((quote) => quote.goods === each))!
  const [{ id, price }] = goods.skus as [(typeof goods.skus)[0]]
  const { form, save } = await open({ id: goods.id })
  form.skus[0]!.price = '2.4'
  loseAnswer('/goods/submit/')
  await save()
  const asked = () => quotes.filter((quote) => quote.goods === goods).map(({ prices }) => prices)
  expect(asked()).toEqual([new Map([[id, '2.4']])])
  form.skus[0]!.price = price
  await save()
  // The price now equals the catalogue's, yet it stays in the request: `handToOffice` drops an
  // unchanged price only if the earlier request didn't name that SKU.
  expect(asked()).toEqual([new Map([[id, price]])])
})

test('prices that a store has asked for wait together, and the head office sees and passes all of them', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const account = merchant.accounts.find(({ id }) => String(id) === '2002')!
  const { quotes } = controlsOf(merchant)
  const goods = catalogueOf(merchant).goods.find(
    (each) => each.skus.length === 3 && each.shops.size > 1 && !quotes.some((quote) => quote.goods === each),
  )!
  const [shop, other] = [...goods.shops] as [number, number]
  // Numbers from before any change, on which all sums below are based. They work only if the first
  // SKU is the cheapest.
  const [cheapest, second, third] = goods.skus.map(({ price }) => Number(price)) as [number, number, number]
  async function change(at: number, price: number) {
    await signIn('dianzhang')
    const { form, save } = await open({ id: goods.id })
    form.skus[at]!.price = String(price)
    await save()
  }
  /** The prices on the quote's card. */
  async function asked() {
    // This leaves the head office signed in, so a step for the store has to sign in again
    // afterwards.
    await signIn()
    const { data } = await $api.call<QuotePage>(`${API_GOODS}/quote/list/`, { filter: 11, count: 99 })
    return data!.data!.find(({ id }) => id === goods.id)!.skus!.map(({ price }) => Number(price))
  }
  const setPrices = (...prices: number[]) => {
    const sent = prices.map((price, at) => ({ id: goods.skus[at]!.id, price: String(price) }))
    return $api.call(`${API_GOODS}/goods/price/`, { id: goods.id, prices: JSON.stringify(sent) })
  }
  const inShops = () => [shop, other].map((id) => Number(priceIn(merchant, goods, id)))
  const [, before] = inShops()

  askForShopPrice({ merchant, account }, goods, shop, String(cheapest + 3))
  // Nothing but a price for one shop was asked for, 3 above the cheapest SKU. The card shows each
  // SKU raised by the same 3.
  expect(await asked()).toEqual([cheapest + 3, second + 3, third + 3])
  await change(1, second + 1)
  await signIn('dianzhang')
  // The sheet for new prices sends those of all SKUs.
  await setPrices(cheapest, second + 1, third + 2)
  // The first price sent equals the catalogue's and wasn't asked for before, so it is dropped and
  // the shop's +3 still shows. The second was in the earlier request, the third differs from the
  // catalogue, so both count.
  expect(await asked()).toEqual([cheapest + 3, second + 1, third + 2])
  reviewQuote(merchant, quotes[0]!, true)
  expect(goods.skus.map(({ price }) => Number(price))).toEqual([cheapest, second + 1, third + 2])
  // The lowest price is still `cheapest`, so `setPrices` leaves the online shops alone. Only the
  // shop named in the request gets its +3.
  expect(inShops()).toEqual([cheapest + 3, before])

  // The shop's own price stays, also when one without approval is changed.
  await signIn()
  await setPrices(cheapest, second + 1, third + 5)
  expect(inShops()).toEqual([cheapest + 3, before])

  // A new price of the cheapest SKU is one for all online shops. What was refused isn't asked for again.
  askForShopPrice({ merchant, account }, goods, shop, String(cheapest + 5))
  // This changes the lowest price, so `handToOffice` doesn't carry over the shop's +5.
  await change(0, cheapest + 1)
  expect(await asked()).toEqual([cheapest + 1, second + 1, third + 5])
  reviewQuote(merchant, quotes[0]!, false)
  // A refused request is replaced and not merged, so `cheapest + 1` is gone from the next card.
  await change(1, second + 4)
  expect(await asked()).toEqual([cheapest, second + 4, third + 5])
})

test("the head office's new price holds at once, also while a store's waits", async () => {
  const world = await startDemo()
  // A seeded request that still waits. The new price must reach the catalogue without any call of
  // `reviewQuote`.
  const { goods } = controlsOf(world.merchants[0]!).quotes.find(({ is_check }) => is_check === '0')!
  const { form } = await open({ id: goods.id })
  form.skus[0]!.price = '55'
  await useGoodsFormStore().goodsSubmit(fieldsToSend(form))
  expect(goods.skus[0]).toMatchObject({ price: '55', origin_price: '55' })
})

test('a goods that is to go to a shop given up meanwhile is refused, not saved and published nowhere', async () => {
  const world = await startDemo()
  const merchant = world.merchants[0]!
  const [goods] = catalogueOf(merchant).goods
  const { form } = await open({ id: goods!.id })
  form.name = '新名字'
  // The shop goes after the form was opened. `channels[0]` then means the next shop, which still
  // exists.
  const [gone] = merchant.channels.splice(0, 1)
  const send = (targets: string) =>
    useGoodsFormStore().goodsSubmit(fieldsToSend(form, { save_status: 3, targets }))
  // The existing shop comes first in the list, so the check has to cover all targets before
  // anything is written. The unchanged name below proves that.
  await expect(send(`${merchant.channels[0]!.id},${gone!.id}`)).rejects.toMatchObject({
    message: '店铺不存在',
  })
  expect(goods!.name).not.toBe('新名字')
  await send(`${merchant.channels[0]!.id}`)
  expect(goods!.name).toBe('新名字')
})

test('a platform without shops in the account’s group is no want of shops; whose last one is gone binds another', async () => {
  const merchant = (await startDemo()).merchants[0]!
  document.body.innerHTML = '<div id="page-popup"></div>'
  // The account now works in shop group 2, which has no shop on 京东秒送 (`daojia`).
  catalogueOf(merchant).groupOf.set(String(merchant.accounts[0]!.id), 2)
  const { form, publish, choosePlatforms } = await open({ id: catalogueOf(merchant).goods[0]!.id })
  function sellOn(...tags: string[]) {
    form.channels = tags
    form.source_cate_map = Object.fromEntries(tags.map((tag) => [tag, { name: '', value: '' }]))
  }

  sellOn('daojia')
  void publish()
  await vi.waitFor(() => expect(toast.value?.text).toBe('当前门店分组中没有所选渠道的店铺'))
  expect(popups).toEqual([])

  sellOn('daojia', 'eleme')
  // Kept as a promise, because `publish` waits for the popup. Awaiting it before `endPopups` would
  // block the test.
  const asked = publish()
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  expect(popups[0]!.options.options).toMatchObject({ groups: { eleme: {} } })
  endPopups()
  await asked

  // Emptied in place, since the service reads this same array. Now the merchant has no shops at
  // all, which calls for another message than a group without them.
  merchant.channels.length = 0
  await publish()
  expect(toast.value?.text).toBe('请补充销售渠道信息')
  // The empty `catch` keeps a rejection, should closing the dialog cause one, from counting as an
  // unhandled error.
  choosePlatforms().catch(() => {})
  await vi.waitFor(() => expect(dialogs[0]?.buttons.map(({ text }) => text)).toContain('去绑定'))
  endDialogs()
})

test('refused prices are handed in from the form as they were, or kept back where only the store sees them', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const { quotes } = controlsOf(merchant)
  const { goods, prices } = quotes.find(({ is_check }) => is_check === '2')!
  // Looked up anew each time, because `handToOffice` puts a new object in place of the former
  // request.
  const quote = () => quotes.find((each) => each.goods === goods)!
  async function isListed() {
    await signIn()
    const { data } = await $api.call<{ data: { id: number }[] }>(`${API_GOODS}/quote/list/`, { count: 99 })
    await signIn('dianzhang')
    return data!.data.some(({ id }) => id === goods.id)
  }
  await signIn('dianzhang')
  await (await open({ id: goods.id })).handIn()
  expect(quote()).toMatchObject({ is_check: '0', prices })
  expect(goods.price_status).toBe('1')

  reviewQuote(merchant, quote(), false)
  const { form, save } = await open({ id: goods.id })
  form.skus[0]!.price = '77'
  // Kept back, the request has an empty `is_check`. The head office's list leaves it out, but
  // `openQuote` still finds it, so the later `handIn` can set it to “0” with the 77 intact.
  await save(true)
  expect(goods.price_status).toBe('4')
  expect(await isListed()).toBe(false)
  await (await open({ id: goods.id })).handIn()
  expect(await isListed()).toBe(true)
  expect(quote().prices.get(goods.skus[0]!.id)).toBe('77')
})

test('an activity price that was set in the form can be ended, and stays ended', async () => {
  const merchant = (await startDemo()).merchants[0]!
  // Without an `ebai` activity at the start, the one found later must come from the price set in
  // the form.
  const goods = catalogueOf(merchant).goods.find(({ skus }) => !skus[0]!.act_source_id.ebai)!
  const [sku] = goods.skus
  const { form, save } = await open({ id: goods.id })
  form.skus[0]!.act_price.ebai = { price: '9.9' }
  await save()
  const stop = () => $api.call(`${API_GOODS}/goods/stopAct/`, { skusId: sku!.id, channel: 'ebai' })
  await stop()
  const running = () => goods.skus[0]!.act_source_id.ebai
  // The activity still runs when the call returns, as it is ended a little later. Hence the wait
  // of up to 3 seconds.
  expect(running()).toBeDefined()
  await vi.waitFor(() => expect(running()).toBeUndefined(), 3000)
  const next = await open({ id: goods.id })
  next.form.name += '（新）'
  // `storedSku` derives activities from the activity prices. Had the ended price remained in the
  // form, this save would start the activity again.
  await next.save()
  expect(goods.name).toContain('（新）')
  expect(running()).toBeUndefined()
})

test('renamed goods have their new name in the order form and the online shops, also imported ones', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const shop = merchant.channels[0]!.id
  const products = () => productsOf(merchant, shop).map(({ name }) => name)
  const ordered = () =>
    shopGroups({ merchant, root: 'main' }, String(shop)).flatMap(({ goods }) => goods.map(({ name }) => name))
  const product = productsOf(merchant, shop).find(({ relate_id }) => !relate_id)!
  const cake = catalogueOf(merchant).goods.find(({ name }) => name === '巴斯克芝士蛋糕')!
  // `takeOver` runs while this list is built, before a form opens. It sets the product's
  // `relate_id`, by which a later rename finds the product in the shop.
  for (const [{ id }, name] of [
    [takeOver(merchant, shop, product), '周年蛋糕'],
    [cake, '榴莲芝士蛋糕'],
  ] as const) {
    const { form, save } = await open({ id })
    form.name = name
    await save()
    expect(products()).toContain(name)
    expect(ordered()).toContain(name)
  }
  expect([...products(), ...ordered()]).not.toContain('巴斯克芝士蛋糕')
  // The imported goods no longer waits to be confirmed.
  expect(catalogueOf(merchant).goods.find(({ name }) => name === '周年蛋糕')!.status).toBe('1')
})
