/*
 * Offers printers and paper from a fixed table and manages the scan boxes of a merchant. The box
 * calls hand the work to the functions of `scanBoxes`. Listing boxes and their networks needs a
 * matching `merchant_id`, while binding, renaming, connecting and deleting need a settings right.
 * Calls that name a single box first resolve it through the calling merchant.
 */
import type { HardwareKind } from '@/types/hardware'
import { hasAccess } from '@/utils/access'
import { bindBox, boxOf, connectBox, deleteBox, describeBox, listBoxes } from '../scanBoxes'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { area, type Call } from '../service'

/**
 * The first three places are fixed, and everything after them is a product name. `des` may be
 * empty.
 */
type Group = [type: string, des: string, picture: string, ...names: string[]]

/**
 * The order of the keys matters: a kind's position goes into the file names of its pictures.
 */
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

/** Scan boxes are listed in the basic settings and in the delivery settings. The right to one of them is enough. */
function needSettings({ account }: Call) {
  // An account without right 49 is tested for 15, so a refusal comes up only when both are
  // missing.
  needAccess(account, hasAccess(account, 49) ? 49 : 15)
}

/** The printers and paper that Quelvor sells, and the merchants' scan boxes. */
export default area(({ main }, world) => {
  // The picture number is the position of the kind plus that of the name within its group. The
  // second label printer of the first group has 1 + 1 and shows `printer-2.svg`, so a new kind or
  // name needs a picture for its sum.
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

  /** Refuses calls for the boxes of another merchant. */
  function needOwn({ fields, merchant }: Call) {
    // The id arrives as text, hence the conversion. A call without `merchant_id` is refused as
    // well.
    if (fields.merchant_id !== String(merchant.info.id)) throw refuse('只能查看本商户的盒子')
  }

  main.post('/hardware/boxList/', (call) => {
    needOwn(call)
    return listBoxes(call.merchant)
  })

  main.post('/hardware/wifiState/', (call) => {
    needOwn(call)
    // The answer is an object from box id to network, not a list.
    return Object.fromEntries(listBoxes(call.merchant).map(({ id, wifi_network }) => [id, wifi_network]))
  })

  main.post('/hardware/boxBind/', (call) => {
    needSettings(call)
    bindBox(world, call.merchant, call.fields.machine_code, call.fields.machine_secret)
  })

  main.post('/Hardware/boxDetail/', ({ merchant, fields }) =>
    describeBox(merchant, boxOf(merchant, fields.id)),
  )

  main.post('/Hardware/boxModify/', (call) => {
    needSettings(call)
    // Renames the stored box in place. A missing name empties it.
    boxOf(call.merchant, call.fields.id).name = call.fields.name ?? ''
    return true
  })

  main.post('/hardware/initWifi/', (call) => {
    needSettings(call)
    connectBox(boxOf(call.merchant, call.fields.id))
    return 1
  })

  main.post('/hardware/boxDel/', (call) => {
    needSettings(call)
    deleteBox(call.merchant, boxOf(call.merchant, call.fields.id))
    // The list is read after the deletion, so the client can replace its own with it.
    return listBoxes(call.merchant)
  })
})
