/*
 * Maps a button's name to its effect and runs it. The buttons are split into two tables: `changes`
 * are followed by `reload`, `looks` are not. `act` tries both, so a button found in neither, such
 * as "edit" or "download", does nothing. Failures aren't caught here but reject to the caller of
 * `act`.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { API_GOODS } from '@/config/settings'
import type { GoodsItem } from '@/types/goods'
import { $toast } from '@/utils/toast'
import { changeShelf, goodsIgnore, goodsRecover } from '../goodsActions'
import { changePrices, showHistory, showTrendOf } from '../price/prices'
import type { GoodsButton } from './buttons'

/** What the buttons of a catalogue goods item do. `reload` is called after changes, to reload the list. */
export function useCardActions(reload: () => unknown, from: { isSuper?: boolean } = {}) {
  // Injected, so `useCardActions` has to be called during a component's setup.
  const router = useRouter()

  async function send(path: string, { id: ids }: GoodsItem, done: string) {
    await $api.call(API_GOODS + path, { ids })
    $toast(done)
  }

  /** Actions that change the goods item: the list is reloaded after them. */
  const changes: Partial<Record<GoodsButton, (item: GoodsItem) => Promise<unknown>>> = {
    shelf: (item) => changeShelf(item),
    ignore: ({ id }) => goodsIgnore(id),
    recover: ({ id }) => goodsRecover(id),
    submit: (item) => send('/goods/goodsConfirm/', item, '提交成功'),
    subReview: (item) => send('/goods/subQuote/', item, '提交审核成功'),
  }
  // A button listed in both tables would run twice, first with its entry here.
  const looks: Partial<Record<GoodsButton, (item: GoodsItem) => Promise<unknown>>> = {
    sync: ({ id }) => router.push(pageInput('syncShop', { ids: id, sync: '0', isSuper: from.isSuper })),
    merge: (item) => router.push(pageInput('goodsListMerge', { item })),
    changePrice: changePrices,
    priceTrends: showTrendOf,
    history: showHistory,
  }

  async function act(button: GoodsButton, item: GoodsItem) {
    await looks[button]?.(item)
    const change = changes[button]
    if (!change) return
    // A rejection, for instance when the user declines to ignore the item, ends `act` here, and
    // the list isn't reloaded.
    await change(item)
    await reload()
  }

  return { act }
}
