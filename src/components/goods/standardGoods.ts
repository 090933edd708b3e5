import { $api, isUnanswered } from '@/api'
import { API_GOODS } from '@/config/settings'
import { onMerchantEnd } from '@/store/merchant'
import type { GoodsItem } from '@/types/goods'
import type { Failure } from '@/types/reply'

type Id = GoodsItem['id']

const unknown: Failure = { message: '商品可能已创建，请到商品列表中查看' }

/**
 * The goods that were made of standard ones, by the ids of those. They stand in the catalogue at once: whoever steps back
 * from the form and taps again gets the same one.
 */
const made = new Map<string, Promise<Id>>()
/** What was saved in the form is no longer begun. */
export const forgetMade = () => made.clear()
onMerchantEnd(forgetMade)

/** Whoever has seen the catalogue since means another one. */
export const catalogueSeen = () => void Promise.allSettled(made.values()).then(forgetMade)

async function create(standard_id: Id) {
  const { data } = await $api.call<{ goodsId?: Id }>(`${API_GOODS}/standard/created/`, { standard_id })
  if (!data?.goodsId) throw unknown
  return data.goodsId
}

/** Has the service make a goods of a standard one, unless it was asked for that already, and answers its id. */
export async function makeFrom(standardId: Id, wasAsked: boolean) {
  const key = String(standardId)
  const known = made.get(key)
  const goods = known ?? (wasAsked ? Promise.reject(unknown) : create(standardId))
  made.set(key, goods)
  try {
    return await goods
  } catch (error) {
    if (!isUnanswered(error)) made.delete(key)
    else if (known) throw unknown
    throw error
  }
}
