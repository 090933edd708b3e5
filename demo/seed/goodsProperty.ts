/*
 * Builds fixed tables of platform categories, brands, origins, materials and goods properties
 * once, when the module loads. Most start as texts of words separated by spaces, and the position
 * of a word decides its id, so inserting or moving one renumbers what follows. Properties and
 * their values instead draw ids from one shared counter, in the order in which the code runs.
 * `platformProperties` then combines them by platform, and `searchedValues` finds the brands and
 * origins by the ids of those same properties.
 */
import type { PropertyDefinition } from '@/types/goods'

/** A category of the sales platforms, with its subcategories. */
export interface DemoPlatformCategory {
  id: number
  name: string
  children: DemoPlatformCategory[]
}

/**
 * Splitting an empty text gives one empty string; the filter drops it, so that 定制甜品台 gets no
 * children instead of a nameless one.
 */
const words = (text: string) => text.split(' ').filter(Boolean)

/** The first and the second level by name; the text holds the third. */
const tree: Record<string, Record<string, string>> = {
  蛋糕烘焙: {
    生日蛋糕: '奶油蛋糕 慕斯蛋糕 水果蛋糕 巧克力蛋糕 冰淇淋蛋糕 儿童卡通蛋糕 祝寿蛋糕 翻糖蛋糕 数字蛋糕',
    面包: '吐司 可颂 贝果 欧包 法棍 甜甜圈 三明治 调理面包 餐包',
    西式糕点: '蛋挞 泡芙 马卡龙 瑞士卷 布朗尼 提拉米苏 慕斯杯 半熟芝士',
    中式糕点: '桃酥 绿豆糕 月饼 凤梨酥 鲜花饼 蛋黄酥 老婆饼',
    烘焙原料: '面粉 黄油 奶油 奶酪 酵母 巧克力豆 果酱',
    定制甜品台: '',
  },
  鲜花绿植: {
    鲜花花束: '玫瑰 百合 向日葵 康乃馨 郁金香 洋桔梗 满天星 混搭花束',
    花篮花盒: '开业花篮 手提花篮 抱抱桶 永生花礼盒',
    绿植盆栽: '观叶植物 多肉植物 蝴蝶兰 水培植物',
  },
  饮料冲调: {
    现制饮品: '咖啡 奶茶 果茶 冰沙 热可可',
    瓶装饮料: '矿泉水 果汁 气泡水 牛奶 酸奶',
  },
  休闲零食: {
    饼干: '曲奇 苏打饼干 威化 手指饼',
    糖果巧克力: '生巧 软糖 牛轧糖 棒棒糖 夹心巧克力',
    坚果蜜饯: '坚果礼盒 果干 蜜饯',
  },
  '节日礼品与企业团购定制（含手提袋、贺卡和配送服务）': { 礼盒: '月饼礼盒 曲奇礼盒 糖果礼盒' },
  其他: {},
}

const category = (id: number, name: string, children: DemoPlatformCategory[] = []) => ({ id, name, children })

export const platformCategories = Object.entries(tree).map(([top, below], first) =>
  category(
    first + 201,
    top,
    Object.entries(below).map(([middle, leaves], second) => {
      // Each level appends two digits to its parent's id: 蛋糕烘焙 is 201, 面包 below it 20102, and 可颂
      // below that 2010202. Ids stay unique as long as no parent has more than 99 children.
      const id = (first + 201) * 100 + second + 1
      const children = words(leaves).map((leaf, third) => category(id * 100 + third + 1, leaf))
      return category(id, middle, children)
    }),
  ),
)

const firsts = words(
  '云杉 麦语 青禾 暖窑 拾光 橘井 白露 栖木 鹿野 南枝 半亩 知更 海棠 松间 小满 谷雨 听溪 望舒 蓝汀 山桃 ' +
    '絮语 星砾 渡口 稻香里 晚晴 初雪 一隅 梧桐 风铃 夏至',
)
/**
 * Each of the 30 words above is joined with each of these 30, which gives ids 7001 to 7900: 麦语甜品
 * is 7001 + 1 × 30 + 1 = 7032.
 */
const seconds = words(
  '烘焙 甜品 食品 花坊 工坊 庄园 牧场 茶事 乳业 糖铺 饼家 手作 厨房 小馆 良品 生活 物语 记 集 堂 ' +
    '农场 花园 点心局 糕饼 面包房 果园 西点 食集 小铺 严选',
)
/** So many that nobody scrolls through them: the client has to search. */
export const brands = [
  { id: 7000, name: '无品牌' },
  ...firsts.flatMap((first, at) =>
    seconds.map((second, place) => ({ id: 7001 + at * seconds.length + place, name: first + second })),
  ),
]

export const origins = words(
  '北京 天津 上海 重庆 河北 山西 辽宁 吉林 黑龙江 江苏 浙江 安徽 福建 江西 山东 河南 湖北 湖南 广东 海南 四川 ' +
    '贵州 云南 陕西 甘肃 青海 内蒙古 广西 西藏 宁夏 新疆 台湾 香港 澳门 法国 新西兰 荷兰 厄瓜多尔 日本 泰国',
).map((name, at) => ({ id: 6001 + at, name }))

export const materials = words(
  '低筋面粉 高筋面粉 全麦粉 黑麦粉 糯米粉 玉米淀粉 鸡蛋 蛋黄 蛋白 牛奶 淡奶油 动物奶油 黄油 奶油奶酪 马斯卡彭奶酪 ' +
    '酸奶 炼乳 白砂糖 红糖 糖粉 蜂蜜 麦芽糖 海盐 酵母 草莓 蓝莓 芒果 榴莲 白桃 樱桃 香蕉 苹果 柠檬 橙子 菠萝 椰子 ' +
    '黑巧克力 白巧克力 可可粉 抹茶粉 咖啡 红茶 乌龙茶 核桃 杏仁 榛子 开心果 花生 芝麻 红豆 绿豆 紫薯 南瓜 芋头 ' +
    '肉松 培根 火腿 香葱 咸蛋黄 葡萄干 蔓越莓干 玫瑰 百合 桂花 吉利丁 朗姆酒 ' +
    '面条 大米 牛肉 猪肉 鸡肉 鲜虾 鱼肉 番茄 土豆 青菜 豆腐 黄豆 绿茶',
).map((name, at) => ({ propertyId: 5001 + at, propertyName: name }))

/**
 * Arguments are evaluated before the call, so the values from `some` get their ids before the
 * property that holds them: 储存方式 is 305 and its values are 302 to 304.
 */
let next = 300
/**
 * `own` comes last, so it can make a property required or add its values.
 */
const ask = (
  propertyName: string,
  propertyType: PropertyDefinition['propertyType'],
  own: Partial<PropertyDefinition> = {},
): PropertyDefinition => ({ propertyId: next++, propertyName, propertyType, is_required: 0, ...own })

const some = (text: string) => ({
  propertyValues: words(text).map((name) => ({ propertyId: next++, propertyName: name })),
})
/** Values of brand and origin. Their fields have other names than those of `some`. */
const one = (rows: { id: number; name: string }[]) => ({
  propertyValues: rows.map(({ id, name }) => ({ value_id: id, value: name })),
})

const common = [
  ask('净含量', 'input', { is_required: 1 }),
  ask('保质期', 'input'),
  ask('储存方式', 'radio', some('常温 冷藏 冷冻')),
  ask('口味', 'checkbox', some('原味 草莓 芒果 蓝莓 抹茶 巧克力 海盐焦糖 白桃乌龙 榛子 开心果 红丝绒 榴莲')),
  ask('适用场合与赠送对象（可多选）', 'checkbox', some('生日 纪念日 婚礼 乔迁 开业 探病 节日送礼 下午茶')),
]
/**
 * Required is '1' here, 1 in `common` and true for the brand, so a test for just one of these
 * forms misses the others.
 */
const perSku = [
  ask('尺寸', 'radio', { is_required: '1', ...some('4寸 6寸 8寸 10寸 12寸 不限') }),
  ask('适用人数', 'input'),
  ask('甜度', 'radio', some('无糖 微糖 半糖 标准')),
]
/**
 * Kept without values so that each platform can spread its own copy. The copies share one
 * `propertyId`, which `searchedValues` relies on.
 */
const brand = ask('品牌', 'radio', { is_required: true })
const origin = ask('产地', 'radio')
const [main, other] = [ask('主料', 'checkbox', { is_required: 1 }), ask('辅料', 'checkbox')]

/** The properties that each platform asks for; `other` is for the platforms that aren't named here. */
export const platformProperties: Record<string, [general: PropertyDefinition[], sale: PropertyDefinition[]]> =
  {
    ebai: [[{ ...brand, ...one(brands) }, { ...origin, ...one(origins) }, ...common], perSku],
    // Brand and origin come without values here: the client searches for them.
    swiftbuy: [
      [brand, origin, ...common],
      [{ ...brand, is_required: 0 }, ...perSku],
    ],
    eleme: [[main, other, ...common], []],
    other: [common, []],
  }

/**
 * Keys are strings, and a Map doesn't convert them: looking up a number finds nothing.
 */
export const searchedValues = new Map([
  [String(brand.propertyId), { name: brand.propertyName, values: brands }],
  [String(origin.propertyId), { name: origin.propertyName, values: origins }],
])
