import type { PropertyDefinition, PropertyEntry, PropertyMap, PropertyValue } from '@/types/goods'
import { filterByKey, listOf } from '@/utils/data'

/** What a goods or a SKU says for a platform's properties, by their id. */
export type Entries = PropertyMap[string]

const types = ['input', 'radio', 'checkbox']
/** Properties of other kinds can't be filled in here, so nobody can be asked for them either. */
export const canFill = ({ propertyType }: PropertyDefinition) => types.includes(propertyType)

export const isRequired = ({ is_required }: PropertyDefinition) => Number(is_required) === 1

const isFilled = (entry?: PropertyEntry) => !!entry?.propertyValues?.[0]?.propertyName

export const filledOnly = (entries: Entries) => filterByKey(entries, isFilled)

export const missingIn = (entries: Entries, definitions: PropertyDefinition[]) =>
  definitions.filter((each) => isRequired(each) && !isFilled(entries[each.propertyId]))

export function fill(
  entries: Entries,
  { propertyId, propertyName }: PropertyDefinition,
  values: PropertyValue[],
) {
  const own = entries[propertyId] ?? { propertyName, propertyId }
  entries[propertyId] = { ...own, propertyValues: values }
}

/** Names of the values that a property allows, by id. Lists of single choice may have other fields for the same. */
export const valueNames = (values: PropertyDefinition['propertyValues']): Record<string, string> =>
  Object.fromEntries(
    listOf(values).map(({ propertyId, value_id, propertyName, value }) => [
      propertyId || value_id || '',
      propertyName || value || '',
    ]),
  )
