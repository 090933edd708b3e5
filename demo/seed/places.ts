import { createRandom } from '../random'
import { cityList, type CitySeed } from './cities'

/** A point in both coordinate systems, under the names that every record uses. */
export interface Position {
  longitude: number
  latitude: number
  gcj02_longitude: number
  gcj02_latitude: number
}

export interface Place extends Position {
  name: string
  address: string
  city: string
  province: string
}

/** Cities by the code that the service's lists use. */
export const cities: Record<string, CitySeed> = Object.fromEntries(cityList.map((city) => [city.code, city]))

const round = (degrees: number) => Math.round(degrees * 1e6) / 1e6

/** Both pairs of coordinates for a point in GCJ-02: Baidu's system shifts the point once more. */
export function position(lng: number, lat: number): Position {
  const turn = (Math.PI * 3000) / 180
  const distance = Math.hypot(lng, lat) + 0.00002 * Math.sin(lat * turn)
  const angle = Math.atan2(lat, lng) + 0.000003 * Math.cos(lng * turn)
  return {
    longitude: round(distance * Math.cos(angle) + 0.0065),
    latitude: round(distance * Math.sin(angle) + 0.006),
    gcj02_longitude: round(lng),
    gcj02_latitude: round(lat),
  }
}

/** Metres between two points, as the crow flies. */
export function distance(from: Position, to: Position) {
  const north = (to.gcj02_latitude - from.gcj02_latitude) * 111_320
  const east =
    (to.gcj02_longitude - from.gcj02_longitude) * 111_320 * Math.cos((from.gcj02_latitude * Math.PI) / 180)
  return Math.round(Math.hypot(north, east))
}

/** Places where customers live and work: the centre of a quarter, its street, and the buildings there. */
const quarters: [city: string, lng: number, lat: number, district: string, places: string][] = [
  [
    '330100',
    120.1352,
    30.2768,
    '西湖区',
    '文三路:文华苑 翠苑四区 学院春晓 西城科技大厦 文三数码城 求是村 马塍新村 古荡湾公寓',
  ],
  [
    '330100',
    120.1622,
    30.2719,
    '拱墅区',
    '体育场路:武林府 朝晖三区 环城北路公寓 中山花园 西湖文化中心 凤起大厦 百井坊巷小区 天水桥公寓',
  ],
  [
    '330100',
    120.2113,
    30.2087,
    '滨江区',
    '江南大道:星光国际 江晖公寓 彩虹豪庭 滨康小区 长河科技园 钱塘春晓 风雅苑 互联网产业园',
  ],
  [
    '330100',
    120.1084,
    30.2992,
    '西湖区',
    '丰潭路:紫荆花苑 都市水乡 西溪湿地公寓 城西国际 荷塘月苑 桂花城 亲亲家园 丰潭大厦',
  ],
  ['330600', 120.4935, 30.0812, '柯桥区', '笛扬路:柯桥水岸 轻纺城大厦 明珠苑 瓜渚湖公寓 金柯小区 蓝天花园'],
  [
    '310100',
    121.4456,
    31.2235,
    '静安区',
    '南京西路:静安雅苑 愚园公寓 延安中路大楼 嘉里公寓 铜仁里 常德大厦 万航花园 江宁小区',
  ],
  [
    '310100',
    121.5254,
    31.2286,
    '浦东新区',
    '世纪大道:源深公寓 浦电小区 陆家嘴花园 潍坊三村 东方路大厦 竹园公寓',
  ],
  ['320500', 120.6296, 31.3128, '姑苏区', '观前街:平江里 临顿小区 干将大厦 双塔公寓 拙政花园 葑门新村'],
]

/** All the other cities have a few places too, so that a map can show them. */
const centres = cityList
  .filter(({ code }) => !quarters.some(([city]) => city === code))
  .map(({ code, name, lng, lat }): (typeof quarters)[number] => {
    const names = ['人民广场', '市民中心', '中心医院', '百货大楼', '体育馆', '图书馆', '人民公园', '大剧院']
    return [code, lng, lat, '', `人民路:${names.map((each) => name.replace(/市$/, '') + each).join(' ')}`]
  })

const random = createRandom('places')

export const places: Place[] = [...quarters, ...centres].flatMap(([city, lng, lat, district, text]) => {
  const [street, names] = text.split(':') as [string, string]
  return names.split(' ').map((name) => ({
    name,
    address: `${district}${street}${random.int(1, 420)}号`,
    city: cities[city]!.name,
    province: cities[city]!.province,
    ...position(lng + (random() - 0.5) * 0.05, lat + (random() - 0.5) * 0.04),
  }))
})
