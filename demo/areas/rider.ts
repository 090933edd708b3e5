/*
 * Manages a merchant's own riders: their data, duty, levels, settings, payments, reports and
 * places on the map. Riders live in the list behind `seedRiders`, while settings, levels and the
 * next id are in `seedRiderWork`. Calls that name a rider go through `riderOf`, so staff reach
 * just the riders they may see. Changes are written straight into the stored objects, after the
 * checks have passed. Jobs, balances and distances are worked out by `riders` on each call and are
 * not stored here.
 */
import dayjs from 'dayjs'
import type { OwnRider, RiderListFlag, RiderReportRow, RiderSettingGroup } from '@/types/rider'
import { exactFen } from '@/utils/money'
import { wayText } from '../deliveryTrail'
import { orderTitle } from '../orders'
import { found, pageOf, refuse } from '../reply'
import { seesAll } from '../rights'
import * as riders from '../riders'
import { seedRiders, seedRiderWork, type DemoRider } from '../seed/riders'
import { area, type Call, type Fields } from '../service'
import { seconds, stamp } from '../time'
import type { Merchant } from '../world'

const option = (value: number, title: string, desc = '') => ({ value, title, desc })

/**
 * Describes the settings form for the client. The `field` of a select or switch is the key that
 * the client sends to `settingSubmit`, and an option's `value` is the number stored under it. A
 * new select or switch needs its key in the stored setting as well, or saving it is refused.
 */
const settingGroups: RiderSettingGroup[] = [
  {
    title: '',
    settings: [
      { type: 'page', field: 'rider', title: '骑手管理', desc: '添加骑手，设置关联门店' },
      { type: 'page', field: 'level', title: '骑手等级', desc: '考核标准与同时接单量' },
      { type: 'page', field: 'price_rule', title: '计价规则', desc: '按门店和时间段计算骑手收入' },
    ],
  },
  {
    title: '接单设置',
    settings: [
      {
        type: 'select',
        field: 'dispatch_type',
        title: '派单方式',
        options: [
          option(0, '手动指派', '发单时选择骑手'),
          option(1, '骑手抢单', '由空闲骑手自行接单'),
          option(2, '默认骑手', '优先派给默认骑手，忙时由其他骑手接单'),
        ],
      },
      {
        type: 'select',
        field: 'shop_type',
        title: '接单门店',
        options: [option(0, '关联门店', '骑手只接关联门店的订单'), option(1, '全部门店')],
      },
      {
        type: 'select',
        field: 'work_mode',
        title: '上下岗',
        options: [option(0, '不区分'), option(1, '骑手上岗后才可接单')],
      },
      {
        type: 'select',
        field: 'take_time',
        name: '接单时限',
        desc: '超过时限未接单时提醒商家',
        options: [option(10, '10分钟'), option(15, '15分钟')],
        res_suffix: '分钟',
      },
    ],
  },
  {
    title: '收入设置',
    settings: [
      {
        type: 'select',
        field: 'price_type',
        title: '加价方式',
        options: [
          option(1, '距离加价', '超出起步距离后逐段累加'),
          option(2, '区间加价', '每个距离区间一个价格'),
        ],
      },
      { type: 'switch', field: 'is_bad_weather', title: '恶劣天气', desc: '开启后按计价规则加价' },
      { type: 'switch', field: 'is_holiday', title: '节假日', desc: '开启后按计价规则加价' },
    ],
  },
  {
    title: '其他',
    settings: [
      {
        type: 'switch',
        field: 'is_show_rider_operate',
        title: '手机端管理骑手',
        desc: '关闭后<b>不能在手机上</b>添加和修改骑手',
        close_tips: '关闭后不能在手机上添加和修改骑手',
      },
    ],
  },
]

const avatarOf = ({ name }: DemoRider) => `/demo/static/logo/${name.slice(0, 1)}`

/**
 * Searches name and phone as one text, so part of either will do. An empty keyword is found in
 * every text and so keeps all riders.
 */
const isSought = ({ name, phone }: DemoRider, { keyword = '' }: Fields) =>
  `${name} ${phone}`.includes(keyword.trim())

const matching = ({ merchant, account, fields }: Call) =>
  riders.visibleRiders(merchant, account).filter((rider) => isSought(rider, fields))

/** The rider that a call names, if the staff member may see this rider. */
const riderOf = ({ merchant, account, fields }: Call, field = 'id') =>
  found(
    riders.visibleRiders(merchant, account).find(({ id }) => String(id) === fields[field]),
    '骑手不存在',
  )

/**
 * Goes through the merchant's shops instead of the ids, so unknown ids drop out and the result
 * follows the order of the shops.
 */
const shopsNamed = ({ shops }: Merchant, ids: number[]) => shops.filter(({ id }) => ids.includes(Number(id)))

function showRider(merchant: Merchant, rider: DemoRider): OwnRider {
  // Ids of shops that the merchant no longer has are left out, so `shop_num` and `shop_ids` agree.
  const own = shopsNamed(merchant, rider.shops)
  return {
    id: rider.id,
    name: rider.name,
    phone: rider.phone,
    shop_ids: own.map(({ id }) => id).join(','),
    shop_num: own.length,
    shop_name: own.length === 1 ? own[0]!.title_simple : '',
    is_default: rider.isDefault ? 1 : 0,
    is_work: rider.isOnDuty ? 1 : 0,
    level: riders.levelOf(merchant, rider).name,
    status: rider.checkedAt > seconds() ? '认证中' : '已认证',
  }
}

/** Seconds until a new rider's identity has been checked. */
const CHECK_TIME = 120

/**
 * Checks the form and returns the values to store, but writes nothing itself. `known` is the rider
 * being edited, or undefined for a new one.
 */
function riderFrom({ merchant, fields }: Call, known?: DemoRider) {
  const { name = '', phone = '', shop_ids = '' } = fields
  if (!name.trim()) throw refuse('请输入骑手姓名')
  if (!/^1[3-9]\d{9}$/.test(phone)) throw refuse('请输入正确的骑手手机号')
  // Compares with all riders of the merchant, including those this staff member can't see. The
  // edited rider is skipped, or saving without a new number would fail.
  if (merchant.part(seedRiders).some((rider) => rider !== known && rider.phone === phone)) {
    throw refuse('该手机号已被其他骑手使用')
  }
  // Keeps just the ids of the merchant's own shops, as numbers.
  const shops = shopsNamed(merchant, shop_ids.split(',').map(Number)).map(({ id }) => Number(id))
  const { setting } = merchant.part(seedRiderWork)
  // With `shop_type` above 0 riders take orders from all shops, so a rider needs no linked shop.
  if (!shops.length && !(Number(setting.shop_type) > 0)) throw refuse('请选择关联门店')
  return { name: name.trim(), phone, shops, isDefault: fields.is_default === '1' }
}

/**
 * The same tests give the counts in `getListFlag` and the riders in `list`, so the two agree. The
 * groups may overlap: `busy` looks at open jobs alone, so a rider with a job who isn't at work is
 * in both `busy` and `off`, and the counts need not add up to `all`.
 */
const flags: { flag: string; name: string; test: (merchant: Merchant, rider: DemoRider) => boolean }[] = [
  { flag: 'all', name: '全部', test: () => true },
  {
    flag: 'free',
    name: '空闲',
    test: (merchant, rider) => riders.isAtWork(merchant, rider) && !riders.openJobs(merchant, rider).length,
  },
  { flag: 'busy', name: '配送中', test: (merchant, rider) => riders.openJobs(merchant, rider).length > 0 },
  { flag: 'off', name: '下岗', test: (merchant, rider) => !riders.isAtWork(merchant, rider) },
]

/** The period that a call names, with its first and last day. Without days it is today. */
function periodOf({ start_time, end_time }: Fields) {
  // An empty string is turned into undefined because dayjs reads undefined as now, but an empty
  // string as an invalid date.
  const from = dayjs(start_time || undefined).startOf('day')
  const to = dayjs(end_time || undefined).endOf('day')
  if (!from.isValid() || !to.isValid()) throw refuse('日期有误')
  // Both ends count, in whole seconds: a period of one day runs from 00:00:00 to 23:59:59.
  return (time: number) => time >= from.unix() && time <= to.unix()
}

export default area(({ main }) => {
  // Offers riders for one or more orders; the number of comma-separated order ids is passed on so
  // that `freeRiders` can take it into account. The distance is rounded to one decimal: a way of
  // 1234 gives 12 after the first division and rounding, then 1.2. A rider with open jobs can
  // still be listed, but with an empty `state`.
  main.post('/rider/dispatch/', ({ fields, merchant }) =>
    riders
      .freeRiders(merchant, fields.shop_id ?? '', fields.order_id?.split(',').length)
      .filter((rider) => isSought(rider, fields))
      .map((rider) => ({
        id: rider.id,
        name: rider.name,
        first_word: rider.name.slice(0, 1),
        distance: Math.round(riders.wayTo(merchant, rider, fields.shop_id) / 100) / 10,
        number: riders.roomOf(merchant, rider),
        state: riders.openJobs(merchant, rider).length ? '' : '空闲',
      })),
  )

  main.post('/rider/settingTpl/', () => settingGroups)
  main.post('/rider/setting/', ({ merchant }) => merchant.part(seedRiderWork).setting)
  main.post('/rider/settingSubmit/', ({ fields, merchant }) => {
    const { field = '', val = '' } = fields
    const { setting } = merchant.part(seedRiderWork)
    // The value must consist of digits, so an empty one is refused instead of being stored as 0,
    // and `-1` or `1.5` fails too.
    if (!(field in setting) || !/^\d+$/.test(val)) throw refuse('设置项有误')
    setting[field] = Number(val)
  })

  main.post('/rider/rider/', (call) => {
    const { data, ...page } = pageOf(matching(call), call.fields)
    return { ...page, data: data.map((rider) => showRider(call.merchant, rider)) }
  })

  main.post('/rider/submit/', (call) => {
    const { merchant, fields } = call
    const all = merchant.part(seedRiders)
    // A missing id or 0 means a new rider. Any other id must belong to a rider the caller may see.
    const known = Number(fields.id) ? riderOf(call) : undefined
    // Has to run before the default flags are cleared, so that a refused form doesn't leave the
    // merchant without a default rider.
    const form = riderFrom(call, known)
    // Only one rider can be the default one.
    if (form.isDefault) for (const each of all) each.isDefault = false
    // Overwrites just the form's values; id, duty and the time of the identity check stay. This
    // also sets the default flag again if the loop above cleared it.
    if (known) return void Object.assign(known, form)
    const id = merchant.part(seedRiderWork).nextRider++
    // A new rider is on duty at once, and `showRider` reports the identity check as running until
    // `checkedAt` has passed. No timer is involved, as the status is derived on each read.
    all.unshift({ ...form, id, isOnDuty: true, checkedAt: seconds() + CHECK_TIME })
  })

  // Guards both deletion and the duty switch, since either would leave open orders with a rider
  // who is gone or off duty.
  const needIdle = (merchant: Merchant, rider: DemoRider) => {
    if (riders.openJobs(merchant, rider).length) throw refuse('该骑手还有订单未完成')
  }
  main.post('/rider/delete/', (call) => {
    const rider = riderOf(call)
    needIdle(call.merchant, rider)
    // A deleted rider is in no list any more, and couldn't be paid.
    if (riders.balanceOf(call.merchant, rider) > 0) throw refuse('该骑手还有余额未结算')
    const all = call.merchant.part(seedRiders)
    // Finds the rider by identity, so `visibleRiders` must hand out the stored objects. With a
    // copy `indexOf` would give -1, and the splice would remove the last rider.
    all.splice(all.indexOf(rider), 1)
  })
  // Without an id, or with 0, the count is 0 and no rider is looked up.
  main.post('/rider/getTotal/', (call) =>
    Number(call.fields.id) ? riders.openJobs(call.merchant, riderOf(call)).length : 0,
  )
  main.post('/rider/workStatus/', (call) => {
    const rider = riderOf(call)
    // Applies in both directions, so going on duty is refused with open jobs as well.
    needIdle(call.merchant, rider)
    rider.isOnDuty = call.fields.is_work === '1'
  })

  main.post('/rider/level/', ({ merchant }) =>
    merchant.part(seedRiderWork).levels.map(({ id, name }) => ({ id, name })),
  )
  // The caller names the field that holds the id, and gets the stored level itself, which
  // `levelSubmit` changes in place.
  const levelWith = ({ merchant, fields }: Call, field: string) =>
    found(
      merchant.part(seedRiderWork).levels.find(({ id }) => String(id) === fields[field]),
      '等级不存在',
    )
  main.post('/rider/levelDetail/', (call) => {
    const { id, number, percent, total } = levelWith(call, 'level')
    return { level: id, number, percent, total }
  })
  main.post('/rider/levelSubmit/', (call) => {
    const level = levelWith(call, 'level')
    const [number, percent, total] = ['number', 'percent', 'total'].map((name) => Number(call.fields[name]))
    // A missing field becomes NaN and fails here, but an empty one becomes 0 and passes. For
    // `total` the check below still refuses that 0.
    if (![number, percent, total].every((value) => Number.isInteger(value) && value! >= 0)) {
      throw refuse('请填写整数')
    }
    if (percent! > 100) throw refuse('准时到达率不能大于100%')
    if (!total) throw refuse('总持单至少为1单')
    // Reached after all checks, so the three numbers change together or not at all.
    Object.assign(level, { number, percent, total })
  })

  main.post('/rider/balance/', (call) => {
    const { data, ...page } = pageOf(matching(call), call.fields)
    // Balances are computed for the riders on this page alone.
    const rows = data.map((rider) => ({
      id: rider.id,
      name: rider.name,
      avatar: avatarOf(rider),
      amount: riders.balanceOf(call.merchant, rider),
    }))
    return { ...page, data: rows }
  })
  main.post('/rider/balanceSubmit/', (call) => {
    const rider = riderOf(call)
    const amount = exactFen(call.fields.amount ?? '')
    // Written as a negation so that NaN is refused too; `amount <= 0` would let it through.
    if (!(amount > 0)) throw refuse('请输入提现金额')
    // The amount is in fen, so a fraction left over means more than two decimals in yuan: 12.345
    // would be 1234.5 fen.
    if (!Number.isInteger(amount)) throw refuse('金额最多两位小数')
    if (amount > riders.balanceOf(call.merchant, rider)) throw refuse('结算金额不能大于当前余额')
    // The payment keeps the rider's name, because it must still be shown after the rider has been
    // deleted.
    call.merchant
      .part(riders.seedPayments)
      .unshift({ rider: rider.id, name: rider.name, time: seconds(), amount })
  })
  main.post('/rider/cash/', ({ merchant, account, fields }) => {
    const isWithin = periodOf(fields)
    const seen = riders.visibleRiders(merchant, account).map(({ id }) => id)
    // Payments to deleted riders are listed too, for staff who see all riders.
    const isSeen = (id: number) => seesAll(merchant, account) || seen.includes(id)
    // The filter makes a new array, so sorting it leaves the stored payments in their order. The
    // newest come first, and paging follows last.
    const rows = merchant
      .part(riders.seedPayments)
      .filter(({ rider, time }) => isSeen(rider) && isWithin(time))
      .sort((a, b) => b.time - a.time)
      .map(({ name, time, amount }) => ({
        name,
        ctime: stamp(time),
        type: '线下结算',
        status: '已结算',
        amount,
      }))
    return pageOf(rows, fields)
  })

  main.post('/rider/report/', ({ merchant, account, fields }): RiderReportRow[] => {
    const isWithin = periodOf(fields)
    // A rider without trips in the period gives an empty array, which `flatMap` drops, so the
    // report has no rows of zeros. Trips count by the time they were taken, not completed.
    return riders.visibleRiders(merchant, account).flatMap((rider) => {
      const trips = riders.tripsOf(merchant, rider).filter(({ taken }) => isWithin(taken))
      const level = riders.levelOf(merchant, rider).name
      return trips.length ? [{ name: rider.name, level, ...riders.sumTrips(trips) }] : []
    })
  })

  main.post('/rider/getListFlag/', ({ merchant, account }): RiderListFlag[] => {
    const all = riders.visibleRiders(merchant, account)
    return flags.map(({ flag, name, test }) => ({
      flag,
      name,
      val: all.filter((rider) => test(merchant, rider)).length,
    }))
  })
  // Shared by the list and the detail, so both show a rider alike. Here `wayTo` gets no shop,
  // unlike in `dispatch`.
  const showPlace = (merchant: Merchant, rider: DemoRider) => ({
    id: rider.id,
    name: rider.name,
    avatar: avatarOf(rider),
    total: riders.openJobs(merchant, rider).length,
    shop_distance: wayText(riders.wayTo(merchant, rider)),
  })
  main.post('/rider/list/', ({ merchant, account, fields }) => {
    // An unknown flag is refused here instead of giving an empty list.
    const { test } = found(flags.find(({ flag }) => flag === fields.flag))
    return riders
      .visibleRiders(merchant, account)
      .filter((rider) => test(merchant, rider))
      .map((rider) => showPlace(merchant, rider))
  })
  main.post('/rider/detail/', (call): OwnRider => {
    const rider = riderOf(call)
    const location = riders.placeOf(call.merchant, rider)
    // Adds the phone and place to the list's view. A rider without a location passes the missing
    // value on.
    return { ...showPlace(call.merchant, rider), phone: rider.phone, location: location && { ...location } }
  })
  // This route names the rider in `rider_id`, not in `id`.
  main.post('/rider/riderOrder/', (call) =>
    riders.openJobs(call.merchant, riderOf(call, 'rider_id')).map(({ order }) => ({
      id: order.id,
      title: orderTitle(call.merchant, order),
      address: order.address,
    })),
  )
})
