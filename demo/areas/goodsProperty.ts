import { found } from '../reply'
import {
  materials,
  platformCategories,
  platformProperties,
  searchedValues,
  type DemoPlatformCategory,
} from '../seed/goodsProperty'
import { area } from '../service'

/** A search finds at most so many values. */
const MOST = 50

const categoryWith = (id?: string, rows = platformCategories): DemoPlatformCategory | undefined =>
  rows.find((each) => String(each.id) === id) ??
  rows.map(({ children }) => categoryWith(id, children)).find(Boolean)

const bare = ({ id, name }: DemoPlatformCategory) => ({ id, name })

/** Categories of the sales platforms, and the properties that each platform asks for. */
export default area(({ goods: service }) => {
  service.post('/goods/tags/', ({ fields: { tag, depth, parentId } }) => {
    if (tag !== 'ebai') return platformCategories
    return (depth ? found(categoryWith(parentId), '类目不存在').children : platformCategories).map(bare)
  })
  service.post('/goods/tagProperty/', ({ fields: { tag = '', id } }) => {
    found(categoryWith(id), '类目不存在')
    const [general_attrs, sale_attrs] = platformProperties[tag] ?? platformProperties.other!
    return { general_attrs, sale_attrs }
  })
  service.post('/product/gwPropertyList/', ({ fields: { keyword = '', attrId = '' } }) => {
    const { name, values } = found(searchedValues.get(attrId), '属性不存在')
    // The client searches for the property's own name to get the most common values.
    const hits = keyword === name ? values : values.filter((each) => each.name.includes(keyword))
    return { data: hits.slice(0, MOST).map((each) => ({ value_id: each.id, value: each.name })) }
  })
  service.post('/goods/getElemeMaterials/', ({ fields: { keyword = '' } }) =>
    materials.filter(({ propertyName }) => propertyName.includes(keyword)).slice(0, MOST),
  )
})
