/*
 * Taps through the printer pages in a browser while holding the demo world that answers them, so a
 * flow can act as the user and also change or read the data behind the screen. The devices and the
 * switch come from the first merchant's live objects; writing to them plays a colleague or a
 * device that goes offline. Faults go into the world before the tap whose request they are meant
 * to hit. After that the flows wait for tile names, which join a state and a device name, or for
 * messages.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { sortingOf } from '../demo/channelGoods'
import { printingOf } from '../demo/printers'
import type { ChannelGoods } from '../demo/seed/channelGoods'
import { fill, pause, tapButton, tapText as tap } from './finger'
import { flow, superAdmin, type Service } from './harness'

const printing = ({ world }: Service) => printingOf(world.merchants[0]!)
type ShopGoods = [channel: number, goods: ChannelGoods[]]
/**
 * The name has to match as a whole, otherwise '拣货单' would also find '拣货单 选中' and a device would be
 * found whatever state stands before its name.
 */
const tile = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first()
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).tap()

flow('a printer is bound by typing its numbers', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/printer' })
  await tapButton(page, '添加')
  await tapButton(page, '得力')
  await page.getByRole('alertdialog').getByText('添加', { exact: true }).tap()
  await fill(page, '自定义个名称', '二楼裱花间')
  await fill(page, '请输入打印机终端编号', '88001234')
  await fill(page, '请输入密钥', 'abc123')
  await tapButton(page, '保 存')
  await tile(page, '在线 二楼裱花间').waitFor()
})

flow('a printer whose form was left while it was saved is found in the list', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer' })
  await tile(page, '在线 前台小票机').tap()
  await fill(page, '自定义个名称', '二楼裱花间 ')
  // The delay keeps the save unanswered while the page is left, so the list has to learn the new
  // name after the form is gone.
  service.world.faults.push({ path: '/printer/submit/', delay: 600, times: 1 })
  await tapButton(page, '保 存')
  await page.goBack()
  await tile(page, '在线 二楼裱花间').waitFor()
})

flow('a switch shows what is saved, also after a refusal', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer' })
  const row = page.locator('.qvr-cell').filter({ hasText: '饿了么自动打印' })
  const isOn = (checked: boolean) => row.getByRole('switch', { checked }).waitFor()
  const turnOff = async () => {
    // Waiting for the switch to be on is also a check: on the second call it proves that the
    // refused change was taken back on screen.
    await isOn(true)
    await row.getByRole('switch').tap()
    const question = page.getByRole('alertdialog')
    await question.getByText('确定').tap()
    // The next call looks for an alertdialog again, so the answered one has to be gone first.
    await question.waitFor({ state: 'detached' })
  }

  // One refusal is enough: the first attempt uses it up and the second goes through.
  service.world.faults.push({ path: '/printer/eleme/', errno: 0, message: '没有权限', times: 1 })
  await turnOff()
  await page.getByText('没有权限').waitFor()
  await turnOff()
  await page.getByText('设置成功').waitFor()
  await isOn(false)
  expect(printing(service).eleme_printer).toBe(0)
  await openTab(page, 'A4打印')
  await openTab(page, '小票打印')
  await isOn(false)
})

flow('a device that goes offline is shown so', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer' })
  await tile(page, '在线 前台小票机').waitFor()
  const { tickets, labels, boxes } = printing(service)
  for (const device of [...tickets, ...labels, ...boxes]) device.printer_status = 'offline'
  // Recording starts after the first tab has loaded, so that load isn't counted and the one
  // request expected at the end belongs to the loop.
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  // The tickets tab is already open, so it comes last; opening it again has to show the changed
  // state.
  for (const [tab, name] of [
    ['A4打印', '后厨云盒'],
    ['标签打印', '饮品杯贴机'],
    ['小票打印', '前台小票机'],
  ] as const) {
    await openTab(page, tab)
    await tile(page, `离线 ${name}`).waitFor()
  }
  // A tab that is no longer shown doesn't ask for its printers again.
  expect(asked.filter((path) => path.endsWith('/printer/'))).toHaveLength(1)
})

flow('another A4 template is chosen', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/printer/paper' })
  await tile(page, '拣货单 选中').waitFor()
  await tap(page, '标准配送单')
  await tap(page, '使用当前模版')
  await tile(page, '标准配送单 选中').waitFor()
  // The exact name without 选中 shows that the former template lost its mark, not just that the new
  // one gained it.
  await tile(page, '拣货单').waitFor()
})

flow('who steps back while a label printer’s goods are saved is warned once', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer/label' })
  await tile(page, '在线 饮品杯贴机').tap()
  await tap(page, '关联商品')
  await pause(page)
  await page.locator('.goods-row').first().tap()
  // The save has to outlast both the step back and the reading of the warning. The page then
  // leaves for the form by itself, without a second step back.
  service.world.faults.push({ path: '/printer/saveLabelGoods/', delay: 2500, times: 1 })
  await page.getByRole('button', { name: /个商品，保存$/ }).tap()
  await page.goBack()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await page.getByText('修改关联商品成功').waitFor()
  await page.waitForURL(/label\/form/)
})

flow('what a colleague changes while a device’s form is open stays', async ({ open, service }) => {
  const { tickets, labels, boxes } = printing(service)
  const [first, second] = service.world.merchants[0]!.shops
  const page = await open({ as: superAdmin, path: '/printer' })
  const numbers = { machine_code: '123456', machine_sign: 'abcdef' }
  for (const [tab, name, device, change] of [
    [
      '小票打印',
      '前台小票机',
      tickets[0]!,
      { ...numbers, width: '48', shop_id: `${first!.id},${second!.id}` },
    ],
    ['标签打印', '饮品杯贴机', labels[0]!, { ...numbers, shop_id: `${second!.id}` }],
    ['A4打印', '后厨云盒', boxes[0]!, { ...numbers, printer_id: 'p2', shop_id: '0' }],
  ] as const) {
    await openTab(page, tab)
    await tapButton(page, `在线 ${name}`)
    await fill(page, '自定义个名称', '二楼裱花间')
    // The colleague's change lands after the form was opened and before it is saved. Made earlier,
    // it would already be in the form, and a save that overwrites everything would go unnoticed.
    Object.assign(device, change)
    // Set on its own because assigning a new tpl would replace the whole object and lose its size,
    // which is checked after the loop.
    if ('tpl' in device) device.tpl.custom_text = '请尽快饮用'
    await tapButton(page, '保 存')
    await tile(page, '在线 二楼裱花间').waitFor()
    // Boxes keep their name in another field than the other devices; copying it to `named` lets
    // one comparison serve all three.
    const named = 'box_name' in device ? device.box_name : device.print_name
    expect({ ...device, named }).toMatchObject({ ...change, named: '二楼裱花间' })
  }
  expect(labels[0]!.tpl).toMatchObject({ size: '40', custom_text: '请尽快饮用' })
})

flow('goods that a colleague links to a label printer meanwhile stay linked', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const [printer] = printing(service).labels
  const [[channel, goods], [other, others]] = [...sortingOf(merchant).shops] as [ShopGoods, ShopGoods]
  const [mine, next, theirs] = goods.map(({ source_id }) => source_id)
  const page = await open({ as: superAdmin, path: '/printer/label' })
  await tile(page, '在线 饮品杯贴机').tap()
  await tap(page, '关联商品')
  await pause(page)
  const save = () => page.getByRole('button', { name: /个商品，保存$/ }).tap()
  await page.locator('.goods-row').first().tap()
  // The page has loaded the links by now. The colleague's version drops the first linked item,
  // adds `theirs` and links an item of another channel, and all of this has to survive the save.
  const [, ...drinks] = printer!.goods!.goods![0]![channel]!
  printer!.goods = { goods: [{ [channel]: [...drinks, theirs!] }, { [other]: [others[0]!.source_id] }] }
  service.world.faults.push({ path: '/printer/saveLabelGoods/', errno: 0, message: '系统繁忙', times: 1 })
  await save()
  await page.getByText('系统繁忙').waitFor()
  // The second row is picked after the refusal, so the repeated save has to carry both `mine` and
  // `next`.
  await page.locator('.goods-row').nth(1).tap()
  await save()
  await page.getByText('修改关联商品成功').waitFor()
  // The links are a list of objects keyed by channel; merging them gives one record to look up by
  // channel.
  const links = Object.assign({}, ...printer!.goods!.goods!) as Record<string, unknown[]>
  expect(links[other]).toEqual([others[0]!.source_id])
  // Both sides are sorted because the order of the links doesn't matter here.
  expect(links[channel]!.toSorted()).toEqual([...drinks, mine, next, theirs].toSorted())
})
