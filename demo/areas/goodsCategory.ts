import { catalogueOf, isHeadOffice, productsOf } from '../goods'
import { found, refuse } from '../reply'
import { UNFILED, type DemoCategory } from '../seed/goodsCatalogue'
import { area, type Call } from '../service'

const idsOf = ({ category_id }: { category_id: unknown }) => String(category_id).split(',').filter(Boolean)

/** A category with the one above it, for a change: the head office's own can be changed only there. */
function changeable(call: Call, id?: string) {
  const { categories } = catalogueOf(call.merchant)
  const isMeant = (each: { id: number }) => String(each.id) === id
  const parent = found(
    categories.find((each) => isMeant(each) || each.child.some(isMeant)),
    '分类不存在',
  )
  if (parent.id === UNFILED.id) throw refuse('该分类不可修改')
  if (parent.isOffice && !isHeadOffice(call)) throw refuse('总部分类不可修改')
  const child = parent.child.find(isMeant)
  return { parent, child, category: child ?? parent }
}

const isFree = (call: Call, { id, isOffice }: DemoCategory) =>
  id !== UNFILED.id && (!isOffice || isHeadOffice(call))

/** Makes a category, or gives one its name and its place. */
function saveCategory(call: Call) {
  const state = catalogueOf(call.merchant)
  const { category_id, category_name: name = '', parent_id } = call.fields
  if (name.length < 2) throw refuse('分类名称至少2个字符')
  const above = parent_id ? changeable(call, parent_id) : undefined
  if (above?.child) throw refuse('只能选择一级分类')
  const level = above?.parent.child ?? state.categories
  if (level.some((each) => each.name === name && String(each.id) !== category_id))
    throw refuse('分类名称已存在')
  if (!category_id) return void level.push({ id: state.nextCategory++, name, child: [] } as DemoCategory)

  const { parent, child, category } = changeable(call, category_id)
  category.name = name
  const former: { id: number }[] = child ? parent.child : state.categories
  if (former === level) return
  if (above && !child && parent.child.length) throw refuse('请先移走该分类的二级分类')
  if (above?.parent === parent) throw refuse('不能选择自己')
  former.splice(former.indexOf(category), 1)
  level.push({ id: category.id, name, child: [] } as DemoCategory)
}

function deleteCategory(call: Call) {
  const { merchant, fields } = call
  const state = catalogueOf(merchant)
  const { parent, child, category } = changeable(call, fields.id)
  const goods = state.goods.filter((each) => idsOf(each).includes(String(category.id)))
  if (goods.length > (child ? 1 : 0) || (!child && parent.child.length))
    throw refuse('该分类下有商品，不可删除')
  for (const each of goods)
    each.category_id = idsOf(each)
      .filter((id) => id !== String(category.id))
      .join()
  if (child) parent.child.splice(parent.child.indexOf(child), 1)
  else state.categories.splice(state.categories.indexOf(parent), 1)
  if (fields.sync !== '1') return
  // The online shops give it up, too.
  for (const product of merchant.channels.flatMap(({ id }) => productsOf(merchant, id)))
    if (product.category.at(-1) === category.name) product.category = [UNFILED.name]
}

/** The merchant's own categories in two levels. */
export default area(({ goods }) => {
  goods.post('/category/submit/', saveCategory)
  goods.post('/category/delete/', deleteCategory)
  goods.post('/category/parents/', (call) =>
    catalogueOf(call.merchant)
      .categories.filter((each) => isFree(call, each) && String(each.id) !== call.fields.filter_ids)
      .map(({ id, name }) => ({ parents: { id, name } })),
  )
  /** Names all of one level; what another phone has added meanwhile stays at the end. */
  goods.post('/category/sort/', ({ merchant, fields }) => {
    const ids = (fields.ids ?? '').split(',')
    const { categories } = catalogueOf(merchant)
    const isNamed = ({ id }: { id: number }) => ids.includes(String(id))
    const level: { id: number }[] = categories.some(isNamed)
      ? categories
      : found(
          categories.find(({ child }) => child.some(isNamed)),
          '分类不存在',
        ).child
    const placeOf = ({ id }: { id: number }) => ids.indexOf(String(id)) + 1 || ids.length + 1
    level.sort((one, other) => placeOf(one) - placeOf(other))
  })
})
