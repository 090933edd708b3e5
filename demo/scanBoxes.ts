import type { ScanBox } from '@/types/hardware'
import { callByRule } from './autoDispatch'
import { reportMeal, type DemoOrder } from './orders'
import { found, refuse } from './reply'
import { seconds } from './time'
import type { Merchant, World } from './world'

/** Seconds that a scan box needs to join a network. */
const UNTIL_JOINED = 3

/** All scan boxes that exist, by machine code, each with the secret on its label. */
export const boxLabels: Record<string, string> = {
  SB26010001: 'k3v9qa71',
  SB26010002: 'p8d2mz40',
  SB26010003: 'x5r7tw96',
  SB26010004: 'h1n6ye28',
  SB26010005: 'c9j4ub53',
}

/** What the QR code on a box's label says. */
export const labelText = (code: string) =>
  JSON.stringify({ data: { machine_code: code, machine_secret: boxLabels[code] } })

interface DemoBox {
  id: number
  name: string
  machine_code: string
  type: number
  /** When the box joins its network, in Unix seconds. Undefined while it has none. */
  joinsAt?: number
  /** The box doesn't answer, as if it had no power. */
  isSilent?: boolean
}

const seedBoxes = ({ info }: Merchant) => ({
  nextId: 7003,
  boxes: [
    ...(info.id === '1001'
      ? [
          { id: 7001, name: '前台扫码盒', machine_code: 'SB26010001', type: 0, joinsAt: 1 },
          { id: 7002, name: '', machine_code: 'SB26010002', type: 0 },
        ]
      : []),
    ...(info.id === '1002'
      ? [{ id: 7001, name: '花房扫码盒', machine_code: 'SB26010003', type: 0, joinsAt: 1 }]
      : []),
  ] as DemoBox[],
})

const boxesOf = (merchant: Merchant) => merchant.part(seedBoxes).boxes

export const boxOf = (merchant: Merchant, id?: string) =>
  found(
    boxesOf(merchant).find((box) => String(box.id) === id),
    '盒子不存在',
  )

const isOnline = ({ joinsAt, isSilent }: DemoBox) => !isSilent && !!joinsAt && seconds() >= joinsAt

/** A real box reads its network from a code on the phone's screen. Here every box joins this one. */
const networkOf = ({ name }: Merchant) => ({ ssid: `${name}-店内`, pwd: 'kaimendaji888' })

export const listBoxes = (merchant: Merchant): ScanBox[] =>
  boxesOf(merchant).map((box) => ({
    id: box.id,
    name: box.name,
    machine_code: box.machine_code,
    type: box.type,
    wifi_network: isOnline(box) ? 1 : 0,
    wifi_config: box.joinsAt ? networkOf(merchant) : {},
  }))

export const describeBox = (merchant: Merchant, box: DemoBox) => ({
  id: box.id,
  name: box.name,
  brand: '沃岚',
  model: 'SB-2',
  ssid: isOnline(box) ? networkOf(merchant).ssid : '',
  hardware_version: '2.1',
  software_version: '1.4.6',
})

export function bindBox({ merchants }: World, merchant: Merchant, code = '', secret = '') {
  if (!secret || boxLabels[code] !== secret) throw refuse('盒子二维码无效，请核对标签')
  const owner = merchants.find((each) => boxesOf(each).some(({ machine_code }) => machine_code === code))
  if (owner === merchant) throw refuse('该盒子已绑定，无需重复添加')
  if (owner) throw refuse('该盒子已被其他商户绑定')
  const own = merchant.part(seedBoxes)
  own.boxes.push({
    id: own.nextId++,
    name: '扫码盒子',
    machine_code: code,
    type: 0,
    joinsAt: seconds() + UNTIL_JOINED,
  })
}

/** Makes the box wait for the code with its network. */
export function connectBox(box: DemoBox) {
  if (box.isSilent) throw refuse('盒子没有响应，请检查电源后重试')
  box.joinsAt = seconds() + UNTIL_JOINED
}

export function deleteBox(merchant: Merchant, box: DemoBox) {
  const boxes = boxesOf(merchant)
  boxes.splice(boxes.indexOf(box), 1)
}

/** A box scans an order's ticket. The setting `scan_box_type` says what happens then. */
export function readTicket(merchant: Merchant, order: DemoOrder) {
  if (!boxesOf(merchant).some(isOnline)) throw refuse('没有在线的扫码盒子')
  const type = Number(merchant.setting.scan_box_type)
  if (type === 1 || type === 3) reportMeal(merchant, order)
  if (type === 2 || type === 3) callByRule(merchant, order, 'is_quick', 'quick')
}

export const boxStates = ['online', 'offline', 'silent'] as const

/** For demonstrations: sets the state of all the merchant's scan boxes. */
export function setBoxes(merchant: Merchant, state: (typeof boxStates)[number]) {
  for (const box of boxesOf(merchant)) {
    box.isSilent = state === 'silent'
    box.joinsAt = state === 'online' ? 1 : undefined
  }
}
