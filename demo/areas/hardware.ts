import type { HardwareKind } from '@/types/hardware'
import { area } from '../service'

type Group = [type: string, des: string, picture: string, ...names: string[]]

const kinds: Record<string, Group[]> = {
  小票打印机: [
    [
      '云打印机',
      '插电联网即用，手机不在店也能出票',
      'printer',
      '58mm 云小票机',
      '80mm 云小票机',
      '80mm 自动切刀云小票机（厨房防油防水款）',
    ],
    ['蓝牙打印机', '外出摆摊也能用', 'printer', '58mm 便携机', '80mm 便携机'],
  ],
  标签打印机: [
    ['杯贴机', '奶茶、咖啡一杯一贴', 'printer', '40×30 标签机', '60×40 标签机'],
    ['不干胶机', '', 'printer', '热敏不干胶机'],
  ],
  A4打印机: [['喷墨打印机', '贺卡、发货单一台搞定', 'printer', '家用款', '连供款', '云盒套装']],
  耗材: [
    ['热敏纸', '整箱更省', 'roll', '57×50 小票纸', '80×80 小票纸'],
    ['标签纸', '', 'roll', '40×30 标签纸'],
  ],
}

/** What the service sells. */
export default area(({ main }) => {
  main.get('/hardware/index/', ({ origin }): HardwareKind[] =>
    Object.entries(kinds).map(([kindName, groups], kind) => ({
      kindName,
      kindList: groups.map(([type, des, picture, ...names]) => ({
        type,
        des,
        list: names.map((name, index) => ({
          name,
          img: `${origin}/demo/static/goods/${picture}-${kind + index}.svg`,
          url: `${origin}/demo/site/help/page/?id=35`,
        })),
      })),
    })),
  )
})
