import { toRaw } from 'vue'
import type { Fields } from '@/api/HttpRequest'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsForm, GoodsSku } from '@/types/goods'
import { deepClone, hasFields, isEmptyArray } from '@/utils/data'

type Values = Record<string, unknown>

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** Records that hold a record for each platform. */
const perPlatform = ['propertys', 'source_cate_map', 'sale_propertys', 'act_price', 'act_quota']

/**
 * The service writes an empty record as an empty list, and JSON drops whatever is put into such a list under a name. So
 * what is empty gives way to what a new goods has there.
 */
function recordFrom(field: string, value: unknown, makeBlank: () => object) {
  if (!isObject(value) || !hasFields(value)) return makeBlank()
  if (!Object.values(value).some(isEmptyArray)) return value
  const blank = makeBlank() as Values
  const entries = Object.entries(value).map(([key, entry]) => {
    if (!isEmptyArray(entry)) return [key, entry]
    return [key, blank[key] ?? (perPlatform.includes(field) ? {} : entry)]
  })
  return Object.fromEntries(entries)
}

function valueFrom(field: string, value: unknown, blank: unknown) {
  if (!isObject(blank)) return value || ''
  if (Array.isArray(blank)) return isObject(value) && hasFields(value) ? value : blank
  return recordFrom(field, value, () => blank)
}

const skuRecords = Object.entries({ ..._skuTpl(), sale_propertys: {} }).filter(
  (entry): entry is [string, object] => isObject(entry[1]),
)

/** A goods can have hundreds of them: blanks are copied only where they are needed. */
function fillSku(given: GoodsSku) {
  const sku = { ...given }
  for (const [field, blank] of skuRecords)
    sku[field] = recordFrom(field, given[field], () => deepClone(blank))
  return sku
}

/** What the form shows of a stored goods. */
export function fillForm(record: Partial<GoodsForm>): GoodsForm {
  const given = toRaw(record)
  const blank = _formTpl()
  const known = Object.entries(blank).filter(([field]) => field in given)
  const form = Object.assign(
    blank,
    Object.fromEntries(known.map(([field, own]) => [field, valueFrom(field, given[field], own)])),
  )
  return {
    ...form,
    base_skus: JSON.stringify(given.skus ?? []),
    skus: form.skus.map(fillSku),
    sale_time: Number(form.sale_time),
  }
}

/** Fields that the service reads as JSON, also when they are empty. */
const jsonFields = [
  'tag_id',
  'channels',
  'category_list',
  'skus',
  'propertys',
  'photos',
  'times',
  'source_cate_map',
]

/** Lists of plain values go with commas between them; an empty record is an empty text. */
function textOf(value: unknown) {
  if (!isObject(value)) return value ?? ''
  if (!hasFields(value)) return ''
  return Array.isArray(value) && !value.some(isObject) ? value : JSON.stringify(value)
}

/** The request that stores a goods; `more` says what else is to become of it. */
export function fieldsToSend(form: GoodsForm, more: Fields = {}): Fields {
  const fields = Object.entries(toRaw(form)).map(([field, value]) => [
    field,
    jsonFields.includes(field) ? JSON.stringify(value) : textOf(value),
  ])
  return { ...Object.fromEntries(fields), targets: '', ...more }
}
