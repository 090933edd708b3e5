import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { editUnits } from '@/pages/stock/substance/form/parts/editors'
import { useItemForm } from '@/pages/stock/substance/form/parts/useItemForm'
import { toast } from '@/utils/toast'
import { seedStock } from './seed/stock'
import { startDemo } from './testing'

vi.mock('@/pages/stock/substance/form/parts/editors', () => ({ editUnits: vi.fn() }))

test('an item is made once, though its warehouses were refused at first', async () => {
  const stock = (await startDemo()).merchants[0]!.part(seedStock)
  const { length } = stock.items
  let page!: ReturnType<typeof useItemForm>
  const setup = () => {
    page = useItemForm()
    return () => null
  }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  createApp({ setup }).use(createPinia()).use(router).mount(document.createElement('div'))
  async function save() {
    await page.save()
    return toast.value?.text
  }

  expect(await save()).toBe('物品类别不能为空')
  const { id: category_id, name } = stock.categories[1]!
  Object.assign(page.form, { category_id, name: '海盐', warehouses: '11,12' })
  await vi.waitFor(() => expect(page.texts.value.category).toBe(name))
  expect(await save()).toBe('物品单位不能为空')
  vi.mocked(editUnits).mockResolvedValue({ buy_unit: '箱', buy_number: '12', stock_unit: '瓶' })
  await page.edit.unit()
  expect(page.texts.value.unit).toBe('1箱=12瓶')

  const { call } = $api
  const refusal = vi.spyOn($api, 'call').mockImplementation((path, ...rest) => {
    if (path.endsWith('/goods/sync/')) return Promise.reject({ errno: 0, message: '仓库已停用' })
    return call(path, ...rest)
  })
  expect(await save()).toBe('仓库已停用')
  refusal.mockRestore()
  expect(await save()).toBe('物品添加成功')
  expect(stock.items).toHaveLength(length + 1)
  expect(stock.items[0]).toMatchObject({ name: '海盐', buy_number: '12', warehouses: new Set([11, 12]) })
})
