/*
 * Runs the composables of the stock pages against the demo without their real pages: `open` mounts
 * an empty component and hands back what the composable returned. The tests then act as a user
 * would, press dialog buttons through `answer`, and compare toasts and page data with the state of
 * the demo stock. Editors and action sheet are mocked, so choices come from the mocks and from
 * `wanted`. `wanted` isn't reset between tests, so one that relies on its first value must run
 * before the one that changes it.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_STOCK } from '@/config/settings'
import { usePicker } from '@/components/stock/picker/usePicker'
import { useItemCategories } from '@/pages/stock/ItemCategory/parts/useItemCategories'
import { editUnits } from '@/pages/stock/substance/form/parts/editors'
import { useItemForm } from '@/pages/stock/substance/form/parts/useItemForm'
import type { CostCardGoods } from '@/types/stock'
import { dialogs } from '@/utils/dialog'
import { isLoading, toast } from '@/utils/toast'
import { seedStock } from './seed/stock'
import { loseAnswer, startDemo } from './testing'

/** The entry that the user chooses in an action sheet. */
let wanted = '删除'

// `editUnits` gives nothing until a test sets its result, while `editWarehouses` picks 11 and 12.
vi.mock('@/pages/stock/substance/form/parts/editors', () => ({
  editUnits: vi.fn(),
  editWarehouses: vi.fn(async () => '11,12'),
}))
vi.mock(import('@/composables/pickers'), async (load) => ({
  ...(await load()),
  // Reads `wanted` when the sheet opens, so a test can set it just before. The other pickers stay
  // real.
  actionSheet: async ({ items }) => items.find(({ text }) => text === wanted)!,
}))

/** Runs a composable on a page with this address. */
async function open<T>(use: () => T, path = '/') {
  let page!: T
  const setup = () => {
    page = use()
    return () => null
  }
  const routes = [{ path: '/', component: { setup } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  // The route must be settled before the mount, because `setup` sets `page` while mounting.
  // Otherwise RouterView would have nothing to show yet, and `page` would be returned unset.
  await router.push(path)
  createApp(RouterView).use(createPinia()).use(router).mount(document.createElement('div'))
  return page
}

async function answer(text: string) {
  // Waits for exactly one dialog, so a second one open at the same time fails the test.
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
}

test('an item is made once, though its warehouses were refused at first', async () => {
  const stock = (await startDemo()).merchants[0]!.part(seedStock)
  // Takes the number now, since `stock.items` may grow later.
  const { length } = stock.items
  const page = await open(useItemForm)
  async function save() {
    await page.save()
    return toast.value?.text
  }

  expect(await save()).toBe('物品类别不能为空')
  const { id: category_id, name } = stock.categories[1]!
  Object.assign(page.form, { category_id, name: '海盐' })
  await page.edit.warehouses()
  await vi.waitFor(() => expect(page.texts.value.category).toBe(name))
  expect(await save()).toBe('物品单位不能为空')
  vi.mocked(editUnits).mockResolvedValue({ buy_unit: '箱', buy_number: '12', stock_unit: '瓶' })
  await page.edit.unit()
  expect(page.texts.value.unit).toBe('1箱=12瓶')

  // The real function is kept before the spy replaces it, so that other paths get through without
  // calling the spy again.
  const { call } = $api
  const refusal = vi.spyOn($api, 'call').mockImplementation((path, ...rest) => {
    // Only the step for the warehouses is refused; the item itself is submitted before.
    if (path.endsWith('/goods/sync/')) return Promise.reject({ errno: 0, message: '仓库已停用' })
    return call(path, ...rest)
  })
  expect(await save()).toBe('仓库已停用')
  refusal.mockRestore()
  // The second save must reach the item that the first one made: one item more, not two.
  expect(await save()).toBe('物品添加成功')
  expect(stock.items).toHaveLength(length + 1)
  expect(stock.items[0]).toMatchObject({ name: '海盐', buy_number: '12', warehouses: new Set([11, 12]) })
  // It was saved twice.
  expect(stock.items[0]!.code).toMatch(/^WP\d+$/)
})

test('nothing covers the warning that a new item may be there already, without its warehouses', async () => {
  const { categories } = (await startDemo()).merchants[0]!.part(seedStock)
  const page = await open(useItemForm)
  await vi.waitFor(() => expect(page.detail.data).toBeTruthy())
  await page.edit.warehouses()
  const { id: category_id, name } = categories[1]!
  Object.assign(page.form, { category_id, name: '海盐' })
  await vi.waitFor(() => expect(page.texts.value.category).toBe(name))
  vi.mocked(editUnits).mockResolvedValue({ buy_unit: '箱', buy_number: '12', stock_unit: '瓶' })
  await page.edit.unit()
  loseAnswer('/goods/submit/')
  // Not awaited yet, because saving goes on only after the dialog below has been answered.
  const saved = page.save()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  expect(isLoading.value).toBe(false)
  expect(dialogs[0]!.message).toContain('同步仓库尚未保存')
  await answer('我知道了')
  await saved
})

test('a new name can be taken back, though the warehouses were refused when it was saved', async () => {
  const [item] = (await startDemo()).merchants[0]!.part(seedStock).items
  // `name` is copied before the change, while `item` is the stored object itself and shows what
  // each save did.
  const { id, name } = item!
  const page = await open(useItemForm, `/?id=${id}`)
  await vi.waitFor(() => expect(page.detail.data).toBeTruthy())
  page.form.name = '海盐'
  // Chooses 11 and 12, which drops a warehouse that still has stock of the item.
  await page.edit.warehouses()
  await page.save()
  // The new name is stored although the toast tells of a refusal: name and warehouses are saved in
  // separate steps.
  expect([toast.value?.text, item!.name]).toEqual(['武林店仓还有库存，不可取消同步', '海盐'])
  page.form.name = name
  await page.save()
  expect(item!.name).toBe(name)
})

test('of several items those that another phone has deleted hold up nobody', async () => {
  const state = (await startDemo()).merchants[0]!.part(seedStock)
  const [first, ...others] = state.items
  // Stock is kept by item id, so these copies with new ids start without any.
  const unused = [9001, 9002].map((id) => ({ ...first!, id }))
  state.items = [...unused, ...others]
  // `open` calls its composable without arguments, so `false` is bound beforehand.
  const page = await open(usePicker.bind(null, false), '/?page_type=item_management')
  page.edit()
  for (const { id } of unused) await page.tap({ id } as CostCardGoods)
  // 9002 disappears from the stock while it is still ticked on the page.
  state.items = [unused[0]!, ...others]
  async function remove() {
    const removed = page.remove(() => {})
    await answer('确定')
    await removed
    return toast.value?.text
  }
  // One missing item makes the whole deletion fail, and 9001 is still there for the second try.
  expect(await remove()).toBe('物品不存在')
  // The list does this after it has been loaded again.
  page.untickGone(state.items as object[] as CostCardGoods[])
  expect(page.chosen.value).toEqual([{ id: 9001 }])
  expect(await remove()).toBe('删除成功')
  expect(state.items).toEqual(others)
})

test('a category that was deleted unheard is gone from the list', async () => {
  await startDemo()
  const page = await open(useItemCategories)
  await vi.waitFor(() => expect(page.categories.data).toBeTruthy())
  const entry = page.categories.data!.at(-1)!
  loseAnswer('/category/delete/')
  // The lost answer may make this reject. The catch keeps that from ending the test before the
  // list is checked.
  const removed = page.openParent(entry).catch(() => {})
  await answer('确定')
  await removed
  await vi.waitFor(() => expect(page.categories.data).not.toContainEqual(entry))
})

test('an item category that moves up keeps the name that a colleague has given it', async () => {
  const { categories } = (await startDemo()).merchants[0]!.part(seedStock)
  const page = await open(useItemCategories)
  await vi.waitFor(() => expect(page.categories.data).toBeTruthy())
  const shown = page.categories.data!.flatMap(({ child }) => child)[0]!
  const stored = categories.find(({ id }) => String(id) === String(shown.id))!
  // The page still holds the old name, so a move that sent it along would undo this change.
  stored.name = '新名称'
  wanted = '设为一级分类'
  await page.openChild(shown)
  // A parent of 0 marks a category of the first level.
  expect(stored).toMatchObject({ name: '新名称', parent: 0 })
})

test('a category of goods counts what is listed under it', async () => {
  await startDemo()
  const ask = async <T>(path: string, fields = {}) =>
    (await $api.call<T>(API_STOCK + path, fields, 'get')).data!
  const categories = await ask<{ name: string; value: number; number: number }[]>('/consume/category/')
  // Without this the loop below could pass by comparing nothing but zeros.
  expect(categories.filter(({ number }) => number).length).toBeGreaterThan(5)
  for (const { value: category, number } of categories)
    expect(await ask('/consume/list/', { category })).toMatchObject({ total: number })
})
