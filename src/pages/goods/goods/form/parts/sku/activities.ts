import { CHANNEL_EBAI, CHANNEL_SWIFTBUY } from '@/lib/const/channel'
import type { GoodsSku } from '@/types/goods'
import { deepClone } from '@/utils/data'

export type ActivityTag = typeof CHANNEL_SWIFTBUY | typeof CHANNEL_EBAI

interface ActivityField {
  record: 'act_price' | 'act_quota'
  field: string
  label: string
  placeholder: string
  /** Message for a value that is missing or below 0. */
  fault: string
}

const price: ActivityField = {
  record: 'act_price',
  field: 'price',
  label: '活动价',
  placeholder: '填写价格',
  fault: '请正确输入活动价',
}
const quota = (field: string, label: string, fault: string): ActivityField => ({
  record: 'act_quota',
  field,
  label,
  placeholder: '填写数量',
  fault,
})

/** The platforms on which a SKU can have a promotion (活动), with the fields that each of them needs. */
export const activities: Record<ActivityTag, { title: string; fields: ActivityField[] }> = {
  [CHANNEL_SWIFTBUY]: {
    title: '维墨活动价(元)',
    fields: [price, quota('order', '每单限购', '请正确输入每单限购数量')],
  },
  [CHANNEL_EBAI]: {
    title: '饿了么活动价(元)',
    fields: [
      price,
      quota('all', '活动限购', '请正确输入活动限购数量'),
      quota('day', '每人每日限购', '请正确输入每人每日限购数'),
    ],
  },
}

const blank = () => ({
  act_price: { [CHANNEL_SWIFTBUY]: { price: '' }, [CHANNEL_EBAI]: { price: '', all: '', day: '' } },
  act_quota: { [CHANNEL_SWIFTBUY]: { order: '' }, [CHANNEL_EBAI]: { price: '', all: '', day: '' } },
})

/** A copy of the SKU with all promotion fields, even if they are empty. */
export function withActivities(sku: GoodsSku): GoodsSku {
  const { act_price, act_quota } = blank()
  const copy = deepClone(sku)
  return {
    ...copy,
    act_price: { ...act_price, ...copy.act_price },
    act_quota: { ...act_quota, ...copy.act_quota },
  }
}

/** Typed numbers are texts, so "0" counts as entered. From the service, the number 0 means no entry. */
export const isMissing = (value: unknown) => !value
export const isBelowZero = (value: unknown) => Number(value) < 0

export const findActivityFault = (sku: GoodsSku, tag: ActivityTag) =>
  activities[tag].fields.find(({ record, field }) => {
    const value = sku[record][tag]?.[field]
    return isMissing(value) || isBelowZero(value)
  })?.fault

/** Takes a platform's promotion out of a SKU. */
export function clearActivity(sku: GoodsSku, tag: ActivityTag) {
  for (const { record, field } of activities[tag].fields) (sku[record][tag] ??= {})[field] = ''
  delete sku.act_source_id?.[tag]
}

/** Why there is no promotion to end; undefined if there is one. An unsaved copy only has the price for it. */
export function findStopFault({ id, act_price, act_source_id }: GoodsSku, tag: ActivityTag, isCopy: boolean) {
  if (!id || (isCopy && isMissing(act_price[tag]?.price))) return '无活动'
  if (!isCopy && !String(act_source_id?.[tag] ?? '')) return '无有效活动，请先设置活动或找管理员同步活动'
}
