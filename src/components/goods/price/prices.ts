import { $api } from '@/api'
import { renewLists } from '@/composables/listChanges'
import { sendFrom } from '@/composables/sendButtons'
import { API_GOODS } from '@/config/settings'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import { level } from '@/styles/tokens'
import type { GoodsItem, NamedId } from '@/types/goods'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

export interface SkuPrice {
  id: string
  price: string
}

/** Lets the user change the prices of a goods item. Resolves once the service has accepted them. */
export const changePrices = ({ id }: GoodsItem) =>
  openSheet<void>((sheet) => {
    const send = async (prices: SkuPrice[]) => {
      await $api.call(`${API_GOODS}/goods/price/`, { id, prices: JSON.stringify(prices) })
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
