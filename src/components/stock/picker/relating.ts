import type { CostCardGoods, CostCardSku } from '@/types/stock'
import { listOf } from '@/utils/data'

type Id = string | number | undefined

/** The service sends ids as numbers and as texts. */
const isSame = (one: Id, other: Id) => String(one ?? '') === String(other ?? '')

const NO_NUMBER = '请线上加唯一货号'

/**
 * Relating (关联) a goods item says which stock items each of its SKUs consumes. Returns why that isn't possible;
 * undefined if it is.
 */
export function refusalOf({ local, tag, skus }: CostCardGoods) {
  if (!(Number(local) > 0)) return undefined
  return tag === 'swiftbuy' && listOf(skus).some(({ id }) => !id) ? NO_NUMBER : '不可关联'
}

/**
 * The ids by which the service knows one SKU of an online shop's goods. Throws if the SKU has no number of its
 * own. With `isSynced` (the service copies stock figures to goods) it also throws if only the platform knows the SKU.
 */
export function readOnline(given: CostCardGoods, sku: CostCardSku, isSynced: boolean) {
  const id = given.id || given.source_id || ''
  const skuId = isSame(sku.id, given.id) && sku.position ? sku.position : sku.id
  if (given.tag === 'swiftbuy' && !skuId) throw { message: NO_NUMBER }
  const isForeign =
    given.tag === 'velmora'
      ? isSame(id, given.source_id) && isSame(skuId, sku.vm_id)
      : given.tag === 'swiftbuy' && !id
  if (isForeign && isSynced) throw { message: '请登录远程店保存对应商品' }
  return { goods_id: id, goods_sku_id: skuId ?? '' }
}

export const readLocal = ({ id }: CostCardGoods, sku: CostCardSku) => ({
  goods_id: id,
  goods_sku_id: sku.code || (sku.id ?? ''),
})

/** Second line of a row in the list. */
export function noteOf({ code, skus, local }: CostCardGoods, isRelation: boolean) {
  if (!isRelation || !skus) return `编码：${code || '--'}`
  if (Number(local) > 0) return '不可关联'
  return skus.length > 1 ? `规格：${skus.length}` : `关联物品：${skus[0]?.number || 0}种`
}
