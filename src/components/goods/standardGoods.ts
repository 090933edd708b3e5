import { $api, isUnanswered } from '@/api'
import { API_GOODS } from '@/config/settings'
import { onMerchantEnd } from '@/store/merchant'
import type { GoodsItem } from '@/types/goods'
import type { Failure } from '@/types/reply'

type Id = GoodsItem['id']

const unknown: Failure = { message: '商品可能已创建，请到商品列表中查看' }

/**
 * Ids of the goods created from the library of standard goods, by the standard id. The service adds them to the
 * catalogue before the form opens, so going back and tapping again must lead to the same goods item.
 */
const made = new Map<string, Promise<Id>>()
/** Called after the form was saved: the next tap on a standard goods item creates a new one. */
export const forgetMade = () => made.clear()
onMerchantEnd(forgetMade)

/** Called when the catalogue opens: after that, a tap on the same standard goods item creates another one. */
export const catalogueSeen = () => void Promise.allSettled(made.values()).then(forgetMade)

async function create(standard_id: Id) {
  const { data } = await $api.call<{ goodsId?: Id }>(`${API_GOODS}/standard/created/`, { standard_id })
  if (!data?.goodsId) throw unknown
  return data.goodsId
}

/**
 * Has the service create a goods item from a standard one, and returns its id. `wasAsked`: the page asked for it
 * before it was reloaded, so this must not create a second one.
 */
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
