/*
 * Fills in what delivery platforms ask about a goods: its category, its properties and the sale
 * properties of its SKUs. Each flow first rewrites channels and category directly in the service's
 * world, then opens the form and works through nested sheets with the small tap helpers. The first
 * flow saves and reads the result back from the same goods object, while the second leaves without
 * saving and checks that the form has forgotten the choice. Pauses between taps matter, because a
 * sheet that has just appeared ignores them.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf } from '../demo/goods'
import { centre, comesToRest, drag, fill, pause, tapButton } from './finger'
import { flow, superAdmin, type Service } from './harness'

const florist = { username: 'demo2', password: 'demo123' }
/** A goods with three SKUs. */
const goodsOf = ({ world }: Service, merchant: number) =>
  catalogueOf(world.merchants[merchant]!).goods.find(({ skus }) => skus.length === 3)!

/**
 * A text filter matches part of a cell, so several cells can fit one title; the first in the
 * document is taken.
 */
const row = (page: Page, title: string) => page.locator('.qvr-cell').filter({ hasText: title }).first()
/** Taps a row, and pauses because what has just appeared ignores taps. */
async function tapRow(page: Page, title: string) {
  await row(page, title).tap()
  await pause(page)
}
const sheet = (page: Page) => page.getByRole('dialog')
/**
 * Waits for the sheet to stop moving, as a tap on a moving entry could miss. There is no pause
 * afterwards, so a message that shows briefly can be caught at once; choose adds the pause where
 * another sheet follows.
 */
async function tapIn(page: Page, text: string) {
  await comesToRest(page)
  await sheet(page).getByText(text, { exact: true }).tap()
}
async function choose(page: Page, text: string) {
  await tapIn(page, text)
  await pause(page)
}
async function confirm(page: Page, button = '确定') {
  await tapButton(page, button)
  await pause(page)
}
const says = (page: Page, text: string) => page.getByRole('alert').getByText(text).waitFor()

flow(
  'a goods gets a category of a platform level by level, and what is asked for there',
  async ({ open, service }) => {
    const goods = goodsOf(service, 1)
    // Has to happen before the page is opened, since the form reads the goods from the service.
    // The empty category makes the flow start at the first level.
    Object.assign(goods, { channels: ['ebai'], source_cate_map: { ebai: { name: '', value: '' } } })
    const page = await open({ as: florist, path: `/goods/form?id=${goods.id}` })

    await tapRow(page, '饿了么零售类目')
    await choose(page, '鲜花绿植')
    // One request for the next level is refused. The sheet has to stay at level 2, where the same
    // tap then succeeds because the entry counts for a single request.
    service.world.faults.push({ path: '/goods/tags/', errno: 0, message: '平台繁忙', times: 1 })
    await tapIn(page, '鲜花花束')
    await says(page, '平台繁忙')
    await page.getByRole('heading', { name: '2级类目', exact: true }).waitFor()
    await choose(page, '鲜花花束')
    await fill(page, '搜索类目', '玫瑰花')
    await page.getByText('暂无该3级类目').waitFor()
    await fill(page, '搜索类目', '玫')
    await choose(page, '玫瑰')
    await row(page, '鲜花绿植 -> 鲜花花束 -> 玫瑰').waitFor()

    await tapRow(page, '去完善')
    await tapRow(page, '品牌')
    await fill(page, '输入关键词', '青禾花')
    await choose(page, '青禾花坊')
    await tapRow(page, '口味')
    // A second tap takes a choice back: 草莓 is tapped twice, so 白桃乌龙 and 抹茶 remain.
    for (const taste of ['白桃乌龙', '草莓', '抹茶', '草莓']) await tapIn(page, taste)
    await confirm(page, '确认')
    await tapButton(page, '确定')
    await says(page, '请填写净含量')
    await fill(page, '请输入净含量', '11枝')
    await confirm(page)

    // A SKU that has just been removed is asked for nothing.
    const last = page.locator('.sku-row').last()
    await drag(page, await centre(last), { x: -60 })
    await pause(page)
    await last.getByRole('button', { name: '删除' }).tap()
    await expect.poll(() => page.locator('.sku-row').count()).toBe(2)

    await tapRow(page, '销售属性')
    await tapRow(page, '尺寸')
    await choose(page, '6寸')
    await tapButton(page, '确定')
    await says(page, '请填写必填项')
    // The first SKU now shows 6寸, so the prompt text finds the row that is still empty.
    await tapRow(page, '请选择尺寸')
    await choose(page, '不限')
    await confirm(page)
    await tapButton(page, '保存')

    // Turns the stored entries into short lines, such as "口味 白桃乌龙 抹茶": the property's name, then
    // its values. The default covers a goods or SKU without entries, which gives an empty list.
    const said = (entries = {}) =>
      Object.values<{ propertyName: string; propertyValues: { propertyName: string }[] }>(entries).map(
        (entry) => [entry.propertyName, ...entry.propertyValues.map((value) => value.propertyName)].join(' '),
      )
    // Saving takes a moment, hence the poll. Sorting makes the comparison independent of the order
    // in which the properties were stored.
    await expect
      .poll(() => said(goods.propertys.ebai).sort())
      .toEqual(['净含量 11枝', '口味 白桃乌龙 抹茶', '品牌 青禾花坊'])
    expect(goods.skus.map((sku) => said(sku.sale_propertys?.ebai))).toEqual([['尺寸 6寸'], ['尺寸 不限']])
  },
)

flow('ingredients are searched, and those chosen shown before they count', async ({ open, service }) => {
  const goods = goodsOf(service, 0)
  const choice = { name: '蛋糕烘焙 -> 生日蛋糕 -> 奶油蛋糕', value: [201, 20101, 2010101] }
  Object.assign(goods, { channels: ['eleme'], source_cate_map: { eleme: choice } })
  const page = await open({ as: superAdmin, path: `/goods/form?id=${goods.id}` })
  const value = (title: string) => row(page, title).locator('.value')

  await tapRow(page, '去完善')
  await tapRow(page, '主料')
  await page.getByText('请在上方搜索主料').waitFor()
  await fill(page, '请输入主料', '奶油')
  await tapIn(page, '动物奶油')
  await fill(page, '请输入主料', '草莓')
  await tapIn(page, '草莓')
  // Tapped twice below: the first tap lists the two chosen ingredients, the second accepts them. A
  // locator is looked up anew for each tap, so it still works if the sheet is redrawn.
  const done = sheet(page).getByRole('button', { name: '确定' })
  await done.tap()
  await expect.poll(() => page.locator('.value-list .qvr-row').allTextContents()).toHaveLength(2)
  await done.tap()
  await expect.poll(() => value('主料').textContent()).toBe('动物奶油、草莓')
  await pause(page)

  // Leaving the page with the back icon changes nothing.
  await page.getByRole('banner').filter({ hasText: '商品属性' }).getByLabel('返回').tap()
  await pause(page)
  await tapRow(page, '去完善')
  expect(await value('主料').textContent()).toBe('请选择主料')
})
