/*
 * Plays scenarios on the pages for goods categories and shop groups, and checks the outcome both
 * on the page and in the demo service's catalogue. `row`, `set` and `agree` work the page, while
 * `stateOf` reaches the catalogue that the service answers from. Scenarios also write to that
 * catalogue directly, which plays a change made on another phone. Such writes happen while the
 * page shows something else or holds an older list, so the page must bring the two together when
 * it returns.
 */
import type { Page, Route } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf } from '../demo/goods'
import { centre, comesToRest, drag, pause, tapButton, tapText } from './finger'
import { flow, lookAtOrder, loseAnswer, superAdmin, type Service } from './harness'

const store = { username: 'dianzhang', password: 'demo123' }
const stateOf = ({ world }: Service) => catalogueOf(world.merchants[0]!)
/**
 * Matches part of the text, so '面包与欧包' also finds the row '面包与欧包（每日现烤）'. `first()` keeps a locator
 * from failing when several rows contain the text.
 */
const row = (page: Page, name: string) => page.locator('.category-row', { hasText: name }).first()

/**
 * Ends once the action has been tapped. What follows differs by action (a list of options, a name
 * field or a question), so the caller deals with it.
 */
async function set(page: Page, name: string, action: string) {
  await row(page, name).getByRole('button', { name: '设置' }).tap()
  await pause(page)
  await tapButton(page, action)
  await pause(page)
}
/**
 * Pauses before the tap, because the question has only just been called up by the step before.
 */
const agree = async (page: Page) => {
  await pause(page)
  await tapButton(page, '确定')
}

flow('categories are made, moved and deleted, but none that holds goods', async ({ open, service }) => {
  const state = stateOf(service)
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await tapButton(page, '管理分类')
  await row(page, '待整理').waitFor()
  await tapButton(page, '新建一级分类')
  await pause(page)
  // Nothing has been typed yet, so the save is answered with the minimum length.
  await tapButton(page, '保存')
  await page.getByText('至少输入2个字符').waitFor()
  const field = page.getByPlaceholder('请输入分类名称')
  // Ten characters are typed one after another and the field keeps the first eight.
  await field.pressSequentially('今日特价一二三四五六')
  expect(await field.inputValue()).toBe('今日特价一二三四')
  await field.fill('待整理')
  await tapButton(page, '保存')
  // A name that was refused can be corrected.
  await page.getByText('分类名称已存在').waitFor()
  await field.fill('今日特价')
  // Has to be in place before the save is tapped. The category is made all the same: its row
  // appears once the user has acknowledged the request to check the list.
  await loseAnswer(page, '/category/submit/')
  await tapButton(page, '保存')
  await page.getByText('请先核对分类列表').waitFor()
  await pause(page)
  await tapButton(page, '我知道了')
  await row(page, '今日特价').waitFor()
  await pause(page)

  await set(page, '今日特价', '设为二级分类')
  await page.getByRole('option', { name: '饮品' }).tap()
  await agree(page)
  // The old row must be gone before '饮品' is opened. Otherwise the next wait for '今日特价' could be
  // met by the row that is still at the top level.
  await row(page, '今日特价').waitFor({ state: 'detached' })
  await row(page, '饮品').tap()
  await row(page, '今日特价').waitFor()
  // A category that is moved below another goes to the end of its children.
  expect(state.categories.find(({ name }) => name === '饮品')!.child.at(-1)!.name).toBe('今日特价')
  await pause(page)
  await set(page, '今日特价', '删除')
  await agree(page)
  await page.getByText('删除成功').waitFor()
  await row(page, '今日特价').waitFor({ state: 'detached' })

  // Compares the whole list of buttons, so it fails if deleting or moving is offered here. It
  // polls because the sheet takes a moment to open.
  await row(page, '糖果巧克力').getByRole('button').tap()
  await expect
    .poll(() => page.locator('.action-sheet button').allTextContents())
    .toEqual(['修改名称', '新增二级分类', '取消'])
})

flow(
  'after a look at an order a half-typed name is there, and what another phone has renamed',
  async ({ open, service }) => {
    const { categories } = stateOf(service)
    const page = await open({ as: superAdmin, path: '/goods/list' })
    const column = page.locator('.side-tabs')
    await column.getByRole('button', { name: '生日蛋糕' }).tap()
    await page.getByRole('tab', { name: '儿童蛋糕' }).waitFor()
    await lookAtOrder(page, service)
    // Renamed while the catalogue is off the screen. The tab can show the new name only if the
    // page reads the categories again on return.
    categories.find(({ name }) => name === '生日蛋糕')!.child[0]!.name = '宝宝蛋糕'
    await page.goBack()
    await page.getByRole('tab', { name: '宝宝蛋糕' }).waitFor()

    await pause(page)
    await tapButton(page, '管理分类')
    await row(page, '待整理').waitFor()
    await set(page, '待整理', '修改名称')
    const field = page.getByPlaceholder('请输入分类名称')
    // Left unsaved on purpose: this is the draft that has to survive the visit to the order.
    await field.fill('春日')
    await lookAtOrder(page, service)
    categories.find(({ name }) => name === '饮品')!.name = '饮料'
    await page.goBack()
    // Waits for the other phone's new name before the field is read. Only then has the fresh list
    // arrived, which is what might have overwritten the draft.
    await row(page, '饮料').waitFor()
    expect(await field.inputValue()).toBe('春日')
    await pause(page)
    await tapButton(page, '保存')
    await agree(page)
    await row(page, '春日').waitFor()
    await pause(page)
    await tapButton(page, '返回')
    // The catalogue behind the management page has to show the new name too.
    await column.getByRole('button', { name: '春日' }).waitFor()
  },
)

flow('categories are sorted by dragging, those below one among themselves', async ({ open, service }) => {
  const state = stateOf(service)
  const page = await open({ as: superAdmin, path: '/goods/category' })
  // Measures the handle at each call, because every sorting moves the rows and an older position
  // would grab another one.
  const handle = (name: string) => centre(row(page, name).locator('.drag-handle'))
  await row(page, '下午茶').waitFor()
  // A negative y moves the finger up, here far enough to pass the row above.
  await drag(page, await handle('下午茶'), { y: -75 }, { rests: true })
  await page.getByText('排序成功').waitFor()
  await expect
    .poll(() => state.categories.slice(0, 2).map(({ name }) => name))
    .toEqual(['下午茶', '生日蛋糕'])
  await pause(page)
  await row(page, '生日蛋糕').tap()
  await row(page, '祝寿蛋糕').waitFor()
  await drag(page, await handle('祝寿蛋糕'), { y: -75 }, { rests: true })
  // '生日蛋糕' is looked up at index 1, not 0, because the first drag has put '下午茶' in front of it.
  await expect
    .poll(() => state.categories[1]!.child.slice(0, 2).map(({ name }) => name))
    .toEqual(['祝寿蛋糕', '儿童蛋糕'])
  expect(await page.locator('.category-row.child p').first().textContent()).toBe('祝寿蛋糕')
})

flow(
  'rows that are dragged while a poor line brings the list again stay where they were put',
  async ({ open, service }) => {
    const { categories } = stateOf(service)
    const indexOf = (name: string) => categories.findIndex((each) => each.name === name)
    const page = await open({ as: superAdmin, path: '/goods/category' })
    await row(page, '待整理').waitFor()
    // Without `lift` the spread adds nothing and the drag ends by itself. With it, `until` decides
    // when the finger may let go.
    const raise = async (name: string, lift?: { until: () => Promise<boolean> }) =>
      drag(page, await centre(row(page, name).locator('.drag-handle')), { y: -75 }, { rests: true, ...lift })
    /** Moves a row and holds back the list that the page requests next. Returns what releases the list. */
    async function raiseFirst(name: string) {
      // Does nothing until a request is being held; then it becomes the function that releases the
      // answer.
      let bring = () => {}
      const isAsked = new Promise<void>((resolve) => {
        const answer = async (route: Route) => {
          // The answer is fetched at once and only its delivery is delayed. The page therefore
          // receives the list as it was at this moment, however much has changed by the time it is
          // released.
          const response = await route.fetch()
          // Sets `bring` before `resolve()` is called, so whoever has awaited `isAsked` holds the
          // real release and not the empty one.
          const isBrought = new Promise<void>((brought) => (bring = brought))
          resolve()
          await isBrought
          await route.fulfill({ response })
        }
        // Registered before the drag, since the request follows it. With `times: 1` later requests
        // for the list pass unhindered.
        void page.route('**/category/list/**', answer, { times: 1 })
      })
      await raise(name)
      await isAsked
      return async () => {
        // Starts to listen before the release; the other way round, the response could be over
        // before anyone waits for it.
        const answer = page.waitForResponse('**/category/list/**')
        bring()
        await (await answer).finished()
        // Gives the page a moment to render the list after its last byte has arrived.
        await page.waitForTimeout(100)
        return true
      }
    }

    // Another phone deletes the row below the one that the finger holds.
    categories.splice(indexOf('饮品'), 1)
    // The argument is awaited first, so '待整理' is already moved and its list held when this drag
    // begins. That list then arrives while the finger still holds '面包与欧包'.
    await raise('面包与欧包', { until: await raiseFirst('待整理') })
    await expect.poll(() => indexOf('面包与欧包（每日现烤）')).toBe(1)
    // The first move must survive the second: '待整理' still stands directly above '糖果巧克力'.
    expect(indexOf('待整理')).toBe(indexOf('糖果巧克力') - 1)
    await row(page, '饮品').waitFor({ state: 'detached' })

    await row(page, '生日蛋糕').tap()
    await row(page, '祝寿蛋糕').waitFor()
    // The list held here is older than the sorting of the children that follows.
    const bring = await raiseFirst('待整理')
    await raise('祝寿蛋糕')
    await expect.poll(() => categories[0]!.child[0]!.name).toBe('祝寿蛋糕')
    // Released only after the service has the new order, so an outdated list reaches a page that
    // knows better. The child must not jump back.
    await bring()
    expect(await page.locator('.category-row.child p').first().textContent()).toBe('祝寿蛋糕')
  },
)

flow("a store can't touch the head office's categories", async ({ open }) => {
  const page = await open({ as: store, path: '/goods/category' })
  // `count()` does not wait, so a list that is still loading would also give 0. This wait makes
  // sure that the rows are there, and shows that a store does get the button on other rows.
  await row(page, '待整理').getByRole('button', { name: '设置' }).waitFor()
  for (const name of ['节日礼盒', '未分类']) expect(await row(page, name).getByRole('button').count()).toBe(0)
})

flow('shops are grouped, and the catalogue shows the group', async ({ open, service }) => {
  const state = stateOf(service)
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await tapButton(page, '门店分组')
  await pause(page)
  await tapButton(page, '添加分组')
  await page.getByPlaceholder('请输入分组名称').fill('外卖组')
  await tapText(page, '选择条件')
  await pause(page)
  // The condition '门店' is what the service stores as type '2', as the check below shows.
  await page.getByRole('option', { name: '门店' }).tap()
  await pause(page)
  await tapText(page, '选择渠道')
  await pause(page)
  await page.getByRole('checkbox', { name: '饿了么' }).tap()
  await tapButton(page, '确定')
  await pause(page)
  await tapText(page, '选择门店')
  await pause(page)
  await page.getByRole('checkbox', { name: '武林店' }).tap()
  await tapButton(page, '确定')
  await page.getByText('已选1家门店').waitFor()
  await pause(page)
  await tapButton(page, '完成')
  await page.locator('.swipe-row', { hasText: '外卖组' }).waitFor()
  // The new group is added at the end. The channel ticked as '饿了么' is kept in `tags` as 'eleme'.
  expect(state.groups.at(-1)).toMatchObject({ name: '外卖组', type: '2', tags: ['eleme'] })
  expect(state.groups.at(-1)!.channels).toHaveLength(1)

  await pause(page)
  await tapButton(page, '返回')
  const title = page.locator('.shops-title')
  // Making a group does not select it: the catalogue still shows all shops until the user picks
  // the group from the title.
  await title.getByText('全部门店').waitFor()
  await pause(page)
  await title.tap()
  await pause(page)
  await tapButton(page, '外卖组')
  await title.getByText('外卖组').waitFor()
})

flow('a shop group is changed and deleted, but not the main one', async ({ open, service }) => {
  const state = stateOf(service)
  const group = state.groups.find(({ name }) => name === '西湖商圈')!
  // Taken before the edit, to check afterwards that a new name leaves the channels and tags as
  // they were.
  const { tags, channels } = group
  const page = await open({ as: superAdmin, path: '/goods/grouping' })
  const groupRow = (name: string) => page.locator('.swipe-row', { hasText: name })
  await groupRow('西湖商圈').waitFor()
  await pause(page)
  await tapButton(page, '西湖商圈')
  await page.getByText(`已选${channels.length}家门店`).waitFor()
  // A group that exists does not offer its condition for change. The wait above makes sure that
  // the form has loaded before this counts.
  expect(await page.getByText('分组条件').count()).toBe(0)
  await page.getByPlaceholder('请输入分组名称').fill('城西')
  await pause(page)
  await tapButton(page, '完成')
  await groupRow('城西').waitFor()
  expect(group).toMatchObject({ name: '城西', type: '2', tags, channels })

  // Swipes the row 40 pixels to the left, which uncovers its delete button. The page must stand
  // still first, or the measured centre would miss the row.
  const remove = async (name: string) => {
    await comesToRest(page)
    await drag(page, await centre(groupRow(name)), { x: -40 })
    await pause(page)
    await groupRow(name).getByRole('button', { name: '删除' }).tap()
  }
  // The main group has the button as well, but the tap is answered with a refusal instead of a
  // question.
  await remove('全部门店')
  await page.getByText('主分组不可删除').waitFor()
  await remove('城西')
  await agree(page)
  await groupRow('城西').waitFor({ state: 'detached' })
  expect(state.groups).not.toContain(group)
  // A tap with a trembling finger still counts as a tap.
  await drag(page, await centre(groupRow('全部门店')), { x: -3 })
  // The message is the one about editing, so a movement of 3 pixels was taken as a tap on the row
  // and not as a swipe.
  await page.getByText('主分组不可编辑').waitFor()
})

flow(
  'a category or shop group that another phone has deleted is on show no longer',
  async ({ open, service }) => {
    const state = stateOf(service)
    const page = await open({ as: superAdmin, path: '/goods/list' })
    // Exact, so that a longer name that contains this one is not taken for it.
    const category = (name: string) => page.locator('.side-tabs').getByRole('button', { name, exact: true })
    const title = page.locator('.shops-title')
    await title.tap()
    await pause(page)
    await tapButton(page, '西湖商圈')
    await title.getByText('西湖商圈').waitFor()
    await pause(page)
    await category('待整理').tap()
    await page.getByText('暂无商品,请先导入或创建').waitFor()
    await tapButton(page, '新建商品')
    await pause(page)
    await tapText(page, '手动新建')
    await page.waitForURL(/goods\/form/)

    // Both lists are replaced, not shortened. They are therefore set on `state`; a list taken out
    // of it earlier would remain the old one.
    state.categories = state.categories.filter(({ name }) => name !== '待整理')
    state.groups = state.groups.filter(({ name }) => name !== '西湖商圈')
    // Drops the choice of group that is remembered for each account, since it would point to a
    // group that is gone.
    state.groupOf.clear()
    await page.goBack()
    // The category chosen before held no goods, so a card can appear only after the page has left
    // it.
    await page.locator('.goods-card').first().waitFor()
    expect(await category('全部商品').getAttribute('aria-pressed')).toBe('true')
    await title.getByText('全部门店').waitFor()
  },
)

flow(
  'what is ticked for a group outlives a look at an order, and no group is made twice',
  async ({ open, service }) => {
    const { groups } = stateOf(service)
    const page = await open({ as: superAdmin, path: '/goods/grouping' })
    await tapButton(page, '添加分组')
    // The space at the end is deliberate: the check at the end looks for '早班' without it, so the
    // name must be stored trimmed.
    await page.getByPlaceholder('请输入分组名称').fill('早班 ')
    await tapText(page, '选择条件')
    await pause(page)
    await page.getByRole('option', { name: '渠道' }).tap()
    await tapText(page, '选择渠道')
    await pause(page)
    await page.getByRole('checkbox', { name: '饿了么' }).tap()
    await lookAtOrder(page, service)
    await page.goBack()
    await pause(page)
    // '已选择1个渠道' belongs to the list that is still open, and '已选1个渠道' to the form after confirming.
    // The tick has survived although it was not yet confirmed.
    await page.getByText('已选择1个渠道').waitFor()
    await tapButton(page, '确定')
    await page.getByText('已选1个渠道').waitFor()
    await pause(page)

    await loseAnswer(page, '/group/save/')
    await tapButton(page, '完成')
    await page.getByText('请先核对门店分组').waitFor()
    await pause(page)
    await tapButton(page, '我知道了')
    await pause(page)
    await tapButton(page, '返回')
    await page.locator('.swipe-row', { hasText: '早班' }).waitFor()
    // The save did reach the service, so the group is in the list and must be there exactly once.
    expect(groups.filter(({ name }) => name === '早班')).toHaveLength(1)
  },
)

flow(
  'the catalogue says which group it shows, whoever has chosen it and whatever was lost',
  async ({ open, service }) => {
    const { groupOf, groups } = stateOf(service)
    const page = await open({ as: superAdmin, path: '/goods/list' })
    const title = page.locator('.shops-title')
    await title.getByText('全部门店').waitFor()
    const { id } = service.world.merchants[0]!.accounts[0]!
    // Plays another phone with the same account choosing '西湖商圈'. The choice is kept under the
    // account's id as a string, hence the conversion.
    groupOf.set(String(id), groups[1]!.id)
    // Pulls the page down by 250 pixels, after which the title has to follow the choice made
    // elsewhere.
    await drag(page, { x: 250, y: 300 }, { y: 250 })
    await title.getByText('西湖商圈').waitFor()

    await loseAnswer(page, '/group/changeGroup/')
    await pause(page)
    await title.tap()
    await pause(page)
    await tapButton(page, '全部门店')
    // Although the answer to the change was lost, the title must end up naming the group that was
    // chosen.
    await title.getByText('全部门店').waitFor()
  },
)
