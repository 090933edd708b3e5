import { toRaw } from 'vue'
import type { Fields } from '@/api/HttpRequest'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsForm, GoodsSku, SaleTimes } from '@/types/goods'
import { hasFields, isDef, isEmptyArray, writeJson } from '@/utils/data'

type Values = Record<string, unknown>

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** Fields that hold an object with an entry for each sales platform. */
const perPlatform = ['propertys', 'source_cate_map', 'sale_propertys', 'act_price', 'act_quota']

/**
 * The service sends an empty object as an empty array, for a sales platform also as null. JSON drops named fields that
 * are added to an array. So empty values are replaced by those of a new goods item.
 */
function filled(field: string, value: unknown, blank: object) {
  if (!isObject(value) || !hasFields(value)) return blank
  if (Array.isArray(blank)) return value
  const isPerPlatform = perPlatform.includes(field)
  const missing = (key: string) => (blank as Values)[key] ?? (isPerPlatform ? {} : [])
  const entries = Object.entries(value).map(([key, entry]) => [
    key,
    isEmptyArray(entry) || (isPerPlatform && !isDef(entry)) ? missing(key) : entry,
  ])
  return Object.fromEntries(entries)
}

function fillSku(given: GoodsSku) {
  const sku = { ...given }
  for (const [field, blank] of Object.entries({ ..._skuTpl(), sale_propertys: {} }))
    if (isObject(blank)) sku[field] = filled(field, given[field], blank)
  return sku
}

/** Adapts a stored goods item to the form. */
export function fillForm(record: Partial<GoodsForm>): GoodsForm {
  const given = toRaw(record)
  const form = _formTpl()
  for (const [field, blank] of Object.entries(form))
    if (field in given)
      form[field] = isObject(blank) ? filled(field, given[field], blank) : given[field] || ''
  return {
    ...form,
    base_skus: writeJson(given.skus ?? []),
    skus: form.skus.map(fillSku),
    sale_time: Number(form.sale_time),
  }
}

/** Adapts stored sale times to the form. The service may send "-" for no period, and "" for no times. */
export function fillTimes(times?: Partial<SaleTimes> | ''): SaleTimes {
  const { days, times: periods } = times || {}
  const known = [periods ?? []].flat().filter((period) => period !== '-')
  return { ...times, days: days?.length ? days : _formTpl().times.days, times: known.length ? known : [''] }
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

/** Arrays of plain values are sent with commas between them, and an empty object as an empty text. */
function textOf(value: unknown) {
  if (!isObject(value)) return value ?? ''
  if (!hasFields(value)) return ''
  return Array.isArray(value) && !value.some(isObject) ? value : writeJson(value)
}

/** The request fields for saving a goods item. `more` adds fields, for example to publish it. */
export function fieldsToSend(form: GoodsForm, more: Fields = {}): Fields {
  const fields = Object.entries(toRaw(form)).map(([field, value]) => [
    field,
    jsonFields.includes(field) ? writeJson(value) : textOf(value),
  ])
  return { ...Object.fromEntries(fields), targets: '', ...more }
}
