import type { Merchant } from '../world'

/** One goods of an online shop, with where it is printed. */
export interface ChannelGoods {
  id: number
  /** The platform's own id. */
  source_id: string
  name: string
  category: string
  /** Its print zone; 0: none. */
  zone: number
  /** Its print plan; 0: none. */
  plan: number
}

type Menu = Record<string, { names: string[]; kinds: string[] }>

const bakery: Menu = {
  生日蛋糕: {
    names: ['草莓云朵奶油蛋糕', '芒果千层蛋糕', '黑森林生日蛋糕', '小熊数字蛋糕（可定制祝福语）'],
    kinds: ['6寸', '8寸', '10寸双层'],
  },
  下午茶: {
    names: ['巴斯克芝士蛋糕', '抹茶红豆瑞士卷', '提拉米苏', '北海道牛乳半熟芝士'],
    kinds: ['单人份', '双人份', '四只礼盒'],
  },
  '面包与欧包（每日现烤）': {
    names: ['海盐可颂', '全麦核桃欧包', '蒜香法棍', '肉松小贝', '葡式蛋挞'],
    kinds: ['单只', '4只装', '6只装'],
  },
  饮品: { names: ['桂花拿铁', '冷萃咖啡', '杨枝甘露', '香水柠檬茶'], kinds: ['热', '少冰', '去冰'] },
  节日礼盒: {
    names: ['【中秋限定】白桃乌龙冰皮月饼礼盒，含手提袋、手写贺卡和两只冰袋，需提前一天预订', '曲奇礼盒'],
    kinds: ['8枚', '12枚'],
  },
  蜡烛餐具: { names: ['数字蜡烛', '生日帽', '一次性餐盘刀叉'], kinds: ['1份', '5份'] },
}

const florist: Menu = {
  玫瑰: {
    names: ['粉雾玫瑰花束', '卡罗拉红玫瑰', '白雪山玫瑰', '香槟玫瑰'],
    kinds: ['11枝', '19枝', '33枝', '99枝'],
  },
  节日花束: {
    names: [
      '向日葵毕业花束',
      '康乃馨感恩花束',
      '白郁金香花束',
      '满天星与尤加利叶混搭花束（颜色随机，可留言指定）',
    ],
    kinds: ['小束', '标准', '豪华'],
  },
  花篮花盒: { names: ['开业大吉花篮', '无尽夏绣球花盒', '永生花礼盒'], kinds: ['1.2米', '1.5米', '一对'] },
  居家鲜花: { names: ['香水百合', '洋桔梗', '银柳', '居家鲜花周套餐'], kinds: ['3枝', '6枝', '10枝'] },
  绿植盆栽: { names: ['多肉拼盘', '龟背竹', '蝴蝶兰'], kinds: ['小盆', '大盆'] },
  包装配件: { names: ['手写贺卡', '丝带', '保鲜营养液'], kinds: ['1份', '5份'] },
}

const zones = ['冷藏柜', '常温架', '打包台', '二楼仓库最里面靠窗的常温货架', '收银台旁']

/** What an online shop sells, in the order in which it is printed. */
export function shopGoods(merchant: Merchant, id: number) {
  const menu = merchant.info.category === 'xianhua' ? florist : bakery
  const rows = Object.entries(menu).flatMap(([category, { names, kinds }], at) =>
    names.flatMap((name) => kinds.map((kind) => ({ name: `${name} ${kind}`, category, at }))),
  )
  return rows.map(({ name, category, at }, index): ChannelGoods => ({
    id: id * 100 + index,
    source_id: `7${id}${String(index).padStart(3, '0')}`,
    name,
    category,
    zone: at < 2 && index % 3 ? at + 1 : 0,
    plan: at === 3 ? 12 : at === 0 && index % 2 ? 11 : 0,
  }))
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
    /** In the merchant's order. */
    zones: zones.map((name, index) => ({ id: index + 1, name, ctime })),
    plans: [
      { ...plan, id: 11, title: '一楼操作间', sort: 1 },
      { ...plan, id: 12, title: '二楼操作间', type: 2, sort: 2 },
    ],
  }
}
