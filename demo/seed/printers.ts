import type { CloudBox, LabelPrinter, PrinterBrand, TicketPrinter } from '@/types/printer'
import type { Merchant } from '../world'
import { seedChannelGoods } from './channelGoods'

const brand = (value: string, name: string, own: Partial<PrinterBrand> = {}): PrinterBrand => ({
  value,
  name,
  logo: `/demo/static/logo/${name[0]}`,
  status: 1,
  recommend: 0,
  is_scan: 0,
  is_volume: 0,
  ...own,
})
/** The path of a page on Quelvor's web site. */
const guide = '/help/page/?id=81'

export const ticketBrands = [
  brand('feie', '飞鹅', { recommend: 1, is_scan: 1, is_volume: 1, guide }),
  brand('yilian', '易联云', { is_scan: 1, is_volume: 1 }),
  brand('xpyun', '芯烨云', { is_scan: 1, guide }),
  brand('kuangyin', '旷印'),
  brand('deli', '得力'),
  brand('guanjia', '管家'),
]

export const labelBrands = [
  brand('feie', '飞鹅', { recommend: 1, is_scan: 1 }),
  brand('kuaimai', '快麦', { is_scan: 1 }),
  brand('xpyun', '芯烨云'),
]

const ticket = (own: Partial<TicketPrinter>): TicketPrinter => ({
  id: 0,
  platform: 'feie',
  platform_name: '飞鹅',
  machine_code: '',
  machine_sign: 'k7w2pq',
  print_name: '',
  number: 1,
  width: '32',
  print_type: 'order',
  print_volume: 3,
  shop_id: '0',
  printer_status: 'online',
  ...own,
})

/** A printer in each shop; one is out of paper. */
const seedTickets = (merchant: Merchant): TicketPrinter[] =>
  merchant.shops.map((shop, index) =>
    ticket({
      id: shop.id * 10 + 1,
      machine_code: `9${shop.id}0011`,
      print_name:
        index === 1
          ? `${shop.title_simple}靠近后门的前台小票打印机（备用，勿拔电源）`
          : `${index ? shop.title_simple : ''}前台小票机`,
      shop_id: String(shop.id),
      number: index === 0 ? 2 : 1,
      printer_status: index === 4 ? 'paper' : 'online',
    }),
  )

const seedLabels = (merchant: Merchant): LabelPrinter[] => {
  const [shop] = merchant.shops
  if (!shop) return []
  const [[channel = 0, goods = []] = []] = merchant.part(seedChannelGoods).shops
  const drinks = goods.filter(({ category }) => category === '饮品')
  const { width: _width, ...printer } = ticket({
    id: shop.id * 10 + 5,
    platform: 'kuaimai',
    platform_name: '快麦',
    machine_code: `7${shop.id}0055`,
    print_name: '饮品杯贴机',
  })
  const tpl = { id: 71, printer_id: printer.id, size: '40', show_price: '1', custom_text: 'null' }
  return [{ ...printer, tpl, goods: { goods: [{ [channel]: drinks.map(({ source_id }) => source_id) }] } }]
}

const seedBoxes = (merchant: Merchant): CloudBox[] => {
  const [shop, second = shop] = merchant.shops
  if (!shop || !second) return []
  const box = (own: Partial<CloudBox>): CloudBox => ({
    id: 0,
    box_name: '云盒',
    machine_code: '',
    machine_sign: 'b0x5ec',
    printer_id: '',
    printer_name: '',
    number: 1,
    shop_id: '0',
    shop_name: '全部门店',
    type: 0,
    status: 1,
    printer_status: 'online',
    ...own,
  })
  return [
    box({
      id: second.id * 10 + 2,
      box_name: '后厨云盒',
      machine_code: `5${second.id}0022`,
      printer_id: 'p1',
      printer_name: '激光打印机 M30',
      shop_id: String(second.id),
      shop_name: second.title,
    }),
    box({
      id: shop.id * 10 + 3,
      box_name: '贺卡云盒',
      machine_code: `5${shop.id}0033`,
      printer_id: 'p2',
      printer_name: '彩色喷墨 C8',
      type: 1,
    }),
  ]
}

/** Something that was sent to a device to be printed. */
export interface PrintJob {
  device: number | string
  kind: 'ticket' | 'a4' | 'card' | 'label' | 'test'
  /** The order id, with the "e" of the second back end; empty for a test page. */
  order: string
  copies: number
  /** Unix seconds. */
  at: number
  /** What is printed: only greeting cards and alerts have it. */
  content?: unknown
}

/** The merchant's printing devices and all that they have printed. */
export const seedPrinting = (merchant: Merchant) => ({
  tickets: seedTickets(merchant),
  labels: seedLabels(merchant),
  boxes: seedBoxes(merchant),
  jobs: [] as PrintJob[],
  /** 1: orders from 饿了么 are printed automatically. */
  eleme_printer: 1,
  nextId: 9001,
})
