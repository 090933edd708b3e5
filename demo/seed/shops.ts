/*
 * Turns two tables of short rows into the shop records of two demo brands. Both tables call the
 * shops function while the module loads, which works because a function declaration is hoisted
 * above them.
 */
import type { ShopDetail } from '@/types/shop'
import { position } from './places'

type Row = [id: number, name: string, city: string, place: string, address: string, lng: number, lat: number]

export const bakeryShops = shops('青禾烘焙', [
  [301, '文三路店', '330100', '文三数码城', '西湖区文三路398号1楼', 120.1352, 30.2768],
  [302, '武林店', '330100', '西湖文化中心', '拱墅区体育场路455号', 120.1622, 30.2719],
  [303, '滨江店', '330100', '星光国际', '滨江区江南大道228号B1层', 120.2113, 30.2087],
  [304, '丰潭路店', '330100', '城西国际', '西湖区丰潭路380号3幢', 120.1084, 30.2992],
  [305, '柯桥店', '330600', '轻纺城大厦', '柯桥区笛扬路1266号', 120.4935, 30.0812],
])

export const floristShops = shops('青禾花坊', [
  [311, '静安店', '310100', '铜仁里', '静安区南京西路1418号', 121.4456, 31.2235],
  [312, '源深店', '310100', '源深公寓', '浦东新区世纪大道1500号', 121.5254, 31.2286],
  [313, '平江店', '320500', '平江里', '姑苏区临顿路78号', 120.6296, 31.3128],
])

function shops(brand: string, rows: Row[]): ShopDetail[] {
  // The row's place becomes address, and its address becomes address_detail. The phone is derived
  // from the id, so it is the same at every run: 301 gives 10,000,000 + 41,237, hence 13910041237.
  return rows.map(([id, name, city, address, address_detail, lng, lat]) => ({
    id,
    title: `${brand}（${name}）`,
    title_simple: name,
    mobile: `139${String(10_000_000 + id * 137).slice(-8)}`,
    city,
    address,
    address_detail,
    use_gcj02: 1,
    ...position(lng, lat),
  }))
}
