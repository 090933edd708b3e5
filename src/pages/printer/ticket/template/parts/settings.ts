import { cleanNumber } from '@/components/kit/stepper'
import type { ModuleChild, ModuleProperties, TemplateModule } from '@/types/ticket'
import { listOf } from '@/utils/data'

type Property = keyof ModuleProperties

interface Option {
  label: string
  value: number
}

/** A row of the settings: with `options` it offers a choice, else a switch. */
interface Control {
  property: Property
  title: string
  tips?: string
  options?: Option[]
}

export interface Group {
  child: ModuleChild
  controls: Control[]
}

const options = (labels: Record<string, number>): Option[] =>
  Object.entries(labels).map(([label, value]) => ({ label, value }))

const sizes = options({ 大: 3, 中: 2, 小: 1 })
const colors = options({ 黑: 1, 红: 2 })
const sides = options({ 左: 1, 中: 2, 右: 3 })
const ranks = options({ 默认: 0, 价格: 1, 数量: 2 })
const weight: Control = { property: 'font_weight', title: '文字加粗' }

/** Lines that the merchant can switch off. */
const optionalLines = [
  'distance',
  'barcode',
  'velmora_barcode',
  'upc',
  'discounts',
  'delivery_fee',
  'goods_number',
  'goods_attr',
  'sku_code',
  'gift',
]

function controlsOf(type: string, { name, field, tips, properties }: ModuleChild, canColor: boolean) {
  const columns = properties.tpl?.option.map(({ key, value }) => ({ label: key, value }))
  const controls: Partial<Record<Property, Control | false>> = {
    font_size: { property: 'font_size', title: '文字大小', options: sizes },
    font_color: canColor && { property: 'font_color', title: '文字颜色', options: colors },
    font_weight: type !== 'goods' && weight,
    is_plaintext: { property: 'is_plaintext', title: `显示顾客完整${type === 'user' ? '地址' : '电话'}` },
    align: ['greeting', 'custom'].includes(field) && { property: 'align', title: '文字布局', options: sides },
    is_show: optionalLines.includes(field) && { property: 'is_show', title: name, tips },
    tpl: { property: 'tpl', title: name, options: columns },
    rank: { property: 'rank', title: '商品排序', options: ranks },
  }
  return (Object.keys(properties) as Property[]).flatMap((property) => controls[property] || [])
}

/** The settings of a module, line by line, in the service's order. `canColor`: the printers can print red. */
export function groupsOf({ type, child = {} }: TemplateModule, canColor: boolean): Group[] {
  const groups = Object.values(child).map((each) => ({
    child: each,
    controls: controlsOf(type, each, canColor),
  }))
  const { goods_list } = child
  // Goods have so many rows that "文字加粗" stands at the end, apart from the font size.
  if (type === 'goods' && goods_list && 'font_weight' in goods_list.properties) {
    groups.push({ child: goods_list, controls: [weight] })
  }
  return groups
}

export const hasText = ({ field, properties }: ModuleChild) =>
  field === 'qrcode' ||
  ('content' in properties &&
    !('print_ratio' in properties) &&
    (!('is_show' in properties) || !!properties.is_show))

export function isChosen({ properties }: ModuleChild, property: Property, value: number) {
  if (property === 'tpl') return listOf(properties.tpl?.value).some((code) => Number(code) === value)
  return Number(properties[property]) === value
}

/** Code of "只印原价" (only the original price): this column can't be combined with others. */
const ALONE = 1

/** The columns of the goods after the user has tapped one. */
export function toggleColumn(chosen: number[], code: number) {
  const codes = listOf(chosen).map(Number)
  if (codes.includes(code)) return codes.filter((each) => each !== code)
  return code === ALONE ? [ALONE] : [...codes.filter((each) => each !== ALONE), code]
}

/** Shows a line or leaves it out. Only one of the barcodes can be printed. */
export function showLine({ type, child = {} }: TemplateModule, field: string, isShown: boolean) {
  for (const each of Object.values(child)) {
    if (each.field === field) each.properties.is_show = isShown
    else if (type === 'barcode') each.properties.is_show = false
  }
}

/** The typed width of a picture: 1 to 100 percent, or an empty text if there is no digit. A point may follow. */
export const readRatio = (typed: string) =>
  cleanNumber(typed, true).replace(/\d+/, (digits) => String(Math.min(Math.max(Number(digits), 1), 100)))
