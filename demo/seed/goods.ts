import type { Merchant } from '../world'

/** A goods that a merchant sells. */
export interface GoodsSeed {
  id: number
  name: string
  /** Fen. */
  price: number
  /** The drawing on its picture. */
  drawing: 'cake' | 'bread' | 'cup' | 'bouquet' | 'bowl' | 'roll'
  sku?: string[]
}

type Row = [name: string, yuan: number, drawing: GoodsSeed['drawing'], sku?: string]

const bakeryGoods = list(5001, [
  ['草莓云朵奶油蛋糕', 168, 'cake', '6寸 8寸'],
  ['芒果千层蛋糕', 138, 'cake', '6寸 8寸'],
  ['巴斯克芝士蛋糕', 98, 'cake'],
  ['黑森林生日蛋糕', 238, 'cake', '6寸 8寸'],
  ['小熊数字蛋糕（可定制祝福语）', 298, 'cake', '6寸 8寸'],
  ['抹茶红豆瑞士卷', 36, 'cake'],
  ['海盐可颂', 15, 'bread'],
  ['全麦核桃欧包', 22, 'bread'],
  ['肉松小贝（4只装）', 26, 'bread'],
  ['葡式蛋挞（6只装）', 36, 'bread'],
  ['蒜香法棍', 18, 'bread'],
  ['桂花拿铁', 19, 'cup', '热 少冰 去冰'],
  ['冷萃咖啡', 18, 'cup'],
  ['杨枝甘露', 24, 'cup', '标准糖 少糖'],
])

const floristGoods = list(6001, [
  ['粉雾玫瑰花束 11枝', 169, 'bouquet'],
  ['向日葵毕业花束', 128, 'bouquet'],
  ['白郁金香花束 20枝', 218, 'bouquet'],
  ['无尽夏绣球花盒', 158, 'bouquet'],
  ['康乃馨感恩花束', 139, 'bouquet'],
  ['开业大吉花篮（一对）', 398, 'bouquet', '1.2米 1.5米'],
  ['满天星小束', 39, 'bouquet'],
  ['香水百合 6枝', 88, 'bouquet'],
  ['居家鲜花周套餐（4次）', 199, 'bouquet'],
])

const generalGoods = list(7201, [
  ['卷纸（10卷装）', 29, 'roll'],
  ['矿泉水（12瓶装）', 24, 'cup'],
  ['鲜牛奶', 15, 'cup'],
  ['切片吐司', 12, 'bread'],
  ['桶装牛肉面', 6, 'bowl'],
])

/** By kind of business. Those that only new merchants have are short. */
const menus: Record<string, GoodsSeed[]> = {
  dangao: bakeryGoods,
  xianhua: floristGoods,
  kafei: list(7001, [
    ['生椰拿铁', 19, 'cup', '热 少冰 去冰'],
    ['美式咖啡', 15, 'cup', '热 少冰 去冰'],
    ['茉莉奶绿', 16, 'cup', '标准糖 少糖'],
    ['手打柠檬茶', 14, 'cup', '标准糖 少糖'],
    ['原味贝果', 12, 'bread'],
  ]),
  kuaican: list(7101, [
    ['红烧牛肉面', 26, 'bowl', '不辣 微辣 特辣'],
    ['台式卤肉饭', 24, 'bowl'],
    ['番茄炒蛋盖浇饭', 20, 'bowl'],
    ['鲜虾小馄饨', 18, 'bowl'],
    ['现磨豆浆', 6, 'cup', '热 冰'],
  ]),
  chaoshi: generalGoods,
}

/** Who has left the sign-up early hasn't told the kind of business. */
export const goodsOf = ({ info }: Merchant) => menus[info.category ?? ''] ?? generalGoods

function list(firstId: number, rows: Row[]): GoodsSeed[] {
  return rows.map(([name, yuan, drawing, sku], index) => ({
    id: firstId + index,
    name,
    price: yuan * 100,
    drawing,
    sku: sku?.split(' '),
  }))
}

/** A size's price in fen. Larger sizes cost more, except for cheap goods such as drinks. */
export const priceOf = (price: number, size: number) => price + (price < 3000 ? 0 : size * 4000)

export const goodsPicture = ({ id, drawing }: Pick<GoodsSeed, 'id' | 'drawing'>) =>
  `/demo/static/goods/${drawing}-${id}.svg`
