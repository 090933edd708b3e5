/*
 * Joins the category browser, the ticks and the actions for one online shop. Categories load
 * first; their arrival opens the first one, which brings its goods into `rows`. Actions go through
 * `change`, which renews the list afterwards, and those on ticked goods also pass through
 * `changeTicked`. New rows clear the ticks, so whatever reloads the list has to take the ticks
 * into account.
 */
import { toRaw, watch } from 'vue'
import { onBeforeRouteLeave, useRouter } from 'vue-router'
import { $api } from '@/api'
import { useGoodsBrowser } from '@/components/goods/browser/useGoodsBrowser'
import { deleteGoods, isOnShelf, productKey } from '@/components/goods/goodsActions'
import { useTicks } from '@/components/goods/useTicks'
import { cancelReading } from '@/composables/listChanges'
import { useFresh } from '@/composables/useFresh'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsCategory, GoodsItem, GoodsShop } from '@/types/goods'
import { listOf } from '@/utils/data'
import { $toast } from '@/utils/toast'
import { getProducts, paramsOf } from './products'
import { useProductActions } from './useProductActions'

/** The goods of one online shop, and the actions on them. */
export function useShopGoods(shop: GoodsShop) {
  const router = useRouter()
  const store = useGoodsStore()
  const params = paramsOf(shop)
  const { channel } = params

  const browser = useGoodsBrowser<GoodsItem>({
    isChildFirst: true,
    isWhole: true,
    getCategories: async () =>
      listOf((await $api.call<GoodsCategory[]>(`${API_GOODS}/product/category/`, { channel })).data),
    getPage: (page, { id: category, name: categoryName }) =>
      getProducts({ ...params, page, keyword: '', category, categoryName }),
  })
  const { categories, rows } = browser

  /** Loads the goods again. A shop without categories has no goods: then only the categories are loaded. */
  async function read(how: 'restart' | 'renew') {
    // When only the categories are loaded here, the watcher below goes on to the goods once they
    // arrive.
    if (categories.data?.length) await browser[how]()
    else await categories.load()
    return undefined
  }

  // The members after the spread replace those of `browser`, so that the page reloads through
  // `read` and a change of category first cancels the reading in progress.
  const source = {
    ...browser,
    reload: () => read('restart'),
    chooseParent(entry: GoodsCategory) {
      cancelReading()
      return browser.chooseParent(entry)
    },
  }

  // Missing categories count as an empty list, which empties the rows as well.
  watch(
    () => categories.data,
    (entries = []) => {
      if (!entries[0]) return browser.setRows([])
      void browser.chooseParent(entries[0])
      // The subcategories are only shown after a tap on the category.
      browser.children.value = []
    },
  )
  onBeforeRouteLeave(cancelReading)

  const ticks = useTicks(rows)
  // Remove all ticks when further goods arrive, because the user hasn't seen these yet.
  watch(rows, () => ticks.setAll(false), { flush: 'sync' })

  // Changes the items in place only after the service has accepted, so a failed call leaves the
  // shown status as it was.
  async function setShelf(items: GoodsItem[], status: 0 | 1) {
    const source_goods_ids = items.map(productKey)
    await $api.call(`${API_GOODS}/product/status/`, { source_goods_ids, channel, status })
    for (const item of items) item.sale_status = status
    $toast(status ? '上架成功' : '下架成功')
  }

  const renew = () => read('renew')
  // Not while goods are ticked: reloading would remove the ticks.
  useFresh(() => ticks.ids.value.length || renew())
  // Toggles a single item: one that is on the shelf is sent status 0, any other 1.
  const changeShelf = (item: GoodsItem) => setShelf([item], isOnShelf(item) ? 0 : 1)
  const act = useProductActions({ channel, changeShelf, renew })

  const { isSending, submit } = useSubmit()
  // The list is renewed only if `run` succeeds. The renewal isn't awaited, so the submission
  // doesn't last until the list is back.
  const change = (run: () => Promise<unknown>) =>
    submit(async () => {
      await run()
      void renew()
    })

  // Returns a handler that reads the ticks when it is tapped, not when `actions` is built. The
  // ticks are cleared after `run` succeeds, so a failure leaves the selection ready for another
  // try.
  const changeTicked = (run: (items: GoodsItem[]) => Promise<unknown>) => () =>
    change(async () => {
      ticks.needSome()
      await run(ticks.ticked.value)
      ticks.setAll(false)
    })

  // Throws instead of showing a toast, so that `changeTicked` stops before clearing the ticks and
  // nothing is renewed.
  async function remove(items: GoodsItem[]) {
    if (!store.mayStore('power_del', true)) throw { message: '该门店不能删除商品' }
    const ids = items.map(({ id }) => id)
    await deleteGoods(ids, '删除后只能去平台回收站恢复, 确定么？')
    // Takes the deleted goods out at once, ahead of the renewal. Filtering the raw array keeps
    // reactive proxies out of the new rows.
    browser.setRows(toRaw(rows.value).filter(({ id }) => !ids.includes(id)))
  }

  /** Has the service load the goods from the sales platform again. */
  async function refresh() {
    try {
      await $api.call(`${API_GOODS}/goods/clearcache/`, { channel, status: 0 })
    } catch (error) {
      // A cancelled request rejects with an empty object, and needs no message.
      throw Object.keys(error as object).length ? { message: '刷新失败' } : error
    }
    $toast('刷新成功')
  }

  function create() {
    if (!store.mayStore('power_goods', true)) return $toast('该门店不能创建商品')
    return router.push({ name: 'goodsForm' })
  }

  const actions = [
    { text: '上架', icon: 'ui-shelf-on', run: changeTicked((items) => setShelf(items, 1)) },
    { text: '下架', icon: 'ui-shelf-off', run: changeTicked((items) => setShelf(items, 0)) },
    { text: '删除', icon: 'order-delete', run: changeTicked(remove) },
    { text: '刷新', icon: 'ui-refresh', run: () => change(refresh) },
    { text: '新建', icon: 'add', run: create },
  ]

  // The picture on the page changes only once the service has stored it.
  async function savePicture(item: GoodsItem, picUrl: string) {
    await $api.call(`${API_GOODS}/product/thumb/`, { goodsId: item.source_id ?? '', picUrl, channel })
    item.thumb = picUrl
  }

  return { source, ticks, actions, isSending, act, savePicture }
}
