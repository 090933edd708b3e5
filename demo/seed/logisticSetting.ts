import type { ProviderSetting, SettingGroup, SettingItem, SettingOption } from '@/types/logisticSetting'
import type { Extra } from '@/types/delivery'
import type { TemplateField } from '@/types/logistic'

/** `orders`: by shop, how its courier companies are sorted. `settings`: by account. */
export const seedProviderSettings = () => ({
  orders: new Map<number, { mode: number; tags: string[] }>(),
  settings: new Map<string, ProviderSetting>(),
})

/** Extra services that can be booked for every order. */
const services: (SettingOption & { extra: Extra })[] = [
  { extra: 'direct', name: '专人直送', value: 2, tips: '骑手只送这一单，每单加价3元' },
  { extra: 'cake', name: '蛋糕专送', value: 3, tips: '用蛋糕箱平稳配送，每单加价2元' },
  { extra: 'insure', name: '保价', value: 4, tips: '物品丢损最高赔付500元' },
  { extra: 'special', name: '优质配送', value: 5, tips: '专职骑手优先接单' },
]
const fieldOf = (extra: Extra) => `extra_is_${extra}`

const goodsTypes: SettingOption[] = [
  {
    name: '蛋糕甜品',
    value: 1,
    tips: '优先安排有蛋糕箱的骑手',
    children: [
      {
        name: '蛋糕尺寸',
        field: 'cake_size',
        options: [
          { name: '8寸以内', value: 1 },
          { name: '8至12寸', value: 2 },
          { name: '12寸以上', value: 3 },
        ],
      },
    ],
  },
  { name: '餐饮美食', value: 2, tips: '使用保温箱配送' },
  { name: '鲜花绿植', value: 3, tips: '骑手会直立放置' },
  { name: '超市百货', value: 4, tips: '较重的商品放在下层' },
]
/** What each kind of business sends, if it isn't food. */
const goodsTypeOf: Record<string, number> = { dangao: 1, xianhua: 3, chaoshi: 4 }

interface Provider {
  /** The merchant's kind of business. */
  business?: string
  /** The extra services of its couriers. */
  extras: Extra[]
  /** The form that binds another account, if its number can be typed. */
  form?: TemplateField[]
  /** The 聚合送 wallet pays the couriers. */
  isJuhe: boolean
}

/** The settings that the client shows for a courier company. */
export function settingTemplate({ business = '', extras, form, isJuhe }: Provider): SettingGroup[] {
  const booked = services.filter(({ extra }) => extras.includes(extra))
  const service: SettingItem = {
    type: 'checkbox',
    field: 'service',
    label: '增值服务',
    tips: '发单时默认选中',
    value: 1,
    options: [
      { name: '普通配送', value: 1, tips: '由附近的骑手接单' },
      ...booked.map(({ extra, ...option }) => ({ ...option, field: fieldOf(extra) })),
    ],
  }
  return [
    {
      title: '基本设置',
      item: [
        { type: 'switch', field: 'status', label: '启用配送', tips: '关闭后，发单时不再出现该配送' },
        {
          type: 'select',
          field: 'arrival',
          label: '骑手到店后',
          value: 1,
          options: [
            { name: '电话联系门店', value: 1 },
            { name: '短信通知门店', value: 2 },
            { name: '不联系门店', value: 3 },
          ],
        },
        // The account decides this, so it is no row to tap.
        { type: 'text', field: '', content: `结算方式：${isJuhe ? '聚合送钱包' : '配送账号余额'}` },
      ],
    },
    {
      title: '配送服务',
      flag: 'logistic_service',
      item: [
        {
          type: 'select',
          field: 'goods_type',
          label: '物品类型',
          value: goodsTypeOf[business] ?? 2,
          options: goodsTypes,
          service_pkg: 'normal',
        },
        {
          type: 'multiSelect',
          field: 'rider_needs',
          label: '骑手要求',
          options: [
            { name: '保温箱', value: 1, tips: '冷热分开' },
            { name: '统一着装', value: 2, tips: '穿着配送平台的工作服' },
          ],
        },
        ...(booked.length ? [service] : []),
        { type: 'text', field: '', content: '修改后对新的配送单生效' },
      ],
    },
    ...(form ? [{ title: '绑定账号', type: 'form', show_field: 'account_no', item: form }] : []),
    { type: 'btns', item: [] },
  ]
}

/** Services that cost more: the client asks before one is switched on. */
export const dearServices = services
  .filter(({ extra }) => ['direct', 'cake'].includes(extra))
  .map(({ extra, name, tips }) => ({ field: fieldOf(extra), tip: `${name}：${tips}，确认开启？` }))
