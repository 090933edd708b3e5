import type { BrandTip, PrinterBrand, PrinterStatus } from '@/types/printer'

/** Kinds of cloud box (云盒): for A4 pages and for greeting cards. */
export const COULD_TYPE_A4 = 0
export const COULD_TYPE_CARD = 1

export const PRINTER_VOLUME_LOW = 1
export const PRINTER_VOLUME_MID = 2
export const PRINTER_VOLUME_LARGE = 3
export const PRINTER_VOLUME_MAP: Record<number, string> = {
  [PRINTER_VOLUME_LOW]: '小',
  [PRINTER_VOLUME_MID]: '中',
  [PRINTER_VOLUME_LARGE]: '大',
}

/** Choices for the number of copies, counted in "联" or "张". */
export const copiesMap = (unit: string) =>
  Object.fromEntries([1, 2, 3, 4, 5].map((count) => [count, `${count}${unit}`]))

export const PLAN_TYPE_ONLY = 1
export const PLAN_TYPE_GROUP = 2
export const PLAN_TYPE_MAP: Record<number, string> = {
  [PLAN_TYPE_ONLY]: '一类一单',
  [PLAN_TYPE_GROUP]: '一菜一单',
}

export const printerStatusMap: Record<PrinterStatus, { text: string; color: string }> = {
  online: { text: '在线', color: '#04be02' },
  offline: { text: '离线', color: 'var(--qvr-text-3)' },
  paper: { text: '缺纸', color: '#ff7326' },
}

/** Switches that several printing pages show. */
export const autoOrderSwitch = {
  field: 'auto_order',
  title: '自动接单',
  tips: '将订单自动接单(不打开手机也会接单)',
  confirmTips: '关闭自动接单后，您需要去原平台接单',
}
export const autoPrintSwitch = {
  title: '自动打印',
  tips: '开启后沃岚自动控制打印机出票',
  confirmTips: '关闭自动打印后，您需要手动打印小票',
}

export const labelBrandsHint = '目前仅支持飞鹅，快麦，芯烨云的云标签打印机'

/** Brands whose printers carry their code and numbers on a label. */
const labelled = (
  'feie yilian deli zhongwu yousheng shangpeng xinguodu xpyun three shuita kuaimai dongma meida daqu chongdan ' +
  'hanyin kuangyin velmorayun guanjia'
).split(' ')

/** How to add a printer of this brand; an empty record for an unknown brand. */
export function brandTip({ value, name, is_scan }: PrinterBrand): BrandTip {
  if (!labelled.includes(value)) return {}
  const content =
    Number(is_scan) > 0
      ? '请扫描打印机机身标签上的二维码；扫不出来时，也可以手动输入标签上的编号'
      : '请准备好打印机，按机身标签上的信息填写'
  return { title: `添加${name}打印机`, content }
}
