/*
 * Builds the two menu groups from fixed rows. Each row starts with a condition: always shown, a
 * right of the account, or a switch in the service's data. `shown` drops the rows whose condition
 * fails and turns the others into items, keeping a badge only while the status under the same flag
 * is below 1. Nothing is stored, so the caller has to build the menu again when the account or the
 * data changes.
 */
import { isOn } from '@/composables/pageInput'
import { testAccountIds, testMerchantIds } from '@/config/settings'
import type { AccountInfo } from '@/types/account'
import type { MenuData } from '@/types/my'
import { hasAccess } from '@/utils/access'
import { hasFields } from '@/utils/data'

export interface MenuItem {
  /**
   * Also the key into `status`, so a changed flag loses its badge unless the status key changes
   * too.
   */
  flag: string
  text: string
  icon: string
  /** A page of the client or a web address; empty for entries with an action of their own. */
  path: string
  /** Text of a badge that asks for attention; an empty text shows only a dot. */
  badge?: string
}

/**
 * The fields count by position. A row without a path, such as "logout", gets an empty one, and a
 * missing badge text becomes a dot if attention is needed.
 */
type Row = [isShown: boolean, flag: string, text: string, icon: string, path?: string, badge?: string]

/** The entries of the page "我的" for this account, if the service has switched them on for the merchant. */
export function menuGroups(account: AccountInfo, data: MenuData): { name: string; items: MenuItem[] }[] {
  const can = (id: number) => hasAccess(account, id)
  // Ids are compared as text, so 77 and "77" are the same.
  const isTest =
    testMerchantIds.includes(String(account.merchant_id)) || testAccountIds.includes(String(account.id))
  // Without such a task the entry is hidden; rows are built even when hidden, hence the optional
  // chaining in them.
  const monitor = data.task_center?.find(({ flag }) => flag === 'monitor')
  const invite = data.invite_active
  const privacy = data.privacy_mobile_auth
  const decoration = data.h5?.b2b_store_decorate
  // Encodes the address, so that a `?` or `&` within it can't split the query of `/decorate`.
  const decorate = new URLSearchParams({ flag: 'decorate', url: decoration?.url ?? '' })
  // The order decides: `check_status` overrides the zeros for "reviews" and "pro", while the
  // status of the monitor task comes last and overrides any `monitor` in it.
  const status = { reviews: 0, pro: 0, ...data.check_status, monitor: monitor?.status ?? 0 }

  const base: Row[] = [
    [true, 'order_query', '订单查询', 'order-history', '/order/query'],
    [can(11), 'report', '数据统计', 'report-o', '/report'],
    [!!monitor, 'monitor', '订单预警', 'warning-meal', monitor?.link, '未达标'],
    [isOn(data.is_open_reviews), 'reviews', '顾客评价', 'dianzan', '/plugin/reviews/list', 'Ai智能'],
    [hasFields(data.wallet) && !isTest, 'pro', '沃岚钱包', 'wallet-o', '/wallet', '服务费'],
    [isOn(data.is_open_product), 'product', '商品管理', 'product', '/goods/list'],
    [isOn(data.is_open_stock), 'stock', '库存管理', 'zhuyekucun', '/stock'],
    [isOn(data.is_open_claim), 'claim', '售后理赔', 'insure-o', '/claim/list'],
    [isOn(data.is_show_make), 'orderproduction', '制作助手', 'make'],
  ]
  const system: Row[] = [
    [can(13), 'channel', '外卖店铺', 'channel-o', '/channel', '待完善'],
    [can(14), 'shop', '发货门店', 'shop-o', '/shop/list', '待完善'],
    [can(52), 'logistic', '绑定配送', 'logistic-o', '/logistic', '待完善'],
    [can(16), 'printer', '打印设置', 'printer-o', '/printer'],
    [can(15), 'base', '基本设置', 'setting-o', '/setting/base'],
    [true, 'notify', '通知设置', 'notify-o', '/setting/notify'],
    [can(49), 'setting_delivery', '配送设置', 'delivery-o', '/setting/delivery'],
    [isOn(data.is_open_rider), 'rider', '骑手管理', 'rider', '/rider'],
    [isOn(invite?.show), 'invite-active', invite?.name || '邀请激活', 'invite-active-o', invite?.url],
    [isOn(decoration?.is_open), 'decorate', '门店装修', 'dianpuzhuangxiu', `/decorate?${decorate}`],
    [can(15), 'device', '登录设备', 'device-o', '/device'],
    [true, 'pc', '电脑端', 'pc-o', '/pc'],
    [true, 'about', '关于沃岚', 'about-o', '/about'],
    [isOn(privacy?.is_show), 'privacy', '隐私号认证', 'shield', privacy?.path],
    [true, 'logout', '退出登录', 'logout-o'],
  ]

  const shown = (rows: Row[]) =>
    rows
      .filter(([isShown]) => isShown)
      .map(([, flag, text, icon, path = '', badge = '']): MenuItem => {
        // "0" and null become 0 and need attention, 1 and 2 don't. A flag without a status gives
        // NaN, and NaN < 1 is false, so it gets no badge.
        const needsAttention = Number((status as Record<string, unknown>)[flag]) < 1
        return { flag, text, icon, path, badge: needsAttention ? badge : undefined }
      })
  return [
    { name: '常用功能', items: shown(base) },
    { name: '系统管理', items: shown(system) },
  ]
}
