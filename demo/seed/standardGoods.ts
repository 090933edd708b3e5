import { goodsPicture, type GoodsSeed } from './goods'

/** A standard goods. The merchants of a chain can copy it into their own catalogues. */
export interface StandardSeed {
  id: number
  name: string
  sku_name: string
  upc: string
  thumb: string
  yuan: number
  /** 0: no longer made. */
  sale_status: number
}

interface Shelf {
  name: string
  /** Names of things with their sizes and prices. */
  things: [name: string, size: string, yuan: number][]
  kinds: string
  drawing: GoodsSeed['drawing']
}

const shelves: Shelf[] = [
  {
    name: '休闲零食',
    things: [
      ['饼干', '108克', 9.9],
      ['薯片', '75克', 7.5],
      ['海苔卷', '36克', 12.8],
      ['每日坚果', '25克×7袋', 39.9],
      ['山楂条', '120克', 8.8],
    ],
    kinds: '乐芝士 原味 海盐 番茄 黑芝麻 蜂蜜 低糖',
    drawing: 'bread',
  },
  {
    name: '酒水饮料',
    things: [
      ['矿泉水', '550毫升', 2.5],
      ['气泡水', '330毫升', 5],
      ['乌龙茶', '500毫升', 4.5],
    ],
    kinds: '山泉 白桃 青柠 无糖 茉莉 柚子',
    drawing: 'cup',
  },
  {
    name: '乳品冷饮',
    things: [
      ['酸奶', '200克', 6.8],
      ['鲜牛奶', '250毫升', 5.9],
    ],
    kinds: '原味 草莓 黄桃 燕麦 高钙（家庭分享装，冷链配送，开盖后请于两日内饮用）',
    drawing: 'cup',
  },
  { name: '节令礼品', things: [], kinds: '', drawing: 'cake' },
]

/** Barcodes for the first goods of each group. The sheets for trying out the scanner show them. */
const barcodes = ['6901234567892', '6902345678903', '6903456789014']

let nextId = 1
/** Groups of goods in the order in which they are shown. */
export const library = shelves.map(({ name, things, kinds, drawing }, shelf) => ({
  name,
  list: things.flatMap(([thing, sku_name, yuan], row) =>
    kinds.split(' ').map((kind, at): StandardSeed => {
      const id = nextId++
      return {
        id,
        name: kind + thing,
        sku_name: at === 6 ? '' : sku_name,
        upc: (row + at === 0 && barcodes[shelf]) || `69${String(4_000_000_000 + id * 977)}5`,
        thumb: at === 5 ? '' : goodsPicture({ id, drawing }),
        yuan,
        sale_status: at === 4 ? 0 : 1,
      }
    }),
  ),
}))
