import { ref } from 'vue'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { askName, type NameQuestion } from '@/composables/askName'
import { followed } from '@/composables/listChanges'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useFresh } from '@/composables/useFresh'
import { actionSheet, pickOne } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import type { CategoryEntry, GoodsCategory, NamedId } from '@/types/goods'
import { categoryNow } from '@/utils/categoryNow'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { inTurn } from '@/utils/inTurn'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

interface Row extends Required<Pick<GoodsCategory, 'parent' | 'child'>> {
  id: CategoryEntry['id']
}

/** Request fields to save a category. Without an id it is a new one, without a parent a first-level one. */
interface Saved {
  category_id: NamedId['id']
  category_name: string
  parent_id: NamedId['id']
}

const SHORTEST = 2
const ask = (question: Omit<NameQuestion, 'longest' | 'faultOf'>) =>
  askName({
    longest: 8,
    faultOf: (name) => (name.length < SHORTEST ? `至少输入${SHORTEST}个字符` : undefined),
    ...question,
  })

/** Says how many goods and subcategories a first-level category has. */
export const aboutOf = ({ goods_num }: CategoryEntry, count: number) =>
  [Number(goods_num) > 0 && `有${goods_num}个物品`, count > 0 && `有${count}个二级子分类`]
    .filter(Boolean)
    .join('/')
/** Whether a category comes from the head office: stores can't change it. */
export const isFixed = ({ is_super_relate }: CategoryEntry) => Number(is_super_relate) === 1

/** The merchant's categories in two levels, and the actions on them. */
export function useCategories() {
  const sendNext = inTurn()
  let moves = 0

  async function read(): Promise<Row[]> {
    // Earlier moves may still be on their way to the service: wait for them.
    await sendNext(async () => {})
    const known = moves
    const { data } = await $api.call<GoodsCategory[]>(`${API_GOODS}/category/list/`, {}, 'get')
    // The user has moved a category meanwhile, and this reply would move it back: load again.
    if (moves !== known) return read()
    // The first entry stands for all goods, and isn't a category that can be changed.
    return listOf(data)
      .slice(1)
      .map(({ parent, child }) => ({ id: parent.id, parent, child: listOf(child) }))
  }
  const categories = useLoad(read)
  useFresh(categories.load)

  /** Index of the first-level category whose subcategories are shown. */
  const currentParentIndex = ref<number>()
  const toggle = (at: number) => (currentParentIndex.value = currentParentIndex.value === at ? undefined : at)

  async function send(path: string, fields: Fields, done: string) {
    await $api.call(API_GOODS + path, fields)
    $toast(done)
  }
  /** For changes without a sheet of their own: `askName` has one, which covers the page itself. */
  const submit = (run: () => Promise<unknown>) => followed(() => underMask(run))

  const save = (category: Saved) => send('/category/submit/', { ...category }, '操作成功')
  const add = (category_name: string, parent_id: NamedId['id'] = '') =>
    sendOrWarn(() => save({ category_id: '', category_name, parent_id }), '分类列表')

  async function change({ id }: Pick<NamedId, 'id'>, changed: Partial<Saved>) {
    const { name, parent_id } = categoryNow(await read(), id)
    await save({ category_id: id, category_name: name, parent_id, ...changed })
  }
  /** Asks the user before an existing category is changed. */
  const agree = () => $confirmNew({ title: '确认操作当前所属分类？' })

  const create = () =>
    ask({
      title: '新建一级分类',
      save: (name) => add(name),
    })

  const createBelow = ({ id }: NamedId) =>
    ask({
      title: '新增二级分类',
      agree,
      save: (name) => add(name, id),
    })

  const rename = (entry: CategoryEntry) =>
    ask({
      title: '修改名称',
      name: entry.name,
      agree,
      save: (category_name) => change(entry, { category_name }),
    })

  async function moveTo(entry: NamedId, parent_id: NamedId['id']) {
    await agree()
    await submit(() => change(entry, { parent_id }))
  }

  /** Moves a category below a first-level one that the user chooses. */
  async function move(entry: NamedId) {
    const ask = () =>
      $api.call<{ parents?: NamedId }[]>(`${API_GOODS}/category/parents/`, { filter_ids: entry.id })
    const { data } = await whileHere(underMask(ask))
    const parents = listOf(data).flatMap(({ parents: each }) =>
      each && String(each.id) !== String(entry.id) ? each : [],
    )
    const { key } = await pickOne({ title: '选择所属一级分类', itemData: parents.map(({ name }) => name) })
    await moveTo(entry, parents[Number(key)]!.id)
  }

  async function remove({ id }: NamedId) {
    await $confirmNew({ title: '确定要删除当前分类吗?' })
    await submit(() => send('/category/delete/', { id }, '删除成功'))
  }
  async function removeEverywhere({ id }: NamedId) {
    await $confirmNew({ title: '确定要删除并同步当前分类吗?' })
    await submit(() => send('/category/delete/', { id, sync: 1 }, '删除并同步成功'))
  }
  const removals = [
    { text: '删除', highlight: true, act: remove },
    { text: '删除并同步', highlight: true, act: removeEverywhere },
  ]

  async function openParent({ parent, child }: Row) {
    const isUnused = !(Number(parent.goods_num) > 0) && !child.length
    const { act } = await actionSheet({
      title: '一级分类设置',
      items: [
        { text: '修改名称', act: rename },
        ...(isUnused ? [{ text: '设为二级分类', act: move }] : []),
        { text: '新增二级分类', act: createBelow },
        ...(isUnused ? removals : []),
      ],
    })
    await act(parent)
  }

  async function openChild(entry: CategoryEntry) {
    const { act } = await actionSheet({
      title: '二级分类设置',
      items: [
        { text: '修改名称', act: rename },
        { text: '设为一级分类', act: (each: NamedId) => moveTo(each, '') },
        { text: '修改所属一级分类', act: move },
        ...(Number(entry.goods_num ?? 0) <= 1 ? removals : []),
      ],
    })
    await act(entry)
  }

  async function sort(list: Pick<NamedId, 'id'>[]) {
    moves++
    const ids = list.map(({ id }) => id)
    await followed(() => sendNext(() => $api.call(`${API_GOODS}/category/sort/`, { ids })))
    $toast('排序成功')
  }
  function sortChildren(row: Row, child: CategoryEntry[]) {
    categories.data = categories.data!.map((each) => (each === row ? { ...row, child } : each))
    return sort(child)
  }

  return { categories, currentParentIndex, toggle, create, openParent, openChild, sort, sortChildren }
}
