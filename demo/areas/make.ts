/*
 * Serves the helper in which staff make the goods of orders, while the super admin assigns the
 * work, sets the pay and reads the figures. The work itself is done in `kitchen`; the handlers
 * here check the fields, pass them on and shape the answers. Signing in gives the access token,
 * the "/maker" calls answer both roles, and `forMaker` and `forMaster` add "/staff" and "/manager"
 * to their paths and refuse the wrong role. Pay rules, levels and settings are in the merchant's
 * `seedMake` part, which is changed in place, so checks must come before the first change.
 */
import type { AccountInfo } from '@/types/account'
import type { MakerOrder, MakerPerfRule, MakerSettingChange, MakerStaff } from '@/types/make'
import { isSuperAdmin } from '@/utils/access'
import * as kitchen from '../make'
import { sortOrders } from '../orderList'
import { found, pageOf, refuse } from '../reply'
import { seedMake } from '../seed/make'
import { area, type Call } from '../service'
import type { Merchant } from '../world'

type Paging = { page?: number; page_size?: number }
type Id = number | string

const paged = <T>(rows: T[], paging: Paging) => {
  const { data, isLast } = pageOf(rows, paging)
  return { data, is_last: isLast }
}

/**
 * 1 is the super admin and 2 everybody else, the same split that `forMaster` and `forMaker`
 * enforce.
 */
const roleOf = (account: AccountInfo) => (isSuperAdmin(account) ? 1 : 2)

function showStaff(merchant: Merchant, account: AccountInfo): MakerStaff {
  // Staff without a level get an empty `level_id`, which the staff lists below turn into -1 when
  // they filter.
  const level = kitchen.levelOf(merchant, account)
  return {
    account_id: account.id!,
    account_name: account.account_name!,
    real_name: account.real_name!,
    level_id: level?.id ?? '',
    level_name: level?.name ?? '',
    duty_status: kitchen.dutyOf(merchant, account),
  }
}

/**
 * 0 means no limit: 5 orders read '≤5单', and 0 reads '不限'.
 */
const limit = (most: number, unit: string) => (most ? `≤${most}${unit}` : '不限')

/**
 * How makers are paid: by performance mode (1: fen, 2: percent of the order) and rule type (1: the same for all, 2: by
 * level). The client sends `type` and `level_id` back when it saves a rule.
 */
function showRules(merchant: Merchant) {
  const { rules, levels } = merchant.part(seedMake)
  // A level without an amount of its own shows 0. `most` is a number of orders, but `dearest` is
  // in fen, so 5000 is shown as 50元.
  const rows = (mode: number): Record<string, MakerPerfRule[]> => ({
    1: [{ amount: rules[mode]!.all, type: mode, level_id: 0, level_name: '', level_desc: '' }],
    2: levels.map(({ id, name, most, dearest }) => ({
      amount: rules[mode]!.levels[id] ?? 0,
      type: mode,
      level_id: id,
      level_name: name,
      level_desc: `持单${limit(most, '单')}，金额${limit(dearest / 100, '元')}`,
    })),
  })
  // The outer key is the mode and the inner one the rule type: `[2][1]` holds the percentage that
  // is the same for all.
  return { 1: rows(1), 2: rows(2) }
}

function saveRules(merchant: Merchant, { performance_info = [], rule_type }: MakerSettingChange) {
  const { rules, setting } = merchant.part(seedMake)
  // All rows are checked before the second loop writes any, so one bad row leaves the rules
  // untouched.
  for (const { val, type } of performance_info) {
    if (!rules[Number(type)] || !Number.isInteger(val) || val < 0) throw refuse('绩效金额有误')
    // Mode 2 is a percentage, so 100 passes and 101 is refused. Amounts in fen have no upper
    // limit.
    if (Number(type) === 2 && val > 100) throw refuse('绩效不能大于100%')
  }
  for (const { val, type, level } of performance_info) {
    const rule = rules[Number(type)]!
    // Level 0 or a missing level stands for everybody. A row with type 2, level 3 and val 10 sets
    // 10 percent for level 3 and leaves the common amount alone.
    if (Number(level)) rule.levels[Number(level)] = val
    else rule.all = val
  }
  // A call that changes no rules has no `rule_type`: the type stays as it is.
  setting.performance_rule_type = Number(rule_type) || setting.performance_rule_type
}

/** The setting that each `key` of "/save_setting/" stands for. */
const settingFields: Record<string, keyof ReturnType<typeof seedMake>['setting']> = {
  returnUploadMedia: 'is_upload_media',
  uploadDonePhoto: 'upload_done_photo',
  showTodayOrder: 'show_today_order',
  receive: 'dispatch_type',
  performance: 'performance_type',
  AccountBind: 'account_bind_type',
}

/**
 * `account_ids` is a list separated by commas. Both numbers may be null, but `takeLevel` refuses
 * that.
 */
interface LevelFields {
  level_id?: Id
  name?: string
  order_number?: number | null
  amount?: number | null
  account_ids?: string
}

/** Takes staff off all levels, because everybody has one level at most. */
function leaveLevels(merchant: Merchant, staff: string[]) {
  // Each level gets a new array, so read `staff` again after this call; an array taken earlier
  // still has the old members.
  for (const level of merchant.part(seedMake).levels) {
    level.staff = level.staff.filter((id) => !staff.includes(id))
  }
}

/** Checks the form of a level, and returns the level. The staff chosen in it leave their former levels. */
function takeLevel({ merchant, fields }: Call<LevelFields>) {
  const { name = '', order_number, amount, account_ids = '' } = fields
  if (!name.trim()) throw refuse('请输入等级名称')
  // `isInteger` turns down null, undefined and numbers sent as text. 0 is valid and is shown as no
  // limit.
  if (!Number.isInteger(order_number) || order_number! < 0) throw refuse('请输入员工同时可接单数')
  if (!Number.isInteger(amount) || amount! < 0) throw refuse('请输入当前等级对应金额')
  const staff = account_ids.split(',').filter(Boolean)
  if (!staff.length) throw refuse('请选择关联员工')
  // Goes through all ids before anybody leaves a level, so an error thrown for one of them changes
  // nothing.
  for (const id of staff) kitchen.makerOf(merchant, id)
  leaveLevels(merchant, staff)
  // There is no `id` and no `isFixed` in the result, so copying it onto an existing level keeps
  // both.
  return { name: name.trim(), most: order_number!, dearest: amount!, staff }
}

/** The production service (制作助手): staff make the goods of orders, and the super admin sets their pay. */
export default area(({ make }, world) => {
  make.open.post<{ account_id: number }>('/auth/login/', ({ fields, merchant }) => {
    const account = found(
      merchant!.accounts.find(({ id }) => Number(id) === fields.account_id),
      '账号不存在',
    )
    if (!merchant!.part(seedMake).isOpen) throw refuse('制作助手未开通')
    return {
      access_token: world.signInMake(merchant!, account),
      role_type: roleOf(account),
      duty_status: kitchen.dutyOf(merchant!, account),
    }
  })

  /** Calls for the super admin alone, and calls for the other staff alone, who make the goods. */
  const forMaster = <F>(path: string, answer: (call: Call<F>) => unknown) =>
    make.post<F>(`/manager${path}`, (call) => {
      if (!isSuperAdmin(call.account)) throw refuse('您没有该操作的权限')
      return answer(call)
    })
  const forMaker = <F>(path: string, answer: (call: Call<F>) => unknown) =>
    make.post<F>(`/staff${path}`, (call) => {
      if (isSuperAdmin(call.account)) throw refuse('仅制作员可操作')
      return answer(call)
    })

  interface ListFields extends Paging {
    status?: string
    shop_id?: number
    order?: number
    source?: string
    keyword?: string
    filter?: 'order_sn' | 'order_source_id'
  }
  make.post<ListFields>('/maker/order_list/', ({ fields, merchant, account }) => {
    const { keyword = '', filter, order } = fields
    const isFound = (row: MakerOrder) => {
      // An order number must match as a whole; the other searches accept a part of the text.
      if (filter === 'order_sn') return row.order_sn === keyword
      const texts = [row.order_source_id]
      // With the filter 'order_source_id' only that id is searched. Without a filter the order
      // number, the maker's name and the names of the goods count too.
      if (!filter) {
        texts.push(row.order_sn, row.account_real_name, ...row.goods_item!.map((line) => line.goods_name))
      }
      // A missing text can't match. Without a keyword every text that is present matches, so the
      // list stays as it is.
      return texts.some((text) => text?.includes(keyword))
    }
    // Sorting comes before `showMake`, because it works on the orders themselves. Paging comes
    // last: cutting pages before the search would leave them with gaps.
    const orders = sortOrders(kitchen.makeOrders(merchant, account, fields), String(order || 1))
    return paged(orders.map((each) => kitchen.showMake(merchant, each)).filter(isFound), fields)
  })

  make.post<ListFields>('/maker/order_status_count/', ({ fields, merchant, account }) => {
    // `status` is spread last to replace the one the client sent, while its other fields, such as
    // the shop, apply to all three counts.
    const count = (status: string) => kitchen.makeOrders(merchant, account, { ...fields, status }).length
    return { wait_num: count('wait'), making_num: count('making'), complete_num: count('complete') }
  })

  make.post<{ order_no: Id }>('/maker/order_detail/', ({ fields, merchant, account }) =>
    kitchen.showMake(merchant, kitchen.makeOrder(merchant, account, fields.order_no)),
  )
  make.post('/maker/get_account_access/', ({ account }) => ({ role_type: roleOf(account) }))

  // The makers

  interface OrderFields {
    order_id: Id
  }
  forMaker<{ status: Id }>('/duty_status_change/', ({ fields, merchant, account }) =>
    kitchen.changeDuty(merchant, account, Number(fields.status)),
  )
  forMaker<OrderFields>('/making/', ({ fields, merchant, account }) => {
    // Duty status 2 is off duty. Only beginning an order is checked for it here; pausing and
    // completing are not, so work already begun can still be brought to an end after the shift.
    if (kitchen.dutyOf(merchant, account) === 2) throw refuse('您已下班，请上班后进行制作')
    kitchen.begin(merchant, account, fields.order_id)
  })
  forMaker<OrderFields>('/pause/', ({ fields, merchant, account }) => {
    kitchen.putAside(merchant, account, fields.order_id)
  })
  forMaker<OrderFields & { report?: unknown[] }>('/complete/', ({ fields, merchant, account }) => {
    kitchen.complete(merchant, account, fields.order_id, fields.report)
  })
  forMaker<{ start_time: number; end_time: number }>('/stats/', ({ fields, merchant, account }) => {
    const { taken, made } = kitchen.workOf(merchant, fields.start_time, fields.end_time)
    // Compares account objects, not ids, so the jobs must refer to the same object that the call
    // carries.
    const isOwn = ({ maker }: kitchen.MakeJob) => maker === account
    return { receive_num: taken.filter(isOwn).length, ...kitchen.sumWork(made.filter(isOwn)) }
  })

  // The super admin

  forMaster<OrderFields & Paging>('/staff_list/', ({ fields, merchant, account }) => {
    const order = kitchen.makeOrder(merchant, account, fields.order_id)
    const staff = kitchen.candidates(merchant, order)
    // The refusal below needs all three conditions. An order that isn't waiting may get an empty
    // list, and so may a merchant without makers, for whom the client's reading of it is right.
    const isWaiting = kitchen.makeOrders(merchant, account, { status: 'wait' }).includes(order)
    // The client takes an empty list to mean that the merchant has no staff, so this is refused instead.
    if (isWaiting && !staff.length && kitchen.makersOf(merchant).length) throw refuse('暂无可接此单的员工')
    return paged(
      staff.map((each) => showStaff(merchant, each)),
      fields,
    )
  })
  forMaster<OrderFields & { account_id: Id }>('/assign_order/', ({ fields, merchant, account }) => {
    const order = kitchen.makeOrder(merchant, account, fields.order_id)
    kitchen.assign(merchant, order, kitchen.makerOf(merchant, fields.account_id))
  })
  forMaster<OrderFields>('/get_perf_info/', ({ fields, merchant, account }) =>
    kitchen.payFor(merchant, kitchen.makeOrder(merchant, account, fields.order_id, 'complete')),
  )
  forMaster<OrderFields & { deduct_amount: number }>('/deduct_perf/', ({ fields, merchant, account }) => {
    const order = kitchen.makeOrder(merchant, account, fields.order_id, 'complete')
    kitchen.deduct(merchant, order, fields.deduct_amount)
  })

  forMaster('/get_setting/', ({ merchant }) => {
    const { setting, levels } = merchant.part(seedMake)
    // `data` adds the pay rules beside the plain settings. The number of levels goes out as a
    // piece of HTML, not as a number.
    return { ...setting, data: showRules(merchant), grade_type: `<b>${levels.length}</b>个等级` }
  })
  forMaster<MakerSettingChange>('/save_setting/', ({ fields, merchant }) => {
    const { setting } = merchant.part(seedMake)
    const { key } = fields
    // A missing or unreadable value becomes NaN, which is in neither list of allowed values and so
    // is refused.
    const val = Number(fields.val)
    // An unknown `key` has no entry in `settingFields` and is refused here, so `field` is a real
    // setting from here on.
    const field = found(settingFields[key], '设置项不存在')
    // Only the performance mode can be 0, which means undecided.
    if (!(key === 'performance' ? [0, 1, 2] : [1, 2]).includes(val)) throw refuse('设置值有误')
    // 2 means off for `upload_done_photo`: returning photos can't be switched on while taking them
    // is off.
    if (key === 'returnUploadMedia' && val === 1 && setting.upload_done_photo === 2) {
      throw refuse('使用送前返图需要开启【拍照上报】功能')
    }
    // Runs before the mode is stored because it may throw. With a wrong amount both the rules and
    // the mode stay as they were.
    if (key === 'performance') saveRules(merchant, fields)
    setting[field] = val
  })

  forMaster('/level_list/', ({ merchant }) => ({
    data: merchant.part(seedMake).levels.map(({ id, name, most, dearest, isFixed, staff }) => ({
      id,
      name,
      // Leaves out deleted accounts: with them the client couldn't save the level again.
      account_list: kitchen
        .makersOf(merchant)
        .filter((account) => staff.includes(String(account.id)))
        .map((account) => ({ account_id: Number(account.id) })),
      order_number: most,
      amount: dearest,
      disable_del: isFixed ? 1 : 0,
    })),
  }))
  forMaster<LevelFields>('/add_level/', (call) => {
    const kept = call.merchant.part(seedMake)
    // The number is taken before `takeLevel` runs, so a refused form uses one up; gaps are
    // harmless, and a deleted level's number isn't given out again. The new level isn't in the
    // list yet while its staff leave their former levels, so it keeps them.
    kept.levels.push({ id: kept.nextLevel++, ...takeLevel(call) })
  })
  // A missing id becomes NaN and matches no level, so it is refused like an unknown one.
  const levelWith = (merchant: Merchant, id?: Id) =>
    found(
      merchant.part(seedMake).levels.find((level) => level.id === Number(id)),
      '等级不存在',
    )
  forMaster<LevelFields>('/update_level/', (call) => {
    const level = levelWith(call.merchant, call.fields.level_id)
    // `takeLevel` first takes the chosen staff off all levels, this one included, and the
    // assignment then puts them back with the new list. If it refuses, nothing has been assigned.
    Object.assign(level, takeLevel(call))
  })
  forMaster<LevelFields>('/delete_level/', ({ fields, merchant }) => {
    const { levels } = merchant.part(seedMake)
    const level = levelWith(merchant, fields.level_id)
    if (level.isFixed) throw refuse('不能删除此等级')
    // Membership is kept in the level's own `staff`, so it goes with the level. Amounts saved for
    // it stay in `rules`, but `showRules` goes through the existing levels and doesn't list them.
    levels.splice(levels.indexOf(level), 1)
  })
  forMaster<{ account_id: Id; level_id?: Id }>('/change_level/', ({ fields, merchant }) => {
    // Made a text because the `staff` lists hold ids as texts.
    const id = String(kitchen.makerOf(merchant, fields.account_id).id)
    if (!fields.level_id) throw refuse('请选择等级')
    // The level must be found before `leaveLevels` runs; otherwise a wrong id would leave the
    // person without any level.
    const chosen = levelWith(merchant, fields.level_id)
    leaveLevels(merchant, [id])
    // `leaveLevels` has also cleared the chosen level, so choosing the same level again doesn't
    // add the id twice.
    chosen.staff.push(id)
  })

  // Both paths give the same rows with the same filter.
  for (const path of ['/maker_list/', '/staff_group_list/']) {
    forMaster<Paging & { level_id?: number }>(path, ({ fields, merchant }) => {
      const { level_id } = fields
      // A missing or 0 `level_id` lists everybody. Otherwise the comparison is strict, so it has
      // to be sent as a number.
      const rows = kitchen.makersOf(merchant).map((each) => showStaff(merchant, each))
      // `level_id` -1 asks for staff without a level.
      return paged(level_id ? rows.filter((row) => (row.level_id || -1) === level_id) : rows, fields)
    })
  }

  forMaster<{ start_time: number; end_time: number; shop_id: number }>('/stats/', ({ fields, merchant }) => {
    const { start_time, end_time, shop_id } = fields
    // `valid` feeds the number and total of orders, and `made` the work and pay, so the two groups
    // of figures may cover different orders.
    const { valid, made } = kitchen.workOf(merchant, start_time, end_time, shop_id)
    // Former staff are listed too: they must still be paid for what they have made.
    const staff = new Set([...kitchen.makersOf(merchant), ...made.map(({ maker }) => maker)])
    return {
      valid_num: valid.length,
      total_amount: valid.reduce((sum, { balance_price }) => sum + balance_price, 0),
      ...kitchen.sumWork(made),
      data: [...staff].map((account) => {
        // The same sum as for everybody, over one person's jobs, so the rows follow the same rules
        // as the totals. For display, an average of 150 seconds becomes 2.5 and is rounded to 3
        // minutes, and 1250 fen become 12.5元. Somebody who made nothing is still listed.
        const own = kitchen.sumWork(made.filter(({ maker }) => maker === account))
        return {
          id: account.id!,
          real_name: account.real_name!,
          level_name: kitchen.levelOf(merchant, account)?.name ?? '',
          data: [
            { title: '完成订单', value: own.complete_num, unit: '单' },
            { title: '平均时长', value: Math.round(own.avg_make_time / 60), unit: '分钟' },
            { title: '扣款', value: own.deduct_amount / 100, unit: '元' },
            { title: '实付绩效', value: own.real_perf_amount / 100, unit: '元' },
          ],
        }
      }),
    }
  })
})
