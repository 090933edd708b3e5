/*
 * Drives the message centre against the demo service: the list of chats, a chat, the badge and the
 * shop filter. Customers write through functions that change the merchant's chats directly, and
 * the flows compare what the page shows with those same chats. Several flows cut the connection or
 * change data without a push, so that the page has to catch up when the line returns. The list
 * draws just part of its rows, which is why whole lists are read by scrolling and short ones are
 * counted directly.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { addMessage, isSystem } from '../demo/chatRecords'
import { chatsOf, countersOf, customerWrites } from '../demo/chats'
import { seedChats, text } from '../demo/seed/chats'
import { centre, drag, fill, pause, tapButton, tapText as tap } from './finger'
import { flow, listens, superAdmin, type Service } from './harness'

const card = (page: Page, text: string) => page.locator('.msg-card', { hasText: text })

function bakery({ world }: Service) {
  const merchant = world.merchants[0]!
  // Customers write only when the flow makes them write.
  merchant.part(seedChats).areSilent = true
  // A function, not a list: customers who write during a flow add chats, so each call looks again.
  // System chats are left out.
  const chats = () => chatsOf(merchant).filter((chat) => !isSystem(chat))
  return {
    merchant,
    chats,
    write: (userId: number, content: string) => customerWrites(merchant, { userId, content }),
  }
}

/** Scrolls until `count` cards were seen and returns their names. Only cards near the screen are drawn. */
async function readNames(page: Page, count: number) {
  // The set lives in the page, because elements can't be handed over to the test. It keeps cards
  // that have since been taken out of the document, and a card met twice counts once.
  const cards = await page.evaluateHandle(() => new Set<Element>())
  // Never past the last card that is drawn: a busy phone would skip some.
  const scroll = () =>
    cards.evaluate((seen) => {
      const drawn = [...document.querySelectorAll('.msg-card')]
      for (const card of drawn) seen.add(card)
      drawn.at(-1)?.scrollIntoView()
      return seen.size
    })
  // A long list is loaded page by page.
  await expect.poll(scroll, { interval: 100, timeout: 90_000 }).toBe(count)
  // The names come in the order in which the cards were first seen. The set never shrinks, so a
  // list with a card too many fails the wait above just as one with a card too few does.
  return cards.evaluate((seen) => Array.from(seen, (card) => card.querySelector('.name')!.textContent))
}

flow('after a night offline nothing is missing, doubled or out of order', async ({ open, service }) => {
  const { merchant, chats, write } = bakery(service)
  // Without a given customer, new messages come from whomever the demo picks, so the loop runs
  // until there are enough chats.
  while (chats().length < 30) customerWrites(merchant)
  const page = await open({ as: superAdmin, path: '/message' })
  await page.locator('.msg-card').first().waitFor()
  await pause(page)
  await page.locator('.msg-card:not(.pinned)').first().tap()
  await page.waitForURL(/user_id=/)
  // The query stands behind the hash, where URL doesn't parse it. Without "#/" an address ending
  // in /#/message/im?user_id=5 ends in /message/im?user_id=5, and user_id can be read.
  const userId = Number(new URL(page.url().replace('#/', '')).searchParams.get('user_id'))
  const old = chats().find(({ about }) => about.user_id !== userId)!
  await page.locator('.msg-item').first().waitFor()

  await page.context().setOffline(true)
  // What is missed offline covers three cases: many messages in the open chat, one in another
  // known chat, and one from a customer the phone has never seen.
  for (let count = 1; count <= 45; count++) write(userId, `第${count}句`)
  write(old.about.user_id, '昨晚没有送到')
  customerWrites(merchant, { content: '我是新来的' })
  await page.waitForTimeout(500)
  await page.context().setOffline(false)

  await page.locator('.msg-item', { hasText: '第45句' }).waitFor()
  const chat = chats().find(({ about }) => about.user_id === userId)!
  // Wheels far beyond the top, so that older messages are loaded, and returns how many are drawn
  // by then.
  const scrollUp = async () => {
    await page.mouse.move(195, 500)
    await page.mouse.wheel(0, -20_000)
    return page.locator('.msg-item').count()
  }
  // Equality with the service's own count rules out both gaps and doubles, including messages from
  // before the night.
  await expect.poll(scrollUp, { interval: 300 }).toBe(chat.messages.length)
  // Other messages don't match and drop out, so what remains is the 45 sentences in the order of
  // the page.
  const texts = (await page.locator('.msg-item').allTextContents()).flatMap(
    (text) => text.match(/第\d+句/) ?? [],
  )
  expect(texts).toEqual(Array.from({ length: 45 }, (_, at) => `第${at + 1}句`))

  await tapButton(page, '返回')
  await card(page, '昨晚没有送到').waitFor()
  await card(page, '我是新来的').waitFor()
  await card(page, '第45句').waitFor()
  // These messages arrived in the chat that was open, so its card must not be marked as unread.
  await expect.poll(() => card(page, '第45句').getByRole('img', { name: '未读' }).count()).toBe(0)
  // The names aren't needed here: the call itself fails unless there are exactly as many cards as
  // chats.
  await readNames(page, chats().length)
})

flow('the badge counts who wrote while the line was down', async ({ open, service }) => {
  const { merchant, chats } = bakery(service)
  const page = await open({ as: superAdmin })
  await listens(page)
  const badge = page.getByRole('navigation').getByRole('button', { name: /消息/ })
  // parseInt reads the leading number and ignores the label after it. Without a number it gives
  // NaN, which fails the comparison, so the poll goes on.
  const count = async () => parseInt(await badge.innerText())
  await expect.poll(count).toBeGreaterThan(0)
  const before = await count()
  // These messages come without a push.
  for (const chat of chats().slice(0, 3)) addMessage(merchant, merchant.part(seedChats), chat, text('有人吗'))
  // Nothing has told the page about the messages. Losing the line and getting it back is what
  // makes it count again.
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect.poll(count).toBe(before + 3)
})

flow('the staff find who waits in one shop', async ({ open, service }) => {
  const { chats } = bakery(service)
  const page = await open({ as: superAdmin, path: '/message' })
  await page.locator('.msg-card').first().waitFor()
  await tap(page, '全部店铺')
  await fill(page, '搜索渠道名称', '滨江')
  const shop = page.locator('.drop-list section button').first()
  // Until the search has taken effect, the first button still belongs to the full list, and the
  // tap would choose another shop.
  await expect.poll(() => page.locator('.drop-list section').count()).toBeLessThan(9)
  await pause(page)
  await shop.tap()
  const name = (await shop.textContent())!.trim()
  await page.locator('.drop-list .current').tap()
  await page.locator('.shops-title', { hasText: name }).waitFor()

  // The name alone doesn't decide: the channel's tag has to match as well.
  const here = chats().filter(({ about }) => about.channel_name === name && about.channel_tag === 'velmora')
  // Only the last message counts. A chat whose last message has another source, or has been read,
  // isn't waiting, whatever came before it.
  const waiting = here.filter(
    ({ messages }) => messages.at(-1)!.msg_source === 2 && !messages.at(-1)!.read_status,
  )
  // Counting what is drawn is enough here because the chats of one shop are few. A long list would
  // need readNames.
  await expect.poll(() => page.locator('.msg-card').count()).toBe(here.length)
  await pause(page)
  await tap(page, '未读')
  await expect.poll(() => page.locator('.msg-card').count()).toBe(waiting.length)

  // The shop survives the reload, but the filter 未读 doesn't: all chats of the shop are back.
  await page.reload()
  await page.locator('.shops-title', { hasText: name }).waitFor()
  await expect.poll(() => page.locator('.msg-card').count()).toBe(here.length)
})

flow('shops that the account doesn’t have hide nobody who waits', async ({ open }) => {
  // A filter left in the phone's storage names a shop that the account lacks. If it were applied,
  // the list would be empty; the page has to fall back to all shops.
  const storage = { 'conversation_list_filter_params-1001': { 50_999: '青禾烘焙（旧店）' } }
  const page = await open({ as: superAdmin, path: '/message', storage })
  await page.locator('.shops-title', { hasText: '全部店铺' }).waitFor()
  await page.locator('.msg-card').first().waitFor()
})

flow(
  'who comes back from a chat finds the list as it was, though somebody new wrote',
  async ({ open, service }) => {
    const { merchant, chats } = bakery(service)
    while (chats().length < 100) customerWrites(merchant)
    // The list shows what the phone has stored without waiting for this request.
    service.world.faults.push({ path: '/App/GetsUserLastMsg/', delay: 5000 })
    const page = await open({ as: superAdmin, path: '/message' })
    // Also leaves the list scrolled to its end, far from where a new chat appears.
    await readNames(page, 100)
    // The first synchronisation may still cover the list, on a busy machine for long.
    await page.getByRole('status', { name: '加载中' }).waitFor({ state: 'detached', timeout: 60_000 })
    const place = { x: 195, y: 400 }
    // Tells which card lies under the point and how high its upper edge is, so a shift by one
    // pixel is noticed as well as another card. Between two cards there is no result.
    const inSight = () =>
      page.evaluate(({ x, y }) => {
        const row = document.elementFromPoint(x, y)?.closest('.msg-card')
        return row && [row.querySelector('.name')!.textContent, Math.round(row.getBoundingClientRect().top)]
      }, place)
    // On a busy machine the list scrolls on for a while, and a tap would only stop the scrolling.
    let before: Awaited<ReturnType<typeof inSight>> = null
    // Compares with the previous poll, a second earlier. Two arrays are never identical, so their
    // text is compared, for example "name,312". The first call can't succeed, as there is nothing
    // to compare with.
    const rests = async () => {
      const last = before
      before = await inSight()
      return !!before && String(before) === String(last)
    }
    await expect.poll(rests, { interval: 1000 }).toBe(true)
    // Taps by coordinates, since tapping through a locator could scroll the card into view first
    // and spoil the remembered place.
    await page.touchscreen.tap(place.x, place.y)
    await page.waitForURL(/user_id=/)
    customerWrites(merchant, { content: '我是新来的' })
    await pause(page)
    await page.goBack()
    await expect.poll(inSight).toEqual(before)
    await pause(page)
    // Once more after a pause: the place has to last, not just be passed while the list settles.
    expect(await inSight()).toEqual(before)
    // The new chat stands at the top and isn't drawn until the list is scrolled there.
    await page.evaluate(() => document.querySelector('.steady-rows')!.scrollTo(0, 0))
    await card(page, '我是新来的').waitFor()
  },
)

flow('a finger on its way opens no other chat when somebody new writes', async ({ open, service }) => {
  const { merchant } = bakery(service)
  const page = await open({ as: superAdmin, path: '/message' })
  await listens(page)
  const row = page.locator('.msg-card').nth(3)
  await row.waitFor()
  await page.waitForTimeout(1000)
  // Not awaited yet: the promise settles when the rows change, and that takes the message written
  // below. Awaiting it here would never end.
  const hit = page.evaluate(
    ({ x, y }) =>
      new Promise<boolean>((resolve) => {
        // The timeout lets the page finish its reaction to the change before the point is
        // examined.
        const look = () => resolve(!!document.elementFromPoint(x, y)?.closest('.msg-card'))
        const rows = document.querySelector('.rows')!
        new MutationObserver(() => setTimeout(look)).observe(rows, { childList: true })
      }),
    await centre(row),
  )
  customerWrites(merchant, { content: '我是新来的' })
  // Right after the rows have moved, a finger at the old place must hit no card.
  expect(await hit).toBe(false)
  // The locator is resolved anew and now means whichever card is fourth. Tapping has to work
  // again.
  await row.tap()
  await page.waitForURL(/user_id=/)
})

flow('a customer is pinned by a long press, and read from the card', async ({ open, service }) => {
  const { chats, write } = bakery(service)
  const page = await open({
    as: superAdmin,
    path: '/message',
    storage: { im: null, notifyConfig: { im: 1 } },
  })
  await listens(page)
  const hint = page.getByText('长按可置顶消息')
  await hint.waitFor()
  const row = page.locator('.msg-card:not(.pinned)').nth(2)
  // The name is read first, because after pinning the locator would find another card.
  const name = await row.locator('.name').innerText()
  // A drag over no distance that rests is a long press.
  await drag(page, await centre(row), {}, { rests: true })
  await tapButton(page, '置顶顾客消息')
  await page.getByText('已设置会话置顶').waitFor()
  await page.locator('.msg-card.pinned', { hasText: name }).waitFor()
  // Whoever has pinned a chat doesn't need the hint any more.
  expect(await hint.count()).toBe(0)

  write(chats()[3]!.about.user_id, '还在营业吗')
  const dot = card(page, '还在营业吗').getByRole('img', { name: '未读' })
  await dot.waitFor()
  await page.getByRole('dialog').getByText('还在营业吗').tap()
  await page.waitForURL(/source=notify/)
  await pause(page)
  await tapButton(page, '返回')
  await card(page, '还在营业吗').waitFor()
  await expect.poll(() => dot.count()).toBe(0)
})

flow(
  'another merchant, and another account on the phone, see only what is theirs',
  async ({ open, service }) => {
    const { world } = service
    // Silences every merchant, whereas bakery does so for the first one only.
    for (const merchant of world.merchants) merchant.part(seedChats).areSilent = true
    const page = await open({ as: superAdmin, path: '/message' })
    const showsThoseOf = async (at: number, shop?: number) => {
      const names = chatsOf(world.merchants[at]!)
        .filter((chat) => !isSystem(chat) && (!shop || chat.about.shop_id === shop))
        .map(({ name }) => name)
      const shown = await readNames(page, names.length)
      // Both sides are sorted, so the flow checks who is shown, not in which order.
      expect(shown.toSorted()).toEqual(names.toSorted())
    }
    await showsThoseOf(0)

    await page.goto(`${service.url}/#/merchant/list`)
    await tap(page, '青禾花坊')
    await page.getByRole('button', { name: '青禾花坊' }).tap()
    await page.waitForURL(/#\/$/)
    await tapButton(page, '消息')
    await showsThoseOf(1)

    await page.goto(`${service.url}/#/my`)
    await tap(page, '退出登录')
    await tapButton(page, '确定')
    await tap(page, '密码登录')
    await fill(page, '请输入用户名', 'dianyuan')
    await fill(page, '请输入密码', 'demo123')
    await page.getByRole('button', { name: '登录', exact: true }).tap()
    await page.waitForURL(/#\/$/)
    // Only the part behind the hash changes, so the document isn't loaded again, and anything of
    // the former account still in the page's memory would show up.
    await page.goto(`${service.url}/#/message`)
    await showsThoseOf(0, 301)
  },
)

flow('chats follow the shops of the account, also if nobody tells the phone', async ({ open, service }) => {
  const { merchant, chats, write } = bakery(service)
  const clerk = merchant.accounts.find(({ account_name }) => account_name === 'dianyuan')!
  const texts = { 301: '武林店几点关门', 303: '滨江店几点关门' }
  for (const [shop, text] of Object.entries(texts)) {
    write(chats().find(({ about }) => about.shop_id === Number(shop))!.about.user_id, text)
  }
  const page = await open({ as: { username: 'dianyuan', password: 'demo123' }, path: '/message' })
  await listens(page)
  // First waits for the message of the right shop and then looks for the other. count() doesn't
  // wait, so on a list still empty it would find nothing and prove nothing. The badge has to count
  // system chats and those of this shop alone.
  const shows = async (shop: keyof typeof texts) => {
    await card(page, texts[shop]).waitFor()
    expect(await card(page, texts[shop === 301 ? 303 : 301]).count()).toBe(0)
    const own = chats().filter(({ about }) => about.shop_id === shop)
    const unread = countersOf(chatsOf(merchant).filter((chat) => isSystem(chat) || own.includes(chat))).unread
    const badge = page.getByRole('navigation').getByRole('button', { name: /消息/ })
    await expect.poll(async () => parseInt(await badge.innerText())).toBe(unread)
  }
  await shows(301)

  clerk.shop_id = '303'
  // The first change of shop is announced.
  merchant.push({ type: 'update_account' })
  await shows(303)

  await page.context().setOffline(true)
  // The second change comes while the line is down and without a push, so the page has to notice
  // it on reconnecting.
  clerk.shop_id = '301'
  await page.context().setOffline(false)
  await shows(301)

  // The chat of a lost shop doesn't open either, though the phone has it.
  const lost = chats().find(({ about }) => about.shop_id === 303)!
  await page.goto(`${service.url}/#/message/im?user_id=${lost.about.user_id}`)
  await page.getByText('重新加载').waitFor()
  expect(await page.locator('.msg-item').count()).toBe(0)
})

flow(
  'who is signed out in the message centre finds the login page, and no failure',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/message' })
    await listens(page)
    await page.locator('.msg-card').first().waitFor()
    const asked: string[] = []
    page.on('request', (request) => asked.push(request.url()))
    // What the page was still loading doesn't count.
    page.on('response', (response) => {
      if (response.url().includes('/account/detail/')) asked.length = 0
    })
    // Has to be in place before the push, which makes the page ask for its account. Only one such
    // request is refused.
    service.world.faults.push({ path: '/account/detail/', errno: 9999, times: 1 })
    service.world.push({ type: 'update_account' })
    await page.waitForURL(/login/)
    // The account is gone, but that doesn't mean that it has other shops.
    expect(asked.filter((url) => url.includes('/App/GetUserList/'))).toEqual([])
  },
)

flow('a second tab works without the phone’s database', async ({ open, service }) => {
  const { merchant, chats } = bakery(service)
  const first = await open({ as: superAdmin, path: '/message' })
  await first.locator('.msg-card').first().waitFor()
  // A tab in the same browser context shares its storage with the first, which is still open.
  const second = await first.context().newPage()
  await second.goto(`${service.url}/#/message`)
  await readNames(second, chats().length)
  // readNames has left the list at its end, but the new message will appear at the top.
  await second.evaluate(() => document.querySelector('.steady-rows')!.scrollTo(0, 0))
  await second.waitForTimeout(1500)
  customerWrites(merchant, { content: '在吗在吗' })
  for (const tab of [first, second]) await card(tab, '在吗在吗').waitFor()
  await card(second, '在吗在吗').tap()
  await second.locator('.msg-item', { hasText: '在吗在吗' }).waitFor()
})
