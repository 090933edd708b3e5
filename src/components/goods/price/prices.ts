import { $api } from '@/api'
import { renewLists } from '@/composables/listChanges'
import { lostChanges } from '@/composables/lostChanges'
import { sendFrom } from '@/composables/sendButtons'
import { API_GOODS } from '@/config/settings'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import { level } from '@/styles/tokens'
import type { GoodsForm, GoodsItem, NamedId } from '@/types/goods'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/** Prices by SKU id. */
export type SkuPrices = Map<string, string>

/** The service reads ids and prices only up to the first blank. */
const word = (value: unknown) => String(value ?? '').split(' ')[0]!

/** The prices with which the form for changing them begins. */
export const pricesOf = ({ skus }: Pick<GoodsForm, 'skus'>): SkuPrices =>
  new Map(skus.map((sku) => [word(sku.id), word(sku.origin_price)]))

/** Lets the user change the prices of a goods item. Resolves once the service has accepted them. */
export const changePrices = ({ id }: GoodsItem) =>
  openSheet<void>((sheet) => {
    const lost = lostChanges()
    const send = async (typed: SkuPrices, loaded: SkuPrices) => {
      const changed = [...typed].filter(([sku, price]) => price !== loaded.get(sku) || lost.has(sku))
      // The request holds the prices of all SKUs. A colleague may have changed the others while the sheet was open.
      const latest = pricesOf(await useGoodsFormStore().initGoodsDetail(id))
      const prices = Array.from(new Map([...latest, ...changed]), ([sku, price]) => ({ id: sku, price }))
      const fields = { id, prices: JSON.stringify(prices) }
      await lost.save(new Map(changed).keys(), () => $api.call(`${API_GOODS}/goods/price/`, fields))
      // Reload the lists first, so that "改价提交成功" never shows beside the old price.
      await renewLists()
      $toast('改价提交成功')
    }
    const { confirm, beforeClose } = sendFrom(sheet, send, true)
    return {
      // With this id the sheet belongs to its page: it waits there with what is typed while another page is open.
      id: 'page-popup',
      title: '修改价格',
      component: () => import('./PriceChange.vue'),
      options: { id },
      events: { save: confirm },
      beforeClose,
      zIndex: level.sheet,
    }
  })

const look = (title: string, component: () => Promise<object>, options: Record<string, unknown>) =>
  openSheet<never>(() => ({ title, component, options, zIndex: level.sheet }))

/** Shows a chart of what the SKUs of a goods item have cost. */
export const showTrend = (skus: NamedId[]) => look('价格趋势', () => import('./PriceTrend.vue'), { skus })

export async function showTrendOf({ id }: GoodsItem) {
  const { skus } = await whileHere(underMask(() => useGoodsFormStore().initGoodsDetail(id)))
  await showTrend(skus.map(({ id: sku, name }) => ({ id: sku!, name })))
}

export const showHistory = ({ id }: GoodsItem) => look('商品历史', () => import('./GoodsHistory.vue'), { id })
