import type { PropertyDefinition, PropertyEntry, PropertyMap, PropertyValue } from '@/types/goods'
import { filterByKey, listOf } from '@/utils/data'

/** The values of a goods item or SKU for the properties of a sales platform, by property id. */
export type Entries = PropertyMap[string]

const types = ['input', 'radio', 'checkbox']
/** Properties of other types can't be filled in here, so they can't be required either. */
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

/** The names of a property's values, by id. Single-choice lists may use `value_id` and `value` instead. */
export const valueNames = (values: PropertyDefinition['propertyValues']): Record<string, string> =>
  Object.fromEntries(
    listOf(values).map(({ propertyId, value_id, propertyName, value }) => [
      propertyId || value_id || '',
      propertyName || value || '',
    ]),
  )
