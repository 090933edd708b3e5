/*
 * Plays the staff account pages through as users see them: the flows tap texts, fill fields by
 * placeholder and then check the screen, the browser's local storage or the demo service's own
 * records. A second phone signs in with the account that the first has just made, so that flow's
 * steps depend on their order. The other flows start from seeded staff and look at what an edit
 * leaves behind when sheets, questions or failed requests get in its way.
 */
import { expect } from 'vitest'
import { centre, fill, pause, tapAgain, tapButton, tapText as tap } from './finger'
import { flow, superAdmin } from './harness'

flow('the super admin adds a clerk, who can change nobody else', async ({ open }) => {
  const office = await open({ as: superAdmin, path: '/account/list' })
  await tap(office, '添加账号')
  await tap(office, '账号角色')
  await tap(office, '制作专员')
  await office.getByText('账号权限').waitFor()
  // Blanks don't count as a name: the save is refused, and the form stays open for the next fill.
  await fill(office, '请填写员工称呼', '  ')
  await tap(office, '保存')
  await office.getByText('请输入员工称呼').waitFor()
  await fill(office, '请填写员工称呼', '何一诺')
  await fill(office, '英文或英文数字组合，不支持中文', 'dianzhang ')
  await fill(office, '请填写手机号，可用于登录', '13800000009')
  await fill(office, '为空时则不修改密码', 'cake#88')
  await tap(office, '保存')
  await tap(office, '知道了')
  // Only the username is typed again, so the second save relies on the form having kept the other
  // fields after the refusal.
  await fill(office, '英文或英文数字组合，不支持中文', 'yinuo')
  await tap(office, '保存')
  await office.getByText('何一诺').waitFor()

  const kitchen = await open({ as: { username: 'yinuo', password: 'cake#88' }, path: '/account/list' })
  await kitchen.getByText('仅管理员能添加和修改其他账号').waitFor()
  // `count()` doesn't wait. Without the wait above, a page that isn't drawn yet would give 0 as
  // well.
  expect(await kitchen.getByText('添加账号').count()).toBe(0)
  await tap(kitchen, '林青禾')
  await kitchen.getByPlaceholder('请填写员工称呼').waitFor()
  await kitchen.getByText('账号管理').waitFor({ state: 'detached' })
  expect(await kitchen.getByText('保存').count()).toBe(0)
  await kitchen.getByRole('button', { name: '返回' }).tap()

  await tap(kitchen, '何一诺')
  await fill(kitchen, '请填写员工称呼', '何小诺')
  expect(await kitchen.getByText('账号角色', { exact: true }).count()).toBe(0)
  await tap(kitchen, '保存')
  await kitchen.getByText('何小诺').waitFor()
  expect(await kitchen.evaluate(() => JSON.parse(localStorage.accountInfo))).toMatchObject({
    real_name: '何小诺',
    type: '9',
    access: '1,4',
  })
})

flow('the back key closes what lies over the staff form, and leaves no half-filled one', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/account/list' })
  await tap(page, '周若谷')
  await fill(page, '请填写员工称呼', '周小谷')
  const sheet = page.getByRole('dialog')
  const question = page.getByRole('alertdialog')
  const staysFilled = async () => {
    // The back key has left the form's address; the client closes only the sheet and restores the address.
    await page.waitForURL(/#\/account\/form/)
    // The typed name differs from the stored 周若谷, so a form that was loaded afresh would fail
    // here.
    expect(await page.getByPlaceholder('请填写员工称呼').inputValue()).toBe('周小谷')
  }

  for (const row of ['账号角色', '管辖门店']) {
    await tap(page, row)
    await sheet.waitFor()
    await page.goBack()
    await sheet.waitFor({ state: 'detached' })
    await staysFilled()
  }

  await tap(page, '删除')
  await question.waitFor()
  for (let press = 0; press < 2; press++) {
    await page.goBack()
    await staysFilled()
  }
  // Unlike the sheets, the question outlasts the back key: after two presses its "取消" must still
  // be there to tap.
  await question.getByText('取消').tap()
  await question.waitFor({ state: 'detached' })
  await staysFilled()

  await page.goBack()
  await page.getByText('添加账号').waitFor()
  await page.getByText('周若谷').waitFor()
})

flow('a double tap that closes a sheet of the staff form saves nothing', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/account/list' })
  await tap(page, '周若谷')
  await fill(page, '请填写员工称呼', '周小谷')
  await tap(page, '管辖门店')
  const confirm = page.getByRole('dialog').getByRole('button', { name: '确定' })
  // A trial tap does Playwright's checks without tapping, and so waits until the button stands
  // still and can be hit.
  await confirm.tap({ trial: true })
  await page.waitForTimeout(800)
  const beneath = await centre(page.getByRole('button', { name: '保存' }))
  const place = await centre(confirm)
  // Taps twice where "确定" covers the page's "保存".
  await tapAgain(page, { x: place.x, y: (place.y + beneath.y) / 2 })
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  // A save that must not happen gives nothing to wait for, so a wrong one gets half a second to
  // show itself.
  await page.waitForTimeout(500)
  expect(await page.getByPlaceholder('请填写员工称呼').inputValue()).toBe('周小谷')
})

flow(
  'a staff member’s shops are told as they are, and change only when chosen',
  async ({ open, service }) => {
    const { accounts, shops } = service.world.merchants[0]!
    const clerk = accounts[2]!
    // Her only shop has been deleted, and the others can't be loaded.
    clerk.shop_id = '999'
    // Stays in force until the list of faults is emptied below.
    service.world.faults.push({ path: '/shop/list/', errno: 1 })
    const page = await open({ as: superAdmin, path: '/account/list' })
    await tap(page, '陈小满')
    await fill(page, '请填写员工称呼', '陈大满')
    await tap(page, '保存')
    await page.getByText('添加账号').waitFor()
    expect(clerk).toMatchObject({ real_name: '陈大满', shop_id: '999' })

    service.world.faults.length = 0
    await tap(page, '陈大满')
    const tells = (text: string) => page.getByRole('button', { name: `管辖门店 ${text}` }).waitFor()
    const choose = async (name: string | RegExp) => {
      await tap(page, '管辖门店')
      await pause(page)
      await page.getByRole('checkbox', { name }).tap()
      await tapButton(page, '确定')
    }
    // The shop "999" matches none of the loaded ones, so it counts as 0.
    await tells('选择0个门店')
    await choose(/全选/)
    await tells('全部门店')
    await choose(shops[0]!.title!)
    await tells(`选择${shops.length - 1}个门店`)
    // From a partial choice, "全选" ticks all again instead of clearing them. All shops are stored
    // as "0", not as a list of ids.
    await choose(/全选/)
    await pause(page)
    await tap(page, '保存')
    await page.getByText('添加账号').waitFor()
    expect(clerk.shop_id).toBe('0')
  },
)
