/*
 * Plays scenarios on the rules for prices: locks, markups, accounts exempt from review, and the
 * review of prices that stores ask for. Several of them keep a store and the head office open side
 * by side, or change a record directly to play a colleague. `controlsOf` gives the service's own
 * records, and these are compared with what the pages say. A recurring order matters: a form or
 * list is loaded first, the record changes next, and only then does the user save or pass.
 */
import { expect } from 'vitest'
import { sortingOf } from '../demo/channelGoods'
import { catalogueOf, controlsOf, productsOf } from '../demo/goods'
import { centre, fill, pause, tapAgain, tapButton, tapText } from './finger'
import { flow, goTo, lookAtOrder, superAdmin, type Service } from './harness'

const chain = ({ world }: Service) => world.merchants[0]!

flow(
  'goods that the head office locks keep their price, whatever a store has open',
  async ({ open, service }) => {
    const store = await open({ as: { username: 'dianzhang', password: 'demo123' }, path: '/goods/list' })
    await store.getByRole('button', { name: '更多' }).first().tap()
    await pause(store)
    await tapText(store, '改价')
    // The store's price is typed before the lock exists, and the sheet stays open while the head
    // office works in the other page.
    await store.getByLabel('改价后').first().fill('19')

    const office = await open({ as: superAdmin, path: '/goods/fixed' })
    await tapButton(office, '添加锁定商品')
    await office.getByText('时间', { exact: true }).waitFor()
    await pause(office)
    // The categories depend on the merchants, so this tap is refused until one is chosen.
    await tapText(office, '分类')
    await office.getByText('请先选择商户').waitFor()
    await tapText(office, '商户')
    await office.getByRole('checkbox', { name: 'dianzhang' }).tap()
    await tapButton(office, '确定')
    await office.getByText('已选1家商户').waitFor()
    await pause(office)
    // The service refuses a lock without dates, and the form keeps its contents.
    await tapButton(office, '保存')
    await office.getByText('请选择开始和结束时间').last().waitFor()
    // The dates are picked in two steps, begin and end, and both are taken as the picker offers
    // them.
    await tapText(office, '时间')
    await tapButton(office, '下一步')
    await pause(office)
    await tapButton(office, '确定')
    await pause(office)
    await tapButton(office, '保存')
    // No category was chosen, so the lock covers all of them and its card says so.
    await office.locator('.control-card', { hasText: '全部分类' }).waitFor()

    // Sends the price from the sheet that was opened before the lock. The page could not know of
    // it, so the refusal has to come with the answer.
    await tapButton(store, '确定')
    await store.getByText('已被总部锁定').waitFor()

    // Once the lock is deleted, the store can send its price.
    await pause(office)
    await office
      .locator('.control-card', { hasText: '全部分类' })
      .getByRole('button', { name: '删除', exact: true })
      .tap()
    await office.getByText('确认删除该锁定？').waitFor()
    await pause(office)
    await tapButton(office, '确定')
    // The lock has to be gone before the store tries again, or the second attempt would meet it
    // too.
    await expect.poll(() => office.getByText('全部分类').count()).toBe(0)
    // Nothing is typed anew: the sheet has kept the price through the refusal.
    await tapButton(store, '确定')
    await store.getByText('改价提交成功').waitFor()
    // The newest quote comes first, and '0' marks it as still open for review.
    expect(controlsOf(chain(service)).quotes[0]).toMatchObject({ is_check: '0' })
  },
)

flow(
  'a new rule raises prices in the online shops; one that is refused is kept',
  async ({ open, service }) => {
    const SHOP = 30101
    // Reads the shop's products anew at each call, so that prices can be compared before and after
    // a rule. The pairs fit straight into a `Map`.
    const prices = () =>
      productsOf(chain(service), SHOP).map(({ relate_id, price }) => [relate_id, price] as const)
    // Takes the first product that is linked to goods of the catalogue; those without a
    // `relate_id` are passed over.
    const [id, before] = prices().find(([relate]) => relate)!

    const page = await open({ as: superAdmin, path: '/goods/strategy' })
    await tapButton(page, '创建提价规则')
    await page.getByText('价格区间').waitFor()
    await pause(page)
    // The goods depend on the shops in the same way, so they can't be chosen first.
    await tapText(page, '商品')
    await page.getByText('请先选择门店').waitFor()
    await page.getByText('选择渠道').tap()
    await page.getByRole('checkbox', { name: '维墨捷选' }).tap()
    await tapButton(page, '确定')
    await page.getByText('已选1个渠道').waitFor()
    // A range from 900 to 1 is the wrong way round. The service must not apply the rule, and the
    // form must keep all that was entered.
    await page.getByLabel('最低价格').fill('900')
    await page.getByLabel('最高价格').fill('1')
    await page.getByLabel('按百分比').fill('10')
    await pause(page)
    await tapButton(page, '保存')
    await page.getByText('价格区间的起始价不能大于结束价').waitFor()
    expect(await page.getByLabel('最低价格').inputValue()).toBe('900')
    await page.getByText('已选1个渠道').waitFor()
    // The refused rule has not touched the price.
    expect(new Map(prices()).get(id)).toBe(before)

    // Without bounds the rule holds for every price, so the product under watch is sure to be
    // raised.
    await page.getByLabel('最低价格').fill('')
    await page.getByLabel('最高价格').fill('')
    await tapButton(page, '保存')
    await page.getByText('提价10%').waitFor()
    // Ten per cent on 15.00 gives 16.50, for example. The comparison allows for rounding to two
    // decimals, and `Number` is needed because prices can be strings.
    expect(Number(new Map(prices()).get(id))).toBeCloseTo(Number(before) * 1.1, 2)

    // The rounding of all prices is changed on the list of rules, to which saving has led back.
    await pause(page)
    await tapButton(page, '修改分位规则')
    await page.getByRole('option', { name: '分位取9' }).tap()
    await page.getByText('当前分位处理方式： 分位取9').waitFor()
    // The last digit becomes 9, in the price that the rule has already raised.
    expect(String(new Map(prices()).get(id))).toMatch(/9$/)
  },
)

flow('an account is exempt from review until that is taken back', async ({ open, service }) => {
  // A function, because the list must be read again after each change.
  const exempt = () => controlsOf(chain(service)).exempt.map(({ account_id }) => account_id)
  const page = await open({ as: superAdmin, path: '/goods/auditing' })
  await page.getByText('dianyuan').waitFor()
  await tapButton(page, '添加免审账号')
  await page.getByText('请输入').tap()
  await page.getByRole('option', { name: 'dianzhang' }).tap()
  await pause(page)
  await tapButton(page, '保存')
  await page.locator('.control-card', { hasText: 'dianzhang' }).waitFor()
  // The check includes the order, on which the deletion of the first entry below relies.
  expect(exempt()).toEqual(['2002', '2003'])

  await pause(page)
  await page.getByRole('switch').tap()
  await page.getByText('确认关闭报价审核吗?').waitFor()
  // Tapping the switch only asks the question. It must stay on until the user has confirmed.
  expect(await page.getByRole('switch').getAttribute('aria-checked')).toBe('true')
  await pause(page)
  await tapButton(page, '确定')
  await expect.poll(() => page.getByRole('switch').getAttribute('aria-checked')).toBe('false')
  expect(controlsOf(chain(service)).is_open).toBe(0)

  await pause(page)
  await page.getByRole('button', { name: '删除', exact: true }).first().tap()
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('删除成功').waitFor()
  // The first card was deleted, which leaves the second of the two accounts.
  expect(exempt()).toEqual(['2003'])
})

flow('a rule or lock that could not be read can not be overwritten', async ({ open }) => {
  // No record has the id 999, so both forms fail to load.
  for (const path of ['/goods/strategy/edit?id=999', '/goods/fixed/edit?id=999']) {
    const page = await open({ as: superAdmin, path })
    await page.getByRole('button', { name: '重新加载' }).waitFor()
    // A form without its record must not offer to save, because its empty fields would replace
    // what is stored. The wait for the reload button comes first, since `count()` takes the page
    // as it is.
    expect(await page.getByRole('button', { name: '保存' }).count()).toBe(0)
  }
})

flow('a lock whose answer was lost is not made twice unawares', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/goods/fixed/edit' })
  await page.getByText('时间', { exact: true }).waitFor()
  // Breaks off the request within the browser. The page can't tell whether the service has carried
  // it out, so it must ask the user to check the list.
  await page.route('**/set/lockSave/', (route) => route.abort())
  await pause(page)
  await tapButton(page, '保存')
  await page.getByText('请先核对商品锁定列表').waitFor()
  await pause(page)
  await tapButton(page, '我知道了')
  // The form stays open after the message, and the user decides whether to save again.
  expect(await page.getByRole('button', { name: '保存' }).count()).toBe(1)
})

flow(
  'a rule outlives a look at an order, and one saved meanwhile is not made twice',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/strategy' })
    const { rules } = controlsOf(chain(service))
    // Kept as a number, because `rules` itself grows when the rule is saved.
    const before = rules.length
    await tapButton(page, '创建提价规则')
    await page.getByLabel('按百分比').fill('12')
    await page.getByRole('button', { name: '渠道 选择渠道' }).tap()
    await page.getByRole('checkbox', { name: '维墨捷选' }).tap()
    await tapButton(page, '确定')
    await page.getByText('已选1个渠道').waitFor()
    await pause(page)
    await page.getByText('选择门店').tap()
    await page.getByRole('checkbox', { name: '滨江店' }).tap()
    // Leaves while the list of shops is open and its tick not yet confirmed, which is harder to
    // restore than a finished choice.
    await lookAtOrder(page, service)
    await page.goBack()
    // The list in which rows were being ticked is still open, too.
    await page.getByText('已选择1个门店').waitFor()
    await pause(page)
    await tapButton(page, '确定')
    await page.getByText('已选1家门店').waitFor()
    expect(await page.getByLabel('按百分比').inputValue()).toBe('12')

    await pause(page)
    // Delays the answer by 2.5 seconds, so that it arrives while the user is looking at the order.
    service.world.faults.push({ path: '/set/priceSave/', delay: 2500, times: 1 })
    await tapButton(page, '保存')
    await lookAtOrder(page, service)
    await expect.poll(() => rules.length).toBe(before + 1)
    // The service has the rule by now; this leaves time for the answer to reach the page before
    // the user goes back.
    await page.waitForTimeout(300)
    await page.goBack()
    // Going back leads to the list with the new rule and not to the filled form, from which it
    // could be saved a second time.
    await page.getByText('提价12%').waitFor()
  },
)

flow('quotes that another phone has answered go, and the others stay ticked', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/storeGoods/multi' })
  // Only quotes that are still open ('0') can be ticked on this page.
  const [first, second] = controlsOf(chain(service)).quotes.filter(({ is_check }) => is_check === '0')
  for (const { goods } of [first!, second!])
    await page.getByRole('checkbox', { name: `选择${goods.name}`, exact: true }).tap()
  await lookAtOrder(page, service)
  await page.goBack()
  await page.getByText('已选2商品').waitFor()

  // Plays the other phone: any value but '0' means that the quote has been answered.
  first!.is_check = '2'
  await pause(page)
  // The first tap passes nothing. It finds the change, drops the answered quote from the ticks and
  // leaves one.
  await page.locator('.tick-bar').getByText('通过').tap()
  await page.getByText('报价有变动').waitFor()
  await page.getByText('已选1商品').waitFor()
  await pause(page)
  // Passes what is left, after the user has seen the shorter selection.
  await page.locator('.tick-bar').getByText('通过').tap()
  await page.getByText('操作成功').waitFor()
  // The other phone's answer stands, and only the second quote was passed here.
  expect([first!.is_check, second!.is_check]).toEqual(['2', '1'])
})

flow('the head office passes only the prices that it has seen', async ({ open, service }) => {
  const { quotes } = controlsOf(chain(service))
  const goods = catalogueOf(chain(service)).goods.find(({ name }) => name === '海盐可颂')!
  const store = await open({ as: { username: 'dianzhang', password: 'demo123' }, path: '/goods/list' })
  const card = store.locator('.goods-card').filter({ hasText: goods.name }).first()
  const field = store.getByLabel('改价后')
  /** The store asks for another price; its sheet begins with the one that it has asked for last. */
  async function ask(price: string, former: string) {
    await card.waitFor()
    await pause(store)
    const change = card.getByRole('button', { name: '改价' })
    // The button may be on the card itself or behind '更多', so it is looked for before the menu is
    // opened.
    if (!(await change.isVisible())) await card.getByRole('button', { name: '更多' }).tap()
    await pause(store)
    await change.tap()
    // Waits for the former price before typing; otherwise the sheet could still fill the field
    // after the new price was entered.
    await expect.poll(() => field.inputValue()).toBe(former)
    await field.fill(price)
    await pause(store)
    await tapButton(store, '确定')
    await store.getByText('改价提交成功').waitFor()
  }
  await ask('18', '15.00')

  const office = await open({ as: superAdmin, path: '/goods/storeGoods' })
  const quote = office.locator('.quote-card').filter({ hasText: goods.name })
  // Exact, because '¥ 18' is also the beginning of '¥ 18.5'.
  await quote.getByText('¥ 18', { exact: true }).waitFor()
  // The head office still has 18 on its screen when the store asks for 1.8.
  await ask('1.8', '18')
  // An impatient finger doesn't pass the new price, which it has hardly seen.
  const told = office.getByText('报价有变动').waitFor()
  // The wait for the message starts before the taps, as it may appear during them. All five go to
  // the same point, so the later ones hit the button beside the new price, which must still be
  // open afterwards.
  await tapAgain(office, await centre(quote.getByRole('button', { name: '通过' })), { times: 5 })
  await told
  await quote.getByText('¥ 1.8', { exact: true }).waitFor()
  expect(quotes[0]).toMatchObject({ goods, is_check: '0' })

  await pause(office)
  await tapButton(office, '多选操作')
  const other = quotes[1]!
  for (const { name } of [goods, other.goods])
    await office.getByRole('checkbox', { name: `选择${name}`, exact: true }).tap()
  // Changes the price of a quote that is already ticked.
  await ask('18.5', '1.8')
  const pass = office.locator('.tick-bar').getByText('通过')
  await pass.tap()
  await office.getByText('报价有变动').waitFor()
  await office.getByText('已选1商品').waitFor()
  // One outdated price stops the whole batch: not even the quote that did not change is passed by
  // the first tap.
  expect([quotes[0]!.is_check, other.is_check]).toEqual(['0', '0'])
  await pause(office)
  await pass.tap()
  await office.getByText('操作成功').waitFor()
  // The second tap passes the unchanged quote alone. The other one has lost its tick and stays
  // open.
  expect([quotes[0]!.is_check, other.is_check]).toEqual(['0', '1'])
  // None of the prices 18, 1.8 and 18.5 was passed, so the goods keeps its old one.
  expect(goods.skus[0]!.price).toBe('15.00')
})

flow('a save changes only what its user has changed', async ({ open, service }) => {
  const merchant = chain(service)
  const { rules, locks } = controlsOf(merchant)
  const page = await open({ as: superAdmin, path: '/goods/strategy' })
  await page.locator('.control-card').first().waitFor()
  const name = '新名abc'
  async function chooseStore() {
    await tapText(page, '商户')
    await page.getByRole('checkbox', { name: 'dianyuan' }).tap()
    await tapButton(page, '确定')
    await page.getByText('已选1家商户').waitFor()
  }
  /** For each form: its record, what the user changes, and what a colleague has changed when he saves. */
  const forms = [
    {
      path: '/account/form?id=2002',
      // `record` is a function, here and below, so that the check after saving reads the current
      // record even if the service has put a new object in its place.
      record: () => merchant.accounts[1]!,
      change: () => fill(page, '请填写员工称呼', name),
      own: { real_name: name },
      news: { type: '9', access: '1,4', shop_id: '999', mobile: '13800000022' },
    },
    {
      path: `/channel/form?id=${merchant.channels[0]!.id}`,
      record: () => merchant.channels[0]!,
      change: () => fill(page, '请输入店铺名称', name),
      own: { name },
      news: { shop_id: 302, category_id: 3 },
    },
    {
      path: '/goods/strategy/edit?id=1',
      record: () => rules.find(({ id }) => id === 1)!,
      change: () => page.getByLabel('按百分比').fill('7'),
      own: { rate: '7' },
      news: { tags: ['velmora', 'ebai'], price: '2' },
    },
    {
      path: '/goods/fixed/edit?id=4',
      // Choosing another merchant also empties the categories and goods of the lock. That counts
      // as the user's own change, so the empty list wins over the colleague's `['1']`, while the
      // colleague's dates remain.
      record: () => locks.find(({ id }) => id === 4)!,
      change: chooseStore,
      own: { account_ids: ['2002'], category_ids: [], goods_ids: [] },
      news: { category_ids: ['1'], start_time: '2099-01-01', end_time: '2099-02-01' },
    },
    {
      path: '/goods/plan/form?id=11',
      record: () => sortingOf(merchant).plans[0]!,
      change: () => fill(page, '请输入方案名称', name),
      own: { title: name },
      news: { type: 2, sort: 2 },
    },
    {
      path: '/goods/addGroup?id=2',
      record: () => catalogueOf(merchant).groups[1]!,
      change: () => fill(page, '请输入分组名称', name),
      own: { name },
      news: { type: '1', tags: ['ebai'], channels: [] },
    },
  ]
  for (const { path, record, change, own, news } of forms) {
    await goTo(page, path)
    await change()
    // Must come after the form has loaded and before it is saved. Only then does the form hold
    // outdated values that it could write back.
    Object.assign(record(), news)
    // The forms label their button differently: '保存', '保 存' or '完成'.
    const save = page.getByRole('button', { name: /^(保 ?存|完成)$/ })
    await pause(page)
    await save.tap()
    // The button goes when the form closes, which it does once the save has succeeded.
    await save.waitFor({ state: 'detached' })
    // `own` is spread last and so wins where both have changed a field. A soft expectation lets
    // the remaining forms run after one has failed, and `path` tells which it was.
    expect.soft(record(), path).toMatchObject({ ...news, ...own })
  }
})
