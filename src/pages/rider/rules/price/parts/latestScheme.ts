import { $api } from '@/api'
import type { Failure } from '@/types/reply'
import type { RiderPriceScheme, RiderShop } from '@/types/rider'
import { hasFields, listOf } from '@/utils/data'

type Id = number | string

/** The id that stands for all shops. */
export const ALL = '0'

/** The merchant's shops, each with whether the scheme or another one has it. */
export async function loadShops(schemeId: Id) {
  const { data } = await $api.call<RiderShop[]>('/rider/getRiderShops/', { scheme_id: schemeId })
  // There is always a row for "all shops", so an empty list is a failure.
  if (!hasFields(data)) throw { message: '门店加载失败' } satisfies Failure
  return Object.values(data!).filter(({ id }) => Number(id) > 0)
}

export const idsOf = (shops: RiderShop[], isWanted: (check: number) => boolean) =>
  shops.filter(({ is_check }) => isWanted(Number(is_check))).map(({ id }) => String(id))

/** The ids as they are saved. */
export const shorten = (ids: string[], shops: RiderShop[]) =>
  ids.length && ids.length === shops.length ? [ALL] : ids

/**
 * Name and shops of a scheme as they are to be saved, also together with one of its rules: what the user has changed is
 * given in `own`, and the rest is as the service has it now.
 */
export async function latestScheme(id: Id, own: { title?: string; shops?: Id[] }) {
  async function readTitle() {
    const schemes = listOf((await $api.call<RiderPriceScheme[]>('/rider/priceScheme/')).data)
    const scheme = schemes.find((each) => String(each.id) === String(id))
    if (!scheme) throw { message: '计价规则不存在' } satisfies Failure
    return scheme.title ?? ''
  }
  async function readShops() {
    const shops = await loadShops(id)
    return shorten(
      idsOf(shops, (check) => check === 1),
      shops,
    )
  }
  const [title, shops] = await Promise.all([own.title ?? readTitle(), own.shops ?? readShops()])
  return { title, shops }
}
