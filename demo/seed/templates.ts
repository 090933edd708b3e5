/*
 * Holds one table of ticket modules and derives from it a default template for each type of
 * ticket. The types differ only in which modules are shown at first; order, ids and line
 * properties come from the shared table. Each template gets its own copy of the properties, so a
 * change to one can't reach another.
 */
import type { ModuleChild, ModuleProperties, TemplateModule } from '@/types/ticket'
import { orNone } from '../reply'

/**
 * Each value here must also be a key of left, or defaultTemplate throws when it looks up the
 * modules to leave out.
 */
export const ticketTypes = [
  { value: 'order', name: '顾客联' },
  { value: 'merchant', name: '商家联' },
  { value: 'houchu', name: '后厨联' },
  { value: 'part', name: '分单联' },
]

type Line = [name: string, properties: ModuleProperties, tips?: string]
/**
 * A module without lines, such as coupons, passes an empty record through orNone as its child.
 */
type Module = [type: string, name: string, lines?: Record<string, Line>]

const large = { font_size: 3, font_weight: 1 }
const small = { font_size: 1, font_weight: 0 }
/**
 * These two are put into the table as they are, not spread, so several lines share one object
 * until defaultTemplate clones it.
 */
const shown = { is_show: 1, is_setting: 1 }
const hidden = { is_show: 0, is_setting: 1 }

const columns = [
  { key: '只印原价', value: 1 },
  { key: '实付价', value: 2 },
  { key: '总数量', value: 3 },
  { key: '总金额', value: 4 },
]

/** The modules of a ticket, in the order in which they are printed. */
const modules: Module[] = [
  ['logo', '店铺标志', { logo: ['店铺标志', { content: '', print_ratio: 40 }] }],
  ['no', '流水号', { order_no: ['流水号', { ...large, font_color: 1 }] }],
  ['channel', '渠道名', { channel_name: ['渠道名', { font_size: 2, font_weight: 1 }] }],
  ['coupons', '联名'],
  ['greeting', '欢迎语', { greeting: ['欢迎光临，祝您用餐愉快', { ...small, align: 2, content: '' }] }],
  ['delivery', '送达时间', { delivery_time: ['送达时间', { ...large, font_color: 1 }] }],
  ['remark', '备注', { user_remark: ['顾客备注', { ...large, font_color: 2 }] }],
  ['internal', '内部备注', { internal_remark: ['内部备注', { ...small }] }],
  [
    'barcode',
    '条形码',
    {
      barcode: ['平台订单条形码', { is_show: 1 }, '骑手和平台客服用它查找订单'],
      velmora_barcode: ['维墨订单条形码', { is_show: 0 }, '在维墨里扫码拣货'],
    },
  ],
  [
    'goods',
    '商品',
    {
      goods_list: ['打印内容', { font_size: 2, tpl: { value: [2, 3, 4], option: columns }, font_weight: 1 }],
      goods_sort: ['商品排序', { rank: 0 }],
      show_goods: ['商品', { is_show: 1 }],
      goods_number: ['商品序号', { is_show: 0 }],
      goods_weight: ['商品重量', hidden],
      goods_attr: ['商品属性', { is_show: 1 }],
      upc: ['UPC码', { is_show: 0 }],
      sku_code: ['商品货号', hidden],
      gift: ['赠品', shown],
      discounts: ['优惠明细', { is_show: 1 }],
      delivery_fee: ['餐盒费、配送费', { is_show: 1 }],
    },
  ],
  ['cost', '原价', { origin_price: ['原价', { ...small }] }],
  ['paid', '实付价', { amount_paid: ['实付价', { ...large, font_color: 1 }] }],
  [
    'user',
    '顾客信息',
    {
      user_info: ['顾客信息', { font_size: 2, font_color: 1, font_weight: 1, is_plaintext: 1 }],
      distance: ['配送距离', { is_show: 0 }],
    },
  ],
  ['mobile', '顾客电话', { mobile_info: ['顾客电话', { font_size: 2, font_weight: 0, is_plaintext: 0 }] }],
  ['time', '编号时间', { order_time: ['编号时间', { font_size: 1 }] }],
  ['custom', '自定义', { custom: ['自定义内容', { content: '', font_size: 1, align: 1 }] }],
  ['picture', '图片', { picture: ['图片', { content: '', print_ratio: 60 }] }],
  ['qrcode', '二维码', { qrcode: ['二维码', { content: '', is_show: 1 }] }],
  ['invoice', '发票'],
  ['newline', '换行'],
  ['tag', '顾客标签'],
  ['end', '结尾符', { end: ['结尾符', { font_size: 1 }] }],
]

/**
 * Every type of ticket starts without these. The names must match the module types in the table
 * exactly: a misspelt one has no effect, and its module is shown.
 */
const added = ['logo', 'greeting', 'internal', 'custom', 'picture', 'qrcode', 'invoice', 'newline']
/** The modules that each kind of ticket leaves out until the merchant adds them. */
const left: Record<string, string[]> = {
  order: added,
  merchant: added,
  houchu: [...added, 'cost', 'paid', 'user', 'mobile', 'barcode'],
  part: [...added, 'cost', 'paid', 'user', 'mobile', 'barcode', 'delivery'],
}
/**
 * These get is_setting 0 and appear in none of the lists of modules left out, so every ticket
 * starts with them shown. Keep them out of those lists.
 */
const needed = ['no', 'goods', 'end']

/**
 * Position in the table sets both sort and module_id, so a module inserted in the middle renumbers
 * those after it. The module cost, at index 10, gets sort 11 and module_id 710 on every ticket,
 * but is_show is 1 for order and 0 for houchu. The properties are cloned because the table reuses
 * objects such as hidden and columns, and all four templates are built from it.
 */
export function defaultTemplate(ticket: string): TemplateModule[] {
  return modules.map(([type, name, lines = {}], index) => ({
    type,
    name,
    is_show: left[ticket]!.includes(type) ? 0 : 1,
    is_setting: needed.includes(type) ? 0 : 1,
    sort: index + 1,
    // An id that only the service uses: the client doesn't know it.
    module_id: 700 + index,
    child: orNone(
      Object.fromEntries(
        Object.entries(lines).map(([field, [label, properties, tips]]): [string, ModuleChild] => [
          field,
          structuredClone({ name: label, field, ...(tips && { tips }), properties }),
        ]),
      ),
    ),
  }))
}

/** The merchant's ticket templates, by type of ticket. */
export const seedTemplates = () =>
  Object.fromEntries(ticketTypes.map(({ value }) => [value, defaultTemplate(value)]))
