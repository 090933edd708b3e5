import type { Merchant } from '../world'
import { goodsOf, goodsPicture, priceOf } from './goods'
import { firstSku } from './goodsCatalogue'

/** A goods of an online shop, with its print zone and print plan. */
export interface ChannelGoods {
  id: number
  /** The platform's own id. */
  source_id: string
  /** Ends with its `kind`, if it has one. */
  name: string
  /** Tells it from the goods that are otherwise called the same. */
  kind: string
  code: string
  thumb: string
  /** What it is in the merchant's catalogue. */
  own?: {
    goods: number
    /** 0: the catalogue doesn't have this kind, which costs `extra` fen more than the goods there. */
    sku: number
    extra: number
    /** The goods' name there, after which it is called here. */
    name: string
  }
  category: string
  /** Fen. */
  price: number
  /** Id of its print zone; 0: none. */
  zone: number
  /** Id of its print plan; 0: none. */
  plan: number
}

/** By category: the goods, with the price of the first of their `kinds` in yuan. */
type Menu = Record<string, { goods: Record<string, number>; kinds: string[] }>

const bakery: Menu = {
  生日蛋糕: {
    goods: {
      草莓云朵奶油蛋糕: 168,
      芒果千层蛋糕: 138,
      黑森林生日蛋糕: 238,
      '小熊数字蛋糕（可定制祝福语）': 298,
    },
    kinds: ['6寸', '8寸', '10寸双层'],
  },
  下午茶: {
    goods: { 巴斯克芝士蛋糕: 98, 抹茶红豆瑞士卷: 36, 提拉米苏: 32, 北海道牛乳半熟芝士: 42 },
    kinds: ['单人份', '双人份', '四只礼盒'],
  },
  '面包与欧包（每日现烤）': {
    goods: { 海盐可颂: 15, 全麦核桃欧包: 22, 蒜香法棍: 18, 肉松小贝: 6.5, 葡式蛋挞: 6 },
    kinds: ['单只', '4只装', '6只装'],
  },
  饮品: {
    goods: { 桂花拿铁: 19, 冷萃咖啡: 18, 杨枝甘露: 24, 香水柠檬茶: 16 },
    kinds: ['热', '少冰', '去冰'],
  },
  节日礼盒: {
    goods: {
      '【中秋限定】白桃乌龙冰皮月饼礼盒，含手提袋、手写贺卡和两只冰袋，需提前一天预订': 128,
      曲奇礼盒: 88,
    },
    kinds: ['8枚', '12枚'],
  },
  蜡烛餐具: { goods: { 数字蜡烛: 3, 生日帽: 2, 一次性餐盘刀叉: 5 }, kinds: ['1份', '5份'] },
}

const florist: Menu = {
  玫瑰: {
    goods: { 粉雾玫瑰花束: 169, 卡罗拉红玫瑰: 139, 白雪山玫瑰: 149, 香槟玫瑰: 159 },
    kinds: ['11枝', '19枝', '33枝', '99枝'],
  },
  节日花束: {
    goods: {
      向日葵毕业花束: 128,
      康乃馨感恩花束: 139,
      白郁金香花束: 218,
      '满天星与尤加利叶混搭花束（颜色随机，可留言指定）': 99,
    },
    kinds: ['小束', '标准', '豪华'],
  },
  花篮花盒: {
    goods: { 开业大吉花篮: 398, 无尽夏绣球花盒: 158, 永生花礼盒: 268 },
    kinds: ['1.2米', '1.5米', '一对'],
  },
  居家鲜花: {
    goods: { 香水百合: 88, 洋桔梗: 36, 银柳: 30, 居家鲜花周套餐: 199 },
    kinds: ['3枝', '6枝', '10枝'],
  },
  绿植盆栽: { goods: { 多肉拼盘: 45, 龟背竹: 68, 蝴蝶兰: 128 }, kinds: ['小盆', '大盆'] },
  包装配件: { goods: { 手写贺卡: 3, 丝带: 2, 保鲜营养液: 5 }, kinds: ['1份', '5份'] },
}

const zones = ['冷藏柜', '常温架', '打包台', '二楼仓库最里面靠窗的常温货架', '收银台旁']

const menus: Record<string, Menu> = { dangao: bakery, xianhua: florist }

/** Packs cost by the piece. */
function kindPrice(price: number, kind: string, size: number) {
  const pieces = Number(/^(\d+)(份|只装)/.exec(kind)?.[1])
  return pieces ? price * pieces : priceOf(price, size)
}

const rowsOf = (menu: Menu) =>
  Object.entries(menu).flatMap(([category, { goods, kinds }], at) =>
    Object.entries(goods).flatMap(([name, yuan]) =>
      kinds.map((kind, size) => ({
        name: `${name} ${kind}`,
        kind,
        category,
        price: kindPrice(yuan * 100, kind, size),
        at,
      })),
    ),
  )

/** Other kinds of business have one short menu, online and in their orders. */
const shortRows = (merchant: Merchant) =>
  goodsOf(merchant).flatMap(({ name, price, sku = ['标准'] }) =>
    sku.map((kind, size) => ({
      name: `${name} ${kind}`,
      kind,
      category: '热销',
      price: priceOf(price, size),
      at: 0,
    })),
  )

/** A drawing for goods that aren't in the catalogue; none for accessories. */
function drawingOf({ category, id }: Pick<ChannelGoods, 'category' | 'id'>) {
  if (/配件|餐具/.test(category)) return ''
  const drawing = /饮/.test(category)
    ? 'cup'
    : /包/.test(category)
      ? 'bread'
      : /花|玫瑰|绿植/.test(category)
        ? 'bouquet'
        : 'cake'
  return goodsPicture({ id, drawing })
}

/** Finds goods of the shop among those that the merchant's catalogue has from the beginning. */
function ownIn(
  merchant: Merchant,
  { name, kind, price: cost }: Pick<ChannelGoods, 'name' | 'kind' | 'price'>,
) {
  const goods = goodsOf(merchant).find((each) => each.name.startsWith(name.replace(/ .*?$/, '')))
  if (!goods) return
  const { id, price, sku = [] } = goods
  const at = sku.indexOf(kind)
  return {
    thumb: goodsPicture(goods),
    own: { goods: id, sku: at < 0 ? 0 : firstSku(id) + at, extra: cost - price, name: goods.name },
  }
}

/** What an online shop sells, in the order in which its goods are printed. */
export function shopGoods(merchant: Merchant, id: number) {
  const menu = menus[merchant.info.category ?? '']
  const rows = menu ? rowsOf(menu) : shortRows(merchant)
  return rows.map(({ at, ...own }, index): ChannelGoods => {
    const goods = { ...own, id: id * 100 + index }
    return {
      ...goods,
      code: `QH${goods.id}`,
      source_id: `7${id}${String(index).padStart(3, '0')}`,
      thumb: drawingOf(goods),
      ...ownIn(merchant, goods),
      zone: at < 2 && index % 3 ? at + 1 : 0,
      plan: at === 3 ? 12 : at === 0 && index % 2 ? 11 : 0,
    }
  })
}

/** The goods of all online shops, and the zones and plans into which the merchant sorts them for printing. */
export function seedChannelGoods(merchant: Merchant) {
  return {
    /** By the id of the online shop. */
    shops: new Map(merchant.channels.map(({ id }) => [id, shopGoods(merchant, id)])),
    ...seedSorting(merchant),
    nextId: 101,
  }
}

function seedSorting({ shops: [printer] }: Merchant) {
  if (!printer) return { zones: [], plans: [] }
  const ctime = '2026-03-01 09:00:00'
  const plan = { type: 1, printer_id: printer.id * 10 + 1, print_merge: 0, ctime }
  return {
    /** In the order that the merchant has chosen. */
    zones: zones.map((name, index) => ({ id: index + 1, name, ctime })),
    plans: [
      { ...plan, id: 11, title: '一楼操作间', sort: 1 },
      { ...plan, id: 12, title: '二楼操作间', type: 2, sort: 2 },
    ],
  }
}
