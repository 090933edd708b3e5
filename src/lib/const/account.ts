/**
 * Numbers the roles of staff accounts and gives each its name, its explanation and its first
 * access ids. The constants serve both as keys of ACCOUNT_TYPE_MAP and as the value inside each
 * entry, so an entry taken out of the map still knows its role. Since the keys are whole numbers,
 * Object.values lists the roles by ascending number, whatever their order in the source.
 */
export const ACCOUNT_TYPE_ADMIN_SUP = 1
export const ACCOUNT_TYPE_ADMIN_AREA = 2
export const ACCOUNT_TYPE_ADMIN_SHOP = 3
export const ACCOUNT_TYPE_ADMIN_SERVICE = 4
export const ACCOUNT_TYPE_ADMIN_OPERATION = 5
export const ACCOUNT_TYPE_ADMIN_DELIVERY = 6
export const ACCOUNT_TYPE_ADMIN_FINANCE = 7
export const ACCOUNT_TYPE_OTHER = 8
/**
 * A further role needs its own number and an entry in the map. The compiler won't miss the entry,
 * because the map's type allows any number as key; a lookup then gives undefined.
 */
export const ACCOUNT_TYPE_MAKER = 9

/**
 * The access ids are one text with commas, such as "1,4" for ACCOUNT_TYPE_MAKER. Split it before
 * looking for an id: a plain search for "4" would also hit "43".
 */
export interface AccountType {
  name: string
  tips: string
  /**
   * Must equal the key of the entry in ACCOUNT_TYPE_MAP.
   */
  value: number
  /** The access ids that the role starts with. */
  access: string
}

/** The roles of staff members, by their value. */
export const ACCOUNT_TYPE_MAP: Record<number, AccountType> = {
  [ACCOUNT_TYPE_ADMIN_SUP]: {
    name: '超级管理员',
    tips: '创建商户的账号默认是超级管理员，拥有最高权限',
    value: ACCOUNT_TYPE_ADMIN_SUP,
    access:
      '1,4,42,43,44,45,60,7,9,10,8,19,20,21,22,23,24,25,26,27,28,29,30,31,32,34,35,36,37,38,39,40,41,46,47,48,50,51,54,55,56,58,61,62,63,11,12,57,13,14,52,15,16,17,49',
  },
  [ACCOUNT_TYPE_ADMIN_AREA]: {
    name: '区域管理员',
    tips: '分城市区域的管理员权限，权限仅次于超级管理员',
    value: ACCOUNT_TYPE_ADMIN_AREA,
    access: '1,4,43,44,45,60,19,23,24,25,26,32,46,47,48,61,63,11,13,14,52,16,17',
  },
  [ACCOUNT_TYPE_ADMIN_SHOP]: {
    name: '普通店长',
    tips: '店长可对订单进行查看、编辑、处理、打印、创建、发单，可进行打印设置，查看授权的门店数据统计',
    value: ACCOUNT_TYPE_ADMIN_SHOP,
    access: '1,4,43,44,45,60,19,23,25,26,32,46,47,48,61,63,11,16',
  },
  [ACCOUNT_TYPE_ADMIN_SERVICE]: {
    name: '客服专员',
    tips: '客服专员可对订单进行查看、编辑、处理、打印、创建等，查看授权的门店数据统计',
    value: ACCOUNT_TYPE_ADMIN_SERVICE,
    access: '1,43,44,45,60,23,25,26,32,46,48,61,63,11',
  },
  [ACCOUNT_TYPE_ADMIN_OPERATION]: {
    name: '运营专员',
    tips: '运营专员可对订单进行查看、编辑、处理、打印、创建等，查看授权的门店数据统计，渠道、门店、配送的管理',
    value: ACCOUNT_TYPE_ADMIN_OPERATION,
    access: '1,43,44,45,60,7,9,10,8,19,23,25,46,48,61,63,11,13,14,52',
  },
  [ACCOUNT_TYPE_ADMIN_DELIVERY]: {
    name: '配送专员',
    tips: '配送专员可对订单进行查看、编辑、处理、打印、创建、发单',
    value: ACCOUNT_TYPE_ADMIN_DELIVERY,
    access: '1,4,43,44,45,60,36,46,47,63',
  },
  [ACCOUNT_TYPE_ADMIN_FINANCE]: {
    name: '财务专员',
    tips: '财务专员可对订单进行查看、编辑、处理、打印、创建，查看授权的门店数据统计，导出数据报表',
    value: ACCOUNT_TYPE_ADMIN_FINANCE,
    access: '1,43,44,45,60,19,46,61,63,11,12',
  },
  [ACCOUNT_TYPE_OTHER]: {
    name: '其他角色',
    tips: '其他角色可对订单进行查看、编辑、处理、打印、创建',
    value: ACCOUNT_TYPE_OTHER,
    access: '1,43,44,45,60,46,63',
  },
  [ACCOUNT_TYPE_MAKER]: {
    name: '制作专员',
    tips: '制作专员可对订单进行制作',
    value: ACCOUNT_TYPE_MAKER,
    access: '1,4',
  },
}
