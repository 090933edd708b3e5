/*
 * Runs the composables behind the goods pages against the demo backend and checks what the user is
 * told and what ends up stored. Most tests mount a composable through open(), drive it as a page
 * would, then compare the toast, dialog or popup with the merchant's own records. Those records
 * are held directly, so a test can also change them behind the page's back. Pinia and the router
 * are shared by all tests here, so store state can carry over from one test to the next.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useCardActions } from '@/components/goods/card/useCardActions'
import { QUOTE_WAITING, useQuotes } from '@/components/goods/quote/useQuotes'
import { openSelector } from '@/composables/pickers'
import { useBatchPrice } from '@/pages/goods/goods/batch/updatePrice/parts/useBatchPrice'
import { useGroupForm } from '@/pages/goods/goods/grouping/parts/useGroupForm'
import { useShopGroup } from '@/pages/goods/goods/list/parts/useShopGroup'
import { useProductActions } from '@/pages/goods/goods/onlineGoods/parts/useProductActions'
import { useGoodsStore } from '@/store/modules/goods'
import { dialogs, endDialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { $toast, toast } from '@/utils/toast'
import { catalogueOf, controlsOf, productsOf } from './goods'
import { tasksOf } from './goodsTasks'
import { startDemo } from './testing'

// Vitest hoists this above the imports, so the composables receive the stub. Until a test gives it
// a value, the stub returns undefined.
vi.mock('@/composables/pickers', () => ({ openSelector: vi.fn() }))

/**
 * Navigation by name throws for a name the router doesn't know, so the targets need records even
 * though nothing is rendered for them.
 */
const pages = ['ShopsSelector', 'goodsSelector', 'goodsTask'].map((name) => ({
  path: '/',
  name,
  component: {},
}))
const router = createRouter({ history: createMemoryHistory(), routes: pages })
const pinia = createPinia()

// A page that has started a task sends nothing more until its question is answered or closed.
afterEach(endDialogs)

/** Runs a composable as a page would. */
function open<T>(use: () => T) {
  // Mounting runs setup synchronously, so the variable is filled before it is returned, which is
  // what the assertion relies on. Nothing unmounts the app, so several opened forms can exist side
  // by side.
  let used!: T
  const setup = () => {
    used = use()
    return () => null
  }
  createApp({ setup }).use(pinia).use(router).mount(document.createElement('div'))
  return used
}

async function isRefused(send: () => Promise<unknown>, message: string) {
  // Closing the last toast first keeps an earlier refusal with the same text from passing for this
  // one. The call itself must resolve: a refusal here is a toast, not a rejection.
  $toast.close()
  await send()
  expect(toast.value?.text).toBe(message)
}

test('prices change only for what was chosen for that, and once', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const { length } = tasksOf(merchant)
  const { setPriceScope } = useGoodsStore(pinia)
  const { form, chooseRange, confirm } = open(useBatchPrice)
  const chooseEarlier = () => {
    // These ids go into the store directly, not by way of the form's own range choice, so confirm
    // must not take them as an answer.
    setPriceScope({ type: 'shop', ids: [merchant.channels[0]!.id] })
    setPriceScope({ type: 'goods', ids: [5007] })
  }

  await isRefused(confirm, '请正确输入改价幅度')
  form.BatchPrice.price = '5'
  chooseEarlier()
  await isRefused(confirm, '请选择具体指定商品')
  for (const [value, message] of [
    ['指定店铺', '请选择具体指定店铺'],
    ['指定商品', '请选择具体指定商品'],
  ] as const) {
    // Both kinds of ids are filled in before the range is picked. That confirm still asks for them
    // proves that picking a range drops what was chosen earlier.
    chooseEarlier()
    vi.mocked(openSelector).mockResolvedValue({ value } as never)
    await chooseRange()
    await isRefused(confirm, message)
  }

  // After a change of the shop group the chosen shops aren't listed any more, so they must not count.
  chooseEarlier()
  // Goods are chosen again at this point, so the refusal below can be due to nothing but the shops
  // that the group change has cleared.
  const group = open(() => useShopGroup(() => {}))
  await vi.waitFor(() => expect(group.groups.value).toHaveLength(3))
  await group.choose(group.groups.value[1]!)
  await isRefused(confirm, '请选择店铺')
  expect(tasksOf(merchant)).toHaveLength(length)

  // The form can be opened again while its change is on the way: the change must still happen only once.
  chooseEarlier()
  // The array is evaluated in order: the first confirm has already begun when the second form
  // opens and confirms too. Both calls must resolve, yet one task is added.
  await Promise.all([confirm(), open(useBatchPrice).confirm()])
  expect(tasksOf(merchant)).toHaveLength(length + 1)
})

test('a price change that was left is not made later: opened anew, the form asks again what it is for', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const { length } = tasksOf(merchant)
  const { form } = open(useBatchPrice)
  Object.assign(form.BatchPrice, { price_type: '降价', price: '50', priceRange: '指定商品' })
  const { setPriceScope } = useGoodsStore(pinia)
  setPriceScope({ type: 'shop', ids: [merchant.channels[0]!.id] })
  setPriceScope({ type: 'goods', ids: [5007] })
  const again = open(useBatchPrice)
  // Type and price outlive the form that was left, while the range is emptied, so the user has to
  // say again what the change is for.
  expect(again.form.BatchPrice).toMatchObject({ price_type: '降价', price: '50', priceRange: '' })
  // Even the same kind of choice begins without the former goods.
  again.form.BatchPrice.priceRange = '指定商品'
  await isRefused(again.confirm, '请选择具体指定商品')
  expect(tasksOf(merchant)).toHaveLength(length)
})

test('who gets no answer about a download looks for it before asking for another copy', async () => {
  const world = await startDemo()
  const channel = world.merchants[0]!.channels[0]!.id
  const [product] = productsOf(world.merchants[0]!, channel)
  const act = open(() => useProductActions({ channel, changeShelf: async () => {}, renew: () => {} }))
  world.faults.push({ path: '/product/download/', lost: true, times: 1 })
  // Not awaited here, because the promise stays open until the dialog is answered, and the test
  // has to answer it itself.
  const done = act('download', { id: product!.id, source_id: product!.source_id } as never)
  await vi.waitFor(() => expect(dialogs[0]?.message).toContain('请先核对任务中心'))
  dialogs[0]!.buttons[1]!.tap()
  // Choosing to look at the tasks rejects with 'close', so the caller doesn't take the download
  // for done. The route is awaited separately because navigation is asynchronous.
  await expect(done).rejects.toBe('close')
  await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('goodsTask'))
})

test('a shop group is saved once it is whole', async () => {
  const { groups } = catalogueOf((await startDemo()).merchants[0]!)
  const { form, save } = open(() => useGroupForm('0'))
  // The fields add up from round to round, and each round must be asked for the next gap. A name
  // of one space counts as missing; '外卖组 ' passes and is stored below without its trailing space.
  for (const [filled, missing] of [
    [{ name: ' ' }, '请输入分组名称'],
    [{ name: '外卖组 ' }, '请选择分组条件'],
    [{ type: '2' }, '请选择渠道'],
    [{ tags: ['eleme'] }, '请选择门店'],
  ] as const) {
    Object.assign(form, filled)
    await isRefused(save, missing)
  }
  expect(groups).toHaveLength(3)
  form.channels = [30100]
  await save()
  expect(groups.at(-1)).toMatchObject({ name: '外卖组', type: '2', tags: ['eleme'], channels: [30100] })
})

test.each([
  ['submit', 'kept back', '4'],
  ['subReview', 'refused', '3'],
] as const)('"%s" hands in a price that was %s', async (button, _what, status) => {
  const merchant = (await startDemo()).merchants[0]!
  const { goods } = controlsOf(merchant).quotes[0]!
  // The status is set on the stored goods, and the same object is handed to the action, so the
  // last line reads the backend's record and not a copy.
  goods.price_status = status
  const { act } = open(() => useCardActions(() => {}))
  await act(button, goods)
  expect(goods.price_status).toBe('1')
})

const openQuotes = () => open(() => useQuotes(() => ({ filter: QUOTE_WAITING, accountId: '' })))

test('the head office accepts only quotes that still stand as it has seen them', async () => {
  const world = await startDemo()
  const merchant = world.merchants[0]!
  const { list, review } = openQuotes()
  await list.reload()
  const seen = list.rows.value.slice(0, 4)
  // Pairs each row the page has loaded with its stored quote, by goods id. Changing a stored quote
  // later leaves the page with outdated knowledge, which is the case under test.
  const stored = seen.map(({ id }) => controlsOf(merchant).quotes.find(({ goods }) => goods.id === id)!)
  const states = () => stored.map(({ is_check }) => is_check)

  // Two cards that are answered quickly one after the other: both answers count.
  await Promise.all([review(true, [seen[0]!]), review(true, [seen[1]!])])
  expect(states()).toEqual(['1', '1', '0', '0'])

  // Accepting reads the list again before it changes anything: when that request fails, the review
  // is rejected and the third quote stays at '0'.
  world.faults.push({ path: '/quote/list/', errno: 5, times: 1 })
  await expect(review(true, [seen[2]!])).rejects.toEqual({})
  const changed = { message: '报价有变动，请核对后再审核' }
  stored[3]!.is_check = '2'
  // One changed quote holds back the whole batch: the third hasn't changed yet, but it isn't
  // accepted either.
  await expect(review(true, [seen[2]!, seen[3]!])).rejects.toEqual(changed)
  // The store now asks for a price in a single online shop.
  stored[2]!.shops = new Map([[merchant.channels[0]!.id, '1.80']])
  await expect(review(true, [seen[2]!])).rejects.toEqual(changed)
  expect(states()).toEqual(['1', '1', '0', '2'])
  // Turning down needs no such match: the same quote whose shops have changed goes to '2' without
  // complaint.
  await review(false, [seen[2]!])
  expect(states()).toEqual(['1', '1', '2', '2'])
})

test('on a slow line, all cards count that are answered one after the other', async () => {
  const { quotes } = controlsOf((await startDemo()).merchants[0]!)
  const { list, review } = openQuotes()
  await list.reload()
  const seen = list.rows.value.slice(0, 3)
  const call = $api.call.bind($api)
  /** Replies on their way, in the order of their requests. */
  const replies: (() => void)[] = []
  const line = vi.spyOn($api, 'call').mockImplementation(async (...request) => {
    // The backend handles each request at once and only the reply is held back, so the test
    // decides in which order the page hears of the results.
    const reply = await call(...request)
    await new Promise<void>((arrive) => replies.push(arrive))
    return reply as never
  })
  const requests = (count: number) => vi.waitFor(() => expect(replies).toHaveLength(count))
  const reviews: Promise<void>[] = []
  // Counts on two requests per card up to its answer: the list, then the review. For card 1 that
  // means waiting for 3 replies, the third of which (index 2) is its list.
  async function accept(at: number) {
    reviews.push(review(true, [seen[at]!]))
    await requests(2 * at + 1)
  }
  for (const at of [0, 1]) {
    await accept(at)
    replies[2 * at]!()
    await requests(2 * at + 2)
  }
  // Now replies 1 and 3 hold the answers for the first two cards, and reply 4 is the list for the
  // third.
  await accept(2)
  // The third card still waits for the list when the answers to the others arrive, the second one's first.
  for (const at of [3, 4, 1, 5, 6, 7, 8]) {
    // Later replies don't exist until earlier ones have arrived; calling a missing one throws, and
    // waitFor tries again. The timeout after it lets the page react before the next reply is let
    // go.
    await vi.waitFor(() => replies[at]!())
    await new Promise((resolve) => setTimeout(resolve))
  }
  await Promise.all(reviews)
  // The spy sits on the shared $api, so without this the next test would wait for replies that
  // nobody lets go.
  line.mockRestore()
  for (const { id } of seen) expect(quotes.find(({ goods }) => goods.id === id)!.is_check).toBe('1')
})

test('a new price for a SKU that a colleague has removed is refused, and the others can be changed', async () => {
  const { goods: all } = catalogueOf((await startDemo()).merchants[0]!)
  const goods = all.find(({ skus }) => skus.length === 3)!
  // The ids become strings because the popup's save takes maps keyed by string.
  const [gone, ...left] = goods.skus.map(({ id }) => String(id))
  document.body.innerHTML = '<div id="page-popup"></div>'
  const { act } = open(() => useCardActions(() => {}))
  // The refused save below must neither reject this promise nor end the popup, as the same save is
  // used a second time.
  const done = act('changePrice', goods as never)
  const save = popups[0]!.options.events!.save as (
    typed: Map<string, string>,
    loaded: Map<string, string>,
  ) => void
  goods.skus.shift()
  save(new Map([[gone!, '30']]), new Map())
  await vi.waitFor(() => expect(toast.value?.text).toBe('规格不存在'))
  // With the first of three SKUs gone, index 1 is the former third, which keeps its price, and
  // left[0] is the former second, now at index 0, which gets '30'.
  const { price } = goods.skus[1]!
  save(new Map([[left[0]!, '30']]), new Map())
  await done
  expect(goods.skus.map((sku) => sku.price)).toEqual(['30', price])
})
