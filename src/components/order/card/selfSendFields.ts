import type { CourierGuide } from '@/types/courier'
import { writeJson } from '@/utils/data'

type Id = number | string

/** How a shop delivers an order itself: the reply of "/delivery/getSelfSendConfig/". */
export interface SelfSendConfig {
  title: string
  /** On: a courier company or own riders take the order. Off: staff enter the name of who delivers it. */
  is_rider?: number | boolean
  /** Only with `is_rider`: whether the courier company is bound to the shop. */
  is_open?: number | boolean
  tips?: CourierGuide
  /** `amount` is in yuan; `dispatch_type` 1: no rider is to be chosen. */
  price?: { amount?: Id; dispatch_type?: Id }
  params?: SelfSendProvider
}

interface SelfSendProvider {
  id?: Id
  name?: string
  tag?: string
  shop_id?: Id
  cur_tab?: Id
  /** Extra services: 0 not offered, 1 off, 2 on. */
  is_direct?: Id
  is_car?: Id
  service_pkg_list?: object[]
  [field: string]: unknown
}

/** The fields of "/delivery/submit/" for an order that goes out at once, without tip or remark. */
export function selfSendFields(config: SelfSendConfig, orderId: string, riderId: Id = 0) {
  const { params = {}, price = {} } = config
  const field = (name: string, none: Id = 0) => (params[name] as Id) || none
  const isOn = (extra: Id = 0) => (Number(extra) === 2 ? 1 : 0)
  return {
    id: orderId,
    logisticId: field('id'),
    logisticTag: field('tag', ''),
    preId: field('preId'),
    amount: Math.round(Number(price.amount ?? 0) * 100),
    mode: field('mode', 1),
    name: field('name', ''),
    is_recharge: field('is_recharge'),
    appointId: field('appointId'),
    appointName: field('appointName', ''),
    appointPhone: field('appointPhone', ''),
    direct: isOn(params.is_direct),
    car: isOn(params.is_car),
    cake: field('is_cake'),
    insure: field('insure'),
    special: field('special'),
    priority: field('priority'),
    fromDoor: field('from_door'),
    toDoor: field('to_door'),
    doorService: field('door_service'),
    traffic: field('traffic'),
    trafficWay: field('traffic_way', ''),
    servicePkg: field('service_pkg'),
    servicePkgList: params.service_pkg_list ? writeJson(params.service_pkg_list) : '',
    tip: 0,
    remark: '',
    dispatcherId: riderId,
    weight: 1,
    deliveryTime: 0,
  }
}
