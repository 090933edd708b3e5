import type { GoodsForm, GoodsSku } from '@/types/goods'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type { Random } from '../random'
import { dayFromNow } from '../time'
import type { Merchant } from '../world'
import { goodsOf, goodsPicture, priceOf, type GoodsSeed } from './goods'

/** A goods of the catalogue as the service keeps it. */
export interface DemoGoods extends GoodsForm {
  id: number
  name: string
  skus: (GoodsSku & { id: number })[]
  sale_status: number
  /** "-5": imported from an online shop and not confirmed yet. */
  status: string
  isIgnored: boolean
  /** State of its new price: "1" in review, "3" refused, "4" not sent for review yet, empty: there is none. */
  price_status: string
  /** Online shops that sell it. */
  shops: Set<number>
  /** When staff created it, in Unix seconds. */
  since?: number
}

/** A goods as an online shop sells it. */
export interface DemoProduct {
  id: number
  /** The product's id on the platform. */
  source_id: string
  name: string
  thumb: string
  /** Yuan. */
  price: string
  stock: number
  sale_status: number
  /** The id of its goods in the catalogue; 0: none. */
  relate_id: number
  /** The goods as which the shop's list has it. It may have been merged, deleted or imported anew since. */
  listed: number
  /** The platform's category, and the one below it. */
  category: string[]
}

export interface DemoCategory {
  id: number
  name: string
  /** Subcategories, which have none of their own. */
  child: DemoCategory[]
  /** Only the head office changes it. */
  isOffice?: boolean
}

/** Holds the goods without a category. */
export const UNFILED: DemoCategory = { id: 9999, name: '未分类', child: [] }

/** A group of online shops (分组) that staff look after together. */
export interface DemoShopGroup {
  id: number
  name: string
  /** "1": all shops of the platforms in `tags`; "2": the shops in `channels`. */
  type: string
  tags: string[]
  channels: number[]
  /** The main group, which holds all shops and can't be changed. */
  isMain?: boolean
}

interface Shelf {
  name: string
  /** Its subcategories, each with words that the names of its goods contain. Other goods lie in the category itself. */
  child?: Record<string, string>
  drawing: GoodsSeed['drawing']
  yuan: number
  tastes: string
  things: string
  kinds?: string
}

const fruits = '草莓 芒果 蓝莓 抹茶 巧克力 海盐焦糖 白桃 榛子 开心果 红丝绒'

const bakery: Shelf[] = [
  {
    name: '生日蛋糕',
    child: {
      儿童蛋糕: '云朵 千层 数字 城堡',
      祝寿蛋糕: '双层 黑森林',
      情侣蛋糕: '花环 星空 裸蛋糕',
      卡通蛋糕: '小熊',
      慕斯蛋糕: '慕斯',
    },
    drawing: 'cake',
    yuan: 158,
    tastes: fruits,
    things: '云朵蛋糕 千层蛋糕 慕斯蛋糕 裸蛋糕 双层蛋糕 数字蛋糕 城堡蛋糕 花环蛋糕 小熊蛋糕 星空蛋糕',
    kinds: '6寸 8寸 10寸',
  },
  {
    name: '下午茶',
    child: { 切块蛋糕: '瑞士卷 布朗尼 提拉米苏 巴斯克', 泡芙与挞: '泡芙 挞', 曲奇饼干: '曲奇 马卡龙' },
    drawing: 'cake',
    yuan: 28,
    tastes: fruits,
    things: '瑞士卷 泡芙 蛋挞 玛德琳 费南雪 曲奇 布朗尼 提拉米苏杯 半熟芝士 可丽露 司康 马卡龙',
    kinds: '单只 四只装',
  },
  {
    name: '面包与欧包（每日现烤）',
    drawing: 'bread',
    yuan: 16,
    tastes: `原味 全麦 黑麦 核桃 蔓越莓 南瓜 紫薯 肉松 蒜香 芝士 培根 香葱 红豆 奶酥 椰蓉 ${fruits}`,
    things:
      '可颂 贝果 吐司 欧包 法棍 餐包 恰巴塔 软欧 甜甜圈 菠萝包 毛毛虫 碱水结 夏巴塔 佛卡夏 布里欧修 史多伦 ' +
      '牛角包 手撕包 奶油包 三明治 热狗包 汉堡胚 辫子包 罗宋包 古早面包 冰面包 盐面包 芝士条 面包干 小餐包 ' +
      '佛手包 海星包 胡萝卜包 帕尼尼 口袋包 螺旋包 雪山包 花环包 火山包 毛巾卷',
  },
  {
    name: '饮品',
    child: { 咖啡: '拿铁 冷萃', 果茶: '果茶 气泡水 冰沙 杨枝甘露', 牛乳: '牛乳 奶昔 可可' },
    drawing: 'cup',
    yuan: 19,
    tastes: fruits,
    things: '拿铁 冷萃 果茶 气泡水 奶昔 牛乳茶 冰沙 热可可',
    kinds: '热 少冰 去冰',
  },
  {
    name: '节日礼盒',
    drawing: 'cake',
    yuan: 128,
    tastes: '【中秋限定】 【新年】 【情人节】 【教师节】',
    things: '白桃乌龙冰皮点心礼盒，含手提袋、手写贺卡和两只冰袋，需提前一天预订 曲奇礼盒 糖果礼盒',
    kinds: '8枚 12枚',
  },
  {
    name: '烘焙原料与工具',
    drawing: 'bread',
    yuan: 22,
    tastes: `低筋 高筋 全麦 无盐 淡味 进口 有机 冷冻 速溶 耐烤 ${fruits}`,
    things:
      '面粉 黄油 奶油 奶酪 酵母 糖粉 巧克力豆 果酱 果泥 可可粉 杏仁粉 椰蓉 模具 裱花嘴 油纸 包装盒 丝带 蜡烛 底托 贴纸 ' +
      '刮刀 量杯 打蛋器 温度计 转台 面包刀 发酵篮 烤盘 硅胶垫 冰袋',
  },
  {
    name: '糖果巧克力',
    drawing: 'cake',
    yuan: 36,
    tastes: fruits,
    things:
      '生巧 太妃糖 软糖 棒棒糖 牛轧糖 酒心巧克力 巧克力排块 松露巧克力 果仁糖 棉花糖 麦芽糖 跳跳糖 夹心糖 雪花酥 ' +
      '脆片 巧克力币 薄荷糖 花生酥 芝麻糖 水果硬糖',
  },
  { name: '待整理', drawing: 'cake', yuan: 1, tastes: '', things: '' },
]

const colours = '粉色 红色 白色 香槟色 紫色 黄色 橙色 蓝色'

const florist: Shelf[] = [
  {
    name: '鲜花花束',
    child: {
      玫瑰: '玫瑰',
      百合: '百合',
      向日葵: '向日葵',
      康乃馨: '康乃馨',
      其他鲜花: '郁金香 桔梗 满天星 绣球花束 套餐',
    },
    drawing: 'bouquet',
    yuan: 138,
    tastes: colours,
    things: '玫瑰花束 百合花束 向日葵花束 康乃馨花束 郁金香花束 洋桔梗花束 满天星花束 绣球花束',
    kinds: '11枝 19枝 33枝',
  },
  {
    name: '花篮花盒',
    child: { 花篮: '花篮', 花盒: '花盒 礼盒 抱抱桶', 场地用花: '桌花 胸花' },
    drawing: 'bouquet',
    yuan: 268,
    tastes: colours,
    things: '开业花篮 抱抱桶 永生花礼盒 手提花篮 桌花 胸花',
    kinds: '标准 豪华',
  },
  {
    name: '绿植盆栽',
    drawing: 'bouquet',
    yuan: 58,
    tastes: '小盆 中盆 大盆',
    things: '龟背竹 蝴蝶兰 多肉 发财树',
  },
]

const words = (text: string) => text.split(' ').filter(Boolean)

const emptyRecord = { ..._formTpl(), sale_status: 1, status: '1', isIgnored: false, price_status: '' }

export const newGoods = (own: Partial<DemoGoods> & Pick<DemoGoods, 'id' | 'name' | 'skus'>): DemoGoods => ({
  ...structuredClone(emptyRecord),
  shops: new Set<number>(),
  ...own,
})

/** The id of a goods' first SKU: each goods has room for a thousand. */
export const firstSku = (goodsId: number) => goodsId * 1000

export const newSku = (
  id: number,
  name: string,
  yuan: number,
  own: Partial<GoodsSku> = {},
): DemoGoods['skus'][number] => ({
  ..._skuTpl(),
  name,
  price: yuan.toFixed(2),
  origin_price: yuan.toFixed(2),
  stock: 99,
  weight: 500,
  weight_unit: '克',
  ...own,
  id,
})

/** Further fields of a SKU that is cheaper on one platform for a while. */
const activityOf = (id: number, yuan: number): Partial<GoodsSku> => ({
  act_price: { ..._skuTpl().act_price, swiftbuy: { price: (yuan * 0.8).toFixed(2), isPc: '' } },
  act_quota: { ..._skuTpl().act_quota, swiftbuy: { order: '2' } },
  act_source_id: { swiftbuy: [`55${id}`] },
  act_stime: `${dayFromNow(-10)} 00:00:00`,
  act_etime: `${dayFromNow(50)} 23:59:59`,
})

/** The subcategory for a goods with this name; none if it lies in the category itself. */
const childFor = (name: string, { child = {} }: Shelf, category: DemoCategory) =>
  category.child[Object.values(child).findIndex((text) => words(text).some((word) => name.includes(word)))]

/** Ids of goods stay below those of the online shops' products: some calls take both. */
const FIRST_ID = 100_001
export const FIRST_PRODUCT_ID = 9_000_001

/** The merchant's catalogue, with what each online shop sells of it. */
export function seedCatalogue(merchant: Merchant, random: Random) {
  const categories: DemoCategory[] = []
  const goods: DemoGoods[] = []
  let nextId = FIRST_ID
  let nextCategory = 1
  const shelves = !merchant.shops.length ? [] : merchant.info.category === 'xianhua' ? florist : bakery

  for (const shelf of shelves) {
    const { name, child = {}, drawing, yuan, tastes, things, kinds = '' } = shelf
    const category = {
      id: nextCategory++,
      name,
      child: Object.keys(child).map((each) => ({ id: nextCategory++, name: each, child: [] })),
      isOffice: name === '节日礼盒',
    }
    categories.push(category)
    const names = words(things).flatMap((thing) => words(tastes).map((taste) => taste + thing))
    for (const [at, full] of names.entries()) {
      const id = nextId++
      const price = yuan + random.int(0, 12)
      const picture = at % 23 === 11 ? '' : goodsPicture({ id, drawing })
      goods.push(
        newGoods({
          id,
          name: full,
          thumb: picture,
          photos: picture ? [{ url: picture }] : [],
          category_id: String((childFor(full, shelf, category) ?? category).id),
          sale_status: at % 17 === 5 ? 0 : 1,
          status: at % 41 === 7 ? '-5' : '1',
          sell_out: at % 29 === 3 ? 1 : 0,
          skus: (kinds ? words(kinds) : ['']).map((kind, size) =>
            newSku(firstSku(id) + size, kind, price + size * Math.ceil(yuan / 3), {
              code: `QH${id}`,
              upc: `690${String(id).padStart(9, '0')}${size}`,
              ...(at % 10 === 0 && size === 0 && activityOf(id, price)),
            }),
          ),
        }),
      )
    }
  }

  categories.push({ ...UNFILED })

  /** The subcategory for a goods among the categories whose goods have this drawing, otherwise the first of these. */
  const placeOf = ({ name, drawing }: GoodsSeed) => {
    const fitting = shelves.flatMap((shelf, at) =>
      shelf.drawing === drawing ? { shelf, category: categories[at]! } : [],
    )
    const child = fitting.map(({ shelf, category }) => childFor(name, shelf, category)).find(Boolean)
    return String((child ?? fitting[0]!.category).id)
  }
  // Goods that occur in orders stand at the top. Some are there once more, as imported from a platform.
  for (const own of shelves.length ? goodsOf(merchant) : []) {
    const thumb = goodsPicture(own)
    const record = { thumb, photos: [{ url: thumb }], category_id: placeOf(own) }
    const skus = (id: number) =>
      (own.sku ?? ['']).map((kind, size) => newSku(firstSku(id) + size, kind, priceOf(own.price, size) / 100))
    goods.unshift(newGoods({ id: own.id, name: own.name, ...record, skus: skus(own.id) }))
    if (own.id % 3) continue
    const id = nextId++
    goods.push(newGoods({ id, name: `${own.name}（外卖专享）`, ...record, status: '-5', skus: skus(id) }))
  }

  const state = {
    categories,
    /** In the order in which they are listed. */
    goods,
    /** Deleted goods: running tasks may still name them. */
    deleted: [] as DemoGoods[],
    /** The products of each online shop, by its id. They are made when they are first needed. */
    products: new Map<number, DemoProduct[]>(),
    /** The id of the first goods that staff create. */
    firstMade: nextId,
    nextId,
    nextCategory,
    nextProduct: FIRST_PRODUCT_ID,
    /** Former prices by SKU id, the oldest first, each with the time when it ended. */
    formerPrices: new Map<number, { price: GoodsSku['price']; until: number }[]>(),
    /** What happened to each goods, by its id. */
    log: new Map<number, { account_mobile: string; status_name: string; time: string }[]>(),
    /** Groups of online shops; each account works in one of them. */
    groups: seedGroups(merchant),
    nextGroup: 10,
    groupOf: new Map<string, number>(),
  }

  for (const { id, tag } of merchant.channels) {
    for (const each of goods) if (isSoldIn(each, tag, id)) each.shops.add(id)
  }
  return state
}

/** No online shop sells everything: each lacks about every fifth goods, and most also lack those with a single SKU. */
function isSoldIn({ id, status, skus }: DemoGoods, tag: string, shop: number) {
  if (status === '-5') return false
  if (id < FIRST_ID) return true
  if (skus.length === 1 && shop % 10_000 >= 200) return false
  return (id + tag.length) % 5 > 0
}

function seedGroups({ info, channels }: Merchant): DemoShopGroup[] {
  if (info.id !== '1001') return []
  const choose = (shops: Merchant['channels']) => ({
    type: '2',
    tags: [...new Set(shops.map(({ tag }) => tag))],
    channels: shops.map(({ id }) => id),
  })
  return [
    { id: 1, name: '全部门店', type: '1', tags: [], channels: [], isMain: true },
    { id: 2, name: '西湖商圈', ...choose(channels.filter(({ shop_id }) => shop_id < 303)) },
    { id: 3, name: '新店（柯桥、丰潭路与线上旗舰店联合运营组）', ...choose(channels.slice(-4)) },
  ]
}
