import { catalogueOf, categoryIds, isHeadOffice, productsOf } from '../goods'
import { found, refuse } from '../reply'
import { UNFILED, type DemoCategory } from '../seed/goodsCatalogue'
import { area, type Call } from '../service'

/** The list that holds a category: that of the first level, or the subcategories of one. */
function levelWith({ merchant }: Call, isMeant: (each: DemoCategory) => boolean) {
  const { categories } = catalogueOf(merchant)
  const levels = [categories, ...categories.map(({ child }) => child)]
  return found(
    levels.find((level) => level.some(isMeant)),
    '分类不存在',
  )
}

/** Only the head office can change its own categories, and nobody can change `UNFILED`. */
const isFixed = (call: Call, { id, isOffice }: DemoCategory) =>
  id === UNFILED.id || (!!isOffice && !isHeadOffice(call))

/** Finds a category that may be changed, and the list that holds it. */
function changeable(call: Call, id?: string) {
  const isMeant = (each: DemoCategory) => String(each.id) === id
  const level = levelWith(call, isMeant)
  const category = level.find(isMeant)!
  const first = catalogueOf(call.merchant).categories.find(({ child }) => child === level) ?? category
  if (isFixed(call, first)) throw refuse('该分类不可修改')
  return { level, category, isFirst: first === category }
}

/** Creates a category, or changes the name and the parent of an existing one. */
function saveCategory(call: Call) {
  const state = catalogueOf(call.merchant)
  const { category_id, category_name: name = '', parent_id } = call.fields
  if (name.length < 2) throw refuse('分类名称至少2个字符')
  const above = parent_id ? changeable(call, parent_id) : undefined
  if (above && !above.isFirst) throw refuse('只能选择一级分类')
  const level = above?.category.child ?? state.categories
  if (level.some((each) => each.name === name && String(each.id) !== category_id))
    throw refuse('分类名称已存在')
  if (!category_id) return void level.push({ id: state.nextCategory++, name, child: [] })

  const { level: former, category } = changeable(call, category_id)
  if (former !== level) {
    if (category === above?.category) throw refuse('不能选择自己')
    if (category.child.length) throw refuse('请先移走该分类的二级分类')
    former.splice(former.indexOf(category), 1)
    level.push(category)
  }
  category.name = name
}

function deleteCategory(call: Call) {
  const { merchant, fields } = call
  const { level, category, isFirst } = changeable(call, fields.id)
  const id = String(category.id)
  const goods = catalogueOf(merchant).goods.filter((each) => categoryIds(each).includes(id))
  if (goods.length > (isFirst ? 0 : 1) || category.child.length) throw refuse('该分类下有商品，不可删除')
  for (const each of goods)
    each.category_id = categoryIds(each)
      .filter((other) => other !== id)
      .join()
  level.splice(level.indexOf(category), 1)
  if (fields.sync !== '1') return
  // Products in online shops lose the deleted category, too.
  for (const product of merchant.channels.flatMap((shop) => productsOf(merchant, shop.id)))
    if (product.category.at(-1) === category.name) product.category = [UNFILED.name]
}

/** The merchant's own categories in two levels. */
export default area(({ goods }) => {
  goods.post('/category/submit/', saveCategory)
  goods.post('/category/delete/', deleteCategory)
  goods.post('/category/parents/', (call) =>
    catalogueOf(call.merchant)
      .categories.filter((each) => !isFixed(call, each) && String(each.id) !== call.fields.filter_ids)
      .map(({ id, name }) => ({ parents: { id, name } })),
  )
  /** `ids` holds all categories of one level. One that another phone has added meanwhile goes to the end. */
  goods.post('/category/sort/', (call) => {
    const ids = (call.fields.ids ?? '').split(',')
    const level = levelWith(call, ({ id }) => ids.includes(String(id)))
    const placeOf = ({ id }: DemoCategory) => ids.indexOf(String(id)) + 1 || ids.length + 1
    level.sort((one, other) => placeOf(one) - placeOf(other))
  })
})
