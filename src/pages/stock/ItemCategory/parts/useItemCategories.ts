/*
 * Loads a two-level list of categories and offers adding, renaming, moving and deleting through
 * dialogs and action sheets. openParent and openChild let the user pick an action, which then runs
 * on the tapped entry. New categories go through add, renaming and moving through change, and both
 * end in save, which checks the name before anything is sent. Deleting asks first and then calls
 * the store directly.
 */
import { ref } from 'vue'
import { askName } from '@/composables/askName'
import { followed } from '@/composables/listChanges'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useFresh } from '@/composables/useFresh'
import { actionSheet, pickOne } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { useStockStore } from '@/store/modules/stock'
import type { Failure } from '@/types/reply'
import type { StockCategory, StockCategoryEntry } from '@/types/stock'
import { categoryNow } from '@/utils/categoryNow'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { escapeText } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'

type Id = StockCategoryEntry['id']

/** Request fields to save a category. Without an id it is a new one, without a parent a first-level one. */
interface Saved {
  id: Id
  name: string
  parent_id: Id
}

/**
 * Both limits are allowed: names of 2 and 20 characters pass, those of 1 and 21 don't.
 */
const SHORTEST = 2
const LONGEST = 20
const faultOf = (name: string) =>
  name.length < SHORTEST || name.length > LONGEST ? `名称长度应介于${SHORTEST}和${LONGEST}之间` : undefined

/** The categories of stock items in two levels, and the actions on them. */
export function useItemCategories() {
  const store = useStockStore()
  // Also used by change, which needs the current list without replacing the one on the page.
  const read = async () =>
    (await store.categoryList()).map(({ parent, child }) => ({ parent, child: listOf(child) }))
  const categories = useLoad(read)
  useFresh(categories.load)

  /** Id of the first-level category whose subcategories are shown. */
  const opened = ref<Id>()
  // One category is open at a time: another id replaces it, and the same id closes it.
  const toggle = (id: Id) => (opened.value = opened.value === id ? undefined : id)

  async function save(category: Saved) {
    // Checked here as well as in the dialog, since a move sends a name that didn't come from the
    // dialog.
    const fault = faultOf(category.name)
    if (fault) throw { message: fault } satisfies Failure
    await store.categorySubmit({ ...category })
    $toast('设置成功')
  }
  const add = (name: string, parent_id: Id = '') =>
    sendOrWarn(() => save({ id: '', name, parent_id }), '分类列表')

  // The order of the spreads matters: the category as just read comes first, and the changed field
  // overrides it. A move thus keeps a name that was changed elsewhere meanwhile, and a rename
  // keeps the current parent.
  const change = ({ id }: StockCategoryEntry, changed: Partial<Saved>) =>
    underMask(async () => save({ id, ...categoryNow(await read(), id), ...changed }))

  const ask = (title: string, save: (name: string) => Promise<void>, name = '') =>
    askName({ title, name, confirmText: '确认', faultOf, save })
  const create = () => ask('新建一级分类', (name) => add(name))
  const createBelow = ({ id }: StockCategoryEntry) => ask('新增二级分类', (name) => add(name, id))
  const rename = (entry: StockCategoryEntry) => ask('修改名称', (name) => change(entry, { name }), entry.name)

  const moveTo = (entry: StockCategoryEntry, parent_id: Id) => followed(() => change(entry, { parent_id }))
  async function move(entry: StockCategoryEntry) {
    // A category can't be its own parent, so it is left out. The picked key is an index into this
    // shortened list and must not be used on categories.data.
    const parents = categories.data!.map(({ parent }) => parent).filter(({ id }) => id !== entry.id)
    const { key } = await pickOne({ title: '选择所属一级分类', itemData: parents.map((each) => each.name) })
    await moveTo(entry, parents[Number(key)]!.id)
  }

  // child is passed only for a first-level category, whose dialog then also tells how many
  // subcategories it has.
  async function remove({ id, name }: StockCategoryEntry, child?: StockCategoryEntry[]) {
    await $confirmNew({
      title: child ? `当前分类下有${child.length}个子分类` : '',
      titleAlign: 'center',
      message: `确定要删除"${escapeText(name)}"吗?`,
      messageAlign: 'center',
    })
    await followed(() => underMask(() => store.categoryDelete({ id })))
    $toast('删除成功')
  }

  async function openParent({ parent, child }: StockCategory) {
    const { act } = await actionSheet({
      items: [
        { text: '修改名称', act: rename },
        { text: '设为二级分类', act: move },
        { text: '新增二级分类', act: createBelow },
        { text: '删除', highlight: true, act: (entry: StockCategoryEntry) => remove(entry, child) },
      ],
    })
    await act(parent)
  }

  async function openChild(entry: StockCategoryEntry) {
    // The empty parent_id makes the entry a first-level category.
    const { act } = await actionSheet({
      items: [
        { text: '修改名称', act: rename },
        { text: '设为一级分类', act: (each: StockCategoryEntry) => moveTo(each, '') },
        { text: '修改所属一级分类', act: move },
        { text: '删除', highlight: true, act: (each: StockCategoryEntry) => remove(each) },
      ],
    })
    await act(entry)
  }

  return { categories, opened, toggle, create, openParent, openChild }
}
