/*
 * Mounts the composable of the category page, with $api.call replaced and the sheets and pickers
 * answering by themselves, and checks the rows it shows and the fields it sends. The tests hold
 * replies back or change the listing between two steps, so that a load, the user's own change and
 * a colleague's change overlap.
 */
import { createApp } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { askName } from '@/composables/askName'
import { actionSheet, pickOne } from '@/composables/pickers'
import { endLoading, isLoading } from '@/utils/toast'
import { useCategories } from './useCategories'

// Agrees to each confirmation at once; the rest of the module stays real.
vi.mock('@/utils/dialog', async (load) => ({ ...(await load()), $confirmNew: async () => {} }))
vi.mock('@/composables/askName')
vi.mock('@/composables/pickers')
afterEach(() => vi.restoreAllMocks())

function open() {
  let page!: ReturnType<typeof useCategories>
  const setup = () => {
    page = useCategories()
    return () => null
  }
  createApp({ setup }).mount(document.createElement('div'))
  return page
}

test('a row that is moved while the list is being read does not jump back', async () => {
  // The first entry of a listing doesn't become a row, so the parent with id 9 is at index 0 of
  // the page's data.
  const listed = [{}, { parent: { id: 9 }, child: [{ id: 1 }, { id: 2 }] }]
  const waiting: (() => void)[] = []
  vi.spyOn($api, 'call').mockImplementation(
    () => new Promise((resolve) => waiting.push(() => resolve({ errno: 1, data: listed } as never))),
  )
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  /** Answers the oldest request. */
  async function answer() {
    // Gives the page time to send its request; without it there might be nothing to shift.
    await settle()
    waiting.shift()!()
    await settle()
  }
  const page = open()
  await answer()

  void page.categories.load()
  await settle()
  const [row] = page.categories.data!
  // Copied before it is reversed, because reverse works in place and would change the row itself.
  void page.sortChildren(row!, row!.child.slice().reverse())
  // The oldest request is the load, whose reply still has the order 1, 2. The row must keep 2, 1.
  await answer()
  expect(page.categories.data![0]!.child.map(({ id }) => id)).toEqual([2, 1])
})

test('a move is sent to the end after the page was left, and covers no other page', async () => {
  const calls: string[] = []
  // Holds the reply to the latest request only, so the test waits for the next call before it
  // answers again.
  let answer = () => {}
  vi.spyOn($api, 'call').mockImplementation((path) => {
    calls.push(path)
    const data = [{}, { parent: { id: 1 }, child: [{ id: 5, name: '咖啡' }] }]
    return new Promise((resolve) => (answer = () => resolve({ errno: 1, data } as never)))
  })
  vi.mocked(actionSheet).mockImplementation(async ({ items }) => items[1]!)
  const page = open()
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  answer()
  const moved = page.openChild({ id: 5, name: '咖啡' })
  // The first call was the page's load; this second one reads the list afresh before the move is
  // submitted as the third.
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  expect(isLoading.value).toBe(true)
  // Takes the mask away, as leaving the page would; the submit that follows mustn't put it up
  // again.
  endLoading()
  answer()
  await vi.waitFor(() => expect(calls[2]).toMatch(/submit/))
  expect(isLoading.value).toBe(false)
  answer()
  await moved
})

test('renaming a category leaves it where a colleague has moved it, moving it has his name for it', async () => {
  const drinks = { id: 1, name: '饮品' }
  const cakes = { id: 2, name: '蛋糕' }
  const coffee = { id: 5, name: '咖啡', parent_id: 1 }
  // Read anew for each reply, so assigning another listing plays the part of a colleague's change.
  let listed: object[] = [{}, { parent: drinks, child: [coffee] }, { parent: cakes }]
  let isDown = false
  const sent: unknown[] = []
  vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
    if (path.endsWith('/category/submit/')) sent.push(fields)
    if (path.endsWith('/category/parents/'))
      return { data: [{ parents: drinks }, { parents: cakes }] } as never
    if (isDown) throw { errno: 5, message: '服务繁忙' }
    return { data: listed } as never
  })
  const choose = (text: string) =>
    vi.mocked(actionSheet).mockImplementation(async ({ items }) => items.find((item) => item.text === text)!)
  vi.mocked(askName).mockImplementation(({ save }) => save('奶咖'))
  // The key is an index: '1' means the second parent, 蛋糕, whose id is 2.
  vi.mocked(pickOne).mockResolvedValue({ key: '1' } as never)
  const page = open()
  await vi.waitFor(() => expect(page.categories.data).toHaveLength(2))

  const now = { id: 5, name: '现磨咖啡', parent_id: 2 }
  listed = [{}, { parent: drinks }, { parent: cakes, child: [now] }]
  choose('修改名称')
  // `coffee` is the outdated row, with the old name and parent 1. What the user doesn't change
  // must come from the fresh listing: parent 2 here, and the name 现磨咖啡 in the two moves.
  await page.openChild(coffee)
  choose('设为一级分类')
  await page.openChild(coffee)
  choose('修改所属一级分类')
  await page.openChild(coffee)
  expect(sent).toEqual([
    { category_id: 5, category_name: '奶咖', parent_id: 2 },
    { category_id: 5, category_name: '现磨咖啡', parent_id: '' },
    { category_id: 5, category_name: '现磨咖啡', parent_id: 2 },
  ])

  // Now the category is itself a parent. Its place in the listing decides, not its leftover
  // parent_id of 2, so '' is sent.
  listed = [{}, { parent: now }]
  choose('修改名称')
  await page.openChild(coffee)
  expect(sent.at(-1)).toEqual({ category_id: 5, category_name: '奶咖', parent_id: '' })

  isDown = true
  await expect(page.openChild(coffee)).rejects.toMatchObject({ message: '服务繁忙' })
  isDown = false
  listed = [{}]
  await expect(page.openChild(coffee)).rejects.toMatchObject({ message: '分类已删除' })
  // Three changes and the later renaming make four: neither the failed read nor the deleted
  // category led to a submit.
  expect(sent).toHaveLength(4)
})
