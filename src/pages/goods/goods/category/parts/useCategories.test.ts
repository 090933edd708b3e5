import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useCategories } from './useCategories'

test('a row that is moved while the list is being read does not jump back', async () => {
  const listed = [{}, { parent: { id: 9 }, child: [{ id: 1 }, { id: 2 }] }]
  const waiting: (() => void)[] = []
  vi.spyOn($api, 'call').mockImplementation(
    () => new Promise((resolve) => waiting.push(() => resolve({ errno: 1, data: listed } as never))),
  )
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  /** Answers the oldest request. */
  async function answer() {
    await settle()
    waiting.shift()!()
    await settle()
  }
  let page!: ReturnType<typeof useCategories>
  const setup = () => {
    page = useCategories()
    return () => null
  }
  createApp({ setup }).mount(document.createElement('div'))
  await answer()

  void page.categories.load()
  await settle()
  const [row] = page.categories.data!
  void page.sortChildren(row!, row!.child.slice().reverse())
  await answer()
  expect(page.categories.data![0]!.child.map(({ id }) => id)).toEqual([2, 1])
})
