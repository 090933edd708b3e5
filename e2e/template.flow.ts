/*
 * Edits the print template of a merchant's orders through the printer page and checks what the
 * demo service then holds. A test changes the printers, the template or the queued faults in
 * `service.world`, enters through `openTemplate`, and compares the stored template or the print
 * jobs with what the page has reported. Saving is a separate step from editing, so the tests wait
 * for its message before they read the template, and several turn on what happens to changes that
 * were not saved.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { printingOf } from '../demo/printers'
import { seedTemplates } from '../demo/seed/templates'
import { centre, drag, pause, tapButton, tapText as tap } from './finger'
import { flow, superAdmin, type Service } from './harness'

const printing = ({ world }: Service) => printingOf(world.merchants[0]!)
/**
 * Looks the template up at each call, so it gives the state at that moment. A test that compares
 * with an earlier state has to clone it first.
 */
const template = ({ world }: Service) => world.merchants[0]!.part(seedTemplates).order!
const named = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const says = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor()
/**
 * Gives the labels of the first five modules in page order. `evaluateAll` doesn't wait for
 * elements, so call this once the template shows, and poll it after a move.
 */
const top = (page: Page) =>
  page.locator('[aria-pressed]').evaluateAll((modules) => modules.slice(0, 5).map((each) => each.ariaLabel))

/** Opens the template from the printers' page, which knows what each printer can do. */
async function openTemplate(page: Page) {
  await tapButton(page, '顾客联')
  await named(page, '流水号').waitFor()
}

/**
 * Takes two taps on the module: the first brings up the drag handle, the second the dialog. The
 * wait and the pause keep the second from coming before the first has taken effect.
 */
async function openSettings(page: Page, name: string) {
  await named(page, name).tap()
  await page.locator('.drag-handle').waitFor()
  await pause(page)
  await named(page, name).tap()
  await page.getByRole('dialog').waitFor()
}

flow('a changed template is saved whole, and found so when it is opened again', async ({ open, service }) => {
  const expected = structuredClone(template(service))
  // Searches `expected` anew at each call, so the index stays right after a module has been taken
  // out or put in.
  const at = (type: string) => expected.findIndex((module) => module.type === type)
  const page = await open({ as: superAdmin, path: '/printer' })
  await openTemplate(page)
  expect(await top(page)).toEqual(['流水号', '渠道名', '联名', '送达时间', '备注'])

  await openSettings(page, '备注')
  await tap(page, '小')
  await tap(page, '黑')
  await tapButton(page, '关闭')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  const mark = named(page, '联名')
  await mark.scrollIntoViewIfNeeded()
  const handle = await centre(page.locator('.drag-handle'))
  // Measured after the scrolling, like the handle, so that the difference of the two is the way
  // the handle has to go.
  const { y } = await centre(mark)
  const isThere = async () => (await top(page))[2] === '备注'
  await drag(page, handle, { y: y - handle.y }, { until: isThere })
  const order = ['流水号', '渠道名', '备注', '联名', '送达时间']
  await expect.poll(() => top(page)).toEqual(order)
  await tapButton(page, '保存模板')
  await says(page, '保存成功')

  // Repeats the edit on the clone: 备注 is taken out, gets the new font values and goes back in
  // right behind 渠道名. That index is looked up after the removal, which may have shifted it.
  const [remark] = expected.splice(at('remark'), 1)
  Object.assign(remark!.child!.user_remark!.properties, { font_size: 1, font_color: 1 })
  expected.splice(at('channel') + 1, 0, remark!)
  // The whole template is compared, so a lost or altered module fails too. `sort` counts from 1 in
  // the new order: the module at index 2 must have 3.
  expect(template(service)).toEqual(expected.map((module, index) => ({ ...module, sort: index + 1 })))

  await tapButton(page, '返回')
  await openTemplate(page)
  expect(await top(page)).toEqual(order)
})

flow('a hidden module is added, and the default takes it back', async ({ open, service }) => {
  const before = structuredClone(template(service))
  const page = await open({ as: superAdmin, path: '/printer' })
  await openTemplate(page)
  await page.getByRole('button', { name: '添加模块' }).tap()
  await tapButton(page, '欢迎语')
  await says(page, '模块添加成功')
  await tapButton(page, '关闭')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await tapButton(page, '保存模板')
  await says(page, '保存成功')
  expect(template(service).find(({ type }) => type === 'greeting')).toMatchObject({ is_show: true })

  await tapButton(page, '恢复默认')
  await tapButton(page, '确定')
  await says(page, '已恢复默认模版')
  await named(page, '欢迎语').waitFor({ state: 'detached' })
  // Equality with the clone shows that the default restores the order and the settings as well as
  // hiding 欢迎语 again.
  expect(template(service)).toEqual(before)
})

flow('a test ticket that a printer refused is sent again', async ({ open, service }) => {
  const { tickets, jobs } = printing(service)
  const [front, back] = tickets.splice(0, 2)
  // Leaves just these two printers, changing the array in place so that whoever holds it sees the
  // same list. Of five, two are taken out above and the other three are replaced here by those
  // two.
  tickets.splice(0, tickets.length, front!, back!)
  Object.assign(front!, { print_name: '前台' })
  Object.assign(back!, { print_name: '后厨', printer_status: 'offline' })
  const page = await open({ as: superAdmin, path: '/printer' })
  await openTemplate(page)
  const test = async (name: string) => {
    await tapButton(page, '测试小票')
    await page.getByRole('option', { name }).tap()
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  }
  await test('后厨')
  await says(page, '此打印机不在线')
  // This printer goes offline after the page has loaded, unlike 后厨, which was offline from the
  // start; the two refusals have different messages.
  front!.printer_status = 'offline'
  await test('前台')
  await says(page, '打印机离线，请检查电源和网络')
  expect(jobs).toEqual([])
  front!.printer_status = 'online'
  await test('前台')
  await says(page, '发送成功')
  // An array pattern must match in length too, so exactly one job was made, by the last try.
  expect(jobs).toMatchObject([{ device: front!.id, kind: 'test' }])
})

flow(
  'with one printer the test shows what has been changed, once that is saved',
  async ({ open, service }) => {
    const { tickets, jobs } = printing(service)
    // Keeps the first printer only, so the test ticket is sent without a choice from a list.
    tickets.splice(1)
    const page = await open({ as: superAdmin, path: '/printer' })
    await openTemplate(page)
    await named(page, '渠道名').tap()
    await tapButton(page, '删除')
    // Fails one save. The test ticket saves the changes first, so this first try ends with the
    // error and no question; the second saves and goes on.
    service.world.faults.push({ path: '/printer/saveTemplate/', errno: 0, message: '模版保存失败', times: 1 })
    await tapButton(page, '测试小票')
    await says(page, '模版保存失败')
    expect(await page.getByRole('alertdialog').count()).toBe(0)

    await tapButton(page, '测试小票')
    await page.getByRole('alertdialog').getByText('确定', { exact: true }).tap()
    await says(page, '发送成功')
    expect(jobs).toHaveLength(1)
    expect(template(service).find(({ type }) => type === 'channel')).toMatchObject({ is_show: false })
  },
)

flow('a template that did not load is not overwritten', async ({ open, service }) => {
  const before = structuredClone(template(service))
  printing(service).tickets.splice(1)
  service.world.faults.push({ path: '/printer/getTemplate/', errno: 0, times: 1 })
  const page = await open({ as: superAdmin, path: '/printer' })
  await tapButton(page, '顾客联')
  await says(page, '加载失败')
  // Neither button may work while no template is loaded, as both could save. The fault counts for
  // one request, so loading again succeeds.
  for (const name of ['测试小票', '保存模板']) expect(await named(page, name).isDisabled()).toBe(true)
  await tapButton(page, '重新加载')
  await named(page, '流水号').waitFor()
  expect(template(service)).toEqual(before)
})

flow('whoever leaves with changes is asked, however often the back key is pressed', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/printer' })
  await openTemplate(page)
  const question = page.getByRole('alertdialog')
  await openSettings(page, '渠道名')
  // With the dialog open, a step back closes just the dialog. Nothing has been changed yet, so no
  // question may come.
  await page.goBack()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  expect(await question.count()).toBe(0)
  await tapButton(page, '删除')
  await tapButton(page, '返回')
  await question.getByText('取消', { exact: true }).tap()
  await question.waitFor({ state: 'detached' })

  // The second press comes while the question is already open; it must neither close it for good
  // nor leave the template.
  for (let press = 0; press < 2; press++) {
    await page.goBack()
    await question.waitFor()
    await page.waitForURL(/template/)
  }
  expect(await named(page, '渠道名').count()).toBe(0)
  await question.getByText('确定', { exact: true }).tap()
  await says(page, '打印设置')
  await openTemplate(page)
  // The module is back because leaving dropped the unsaved removal.
  await named(page, '渠道名').waitFor()
})

flow('a template that is being saved is left without a question once it is', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer' })
  // Steps back while the save is still held up by `delay`. With 600 the reply comes and the page
  // leaves by itself; with 60,000 it stays out, and a second step back brings the question.
  async function hide(name: string, delay: number) {
    await openTemplate(page)
    await named(page, name).tap()
    await tapButton(page, '删除')
    service.world.faults.push({ path: '/printer/saveTemplate/', delay, times: 1 })
    await tapButton(page, '保存模板')
    await page.goBack()
  }
  await hide('渠道名', 600)
  await says(page, '打印设置')
  expect(template(service).find(({ type }) => type === 'channel')).toMatchObject({ is_show: false })

  // If no reply comes, the next step back leads out, too.
  await hide('联名', 60_000)
  await says(page, '正在提交，再按一次返回')
  await page.goBack()
  await says(page, '修改未保存，确定要离开吗？')
  await pause(page)
  await tapButton(page, '确定')
  await says(page, '打印设置')
})
