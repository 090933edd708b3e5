import { computed, onActivated, ref, shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { onStepBack, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useStockStore } from '@/store/modules/stock'
import type { CostCardGoods, StockChannel, StockOrderLine } from '@/types/stock'
import { hasFields, listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { $toast, needTicked, underMask } from '@/utils/toast'
import { useChosen, withEntered } from '../useChosen'
import { readLocal, readOnline, refusalOf } from './relating'

export type PickerSource = 'object' | 'local_goods' | 'online_goods' | 'location'

export interface PickerInput {
  /** What is listed: stock items, goods of the catalogue or of an online shop, or what a warehouse has. */
  data_sources: PickerSource
  /** The purpose: manage items, say which of them goods consume ("relation"), fill a shelf, or a supplier's items. */
  page_type: 'item_management' | 'relation' | 'location' | 'supplierForm'
  name: string
  /** Ids of the shelf slot to fill, and of its warehouse. */
  id: string
  warehouse_id: string
  /** The goods item whose stock items are chosen, as JSON, and the index of its SKU. */
  relative_good: string
  sku_index: string
  goods_id: string
  goods_sku_id: string
  /** Id of the online shop that sells the goods item. */
  channel_id: string
  keyword: string
  /** Position of the supplier's form in the browser history, to go back to it in the end. */
  from: string
}

/** List of stock items or goods, to manage or choose from. `isSearch`: the page shows search results. */
export function usePicker(isSearch: boolean) {
  const router = useRouter()
  const store = useStockStore()
  const input = usePageInput<PickerInput>().value
  const { page_type, id, warehouse_id, goods_id, goods_sku_id } = input
  const handed = store.orderSubmitData
  const source = input.data_sources || 'object'
  /** Whether the user chooses the stock items that a goods item consumes. */
  const isCard = !!input.relative_good
  const isManaging = page_type === 'item_management' && !isCard

  /** The rows that the shelf slot, SKU, document or supplier has already. A tap removes one. */
  const related = shallowRef<CostCardGoods[]>([])
  const channel = shallowRef<StockChannel>()
  const { chosen, isChosen, toggle } = useChosen<CostCardGoods>()

  async function readRelated(): Promise<object[]> {
    if (page_type === 'location') return store.locationDetail({ id, warehouse_id })
    if (isCard) return listOf((await store.consumeDetail({ goods_id, sku_id: goods_sku_id })).goods)
    if (page_type === 'supplierForm') return handed.goods || []
    return []
  }
  /** Loads `related`. Until then nothing can be chosen, or saving would lose those rows. */
  const opening = useLoad(async () => {
    const [known, channels] = await Promise.all([
      readRelated(),
      source === 'online_goods' ? store.channelList() : [],
      // After a reload of the page the stock settings aren't loaded yet.
      hasFields(store.initSetting) || store.setting().catch(() => {}),
    ])
    related.value = known as CostCardGoods[]
    channel.value ??= Object.values(channels).find(({ list }) => list?.length)?.list![0]
    return { channels }
  })

  const isEditing = ref(false)
  const isTicking = computed(() => isEditing.value || (page_type !== 'relation' && !isManaging))
  const isRelated = (row: CostCardGoods) => related.value.some((each) => String(each.id) === String(row.id))
  const isTicked = (row: CostCardGoods) => isChosen(row) || isRelated(row)
  const clear = () => void (chosen.value = [])
  function edit() {
    isEditing.value = !isEditing.value
    clear()
  }

  async function relate(row: CostCardGoods) {
    const skus = listOf(row.skus)
    const names = skus.map((sku) => sku.name ?? '')
    const at = skus.length > 1 ? Number((await pickOne({ title: '请选择规格', itemData: names })).key) : 0
    const sku = skus[at] ?? {}
    const isOnline = source === 'online_goods'
    const ids = isOnline ? readOnline(row, sku, store.isOn('goods_sync_mode')) : readLocal(row, sku)
    await router.push(
      pageInput('stockRelativeGoods', {
        ...ids,
        name: '商品关联',
        sku_index: at,
        page_type: 'item_management',
        relative_good: JSON.stringify(row),
        channel_id: isOnline ? channel.value?.id : '',
      }),
    )
  }

  const openItem = (item: string | number = '') => router.push(pageInput('stockSubstanceFrm', { id: item }))

  async function tap(row: CostCardGoods) {
    const refusal = refusalOf(row)
    if (refusal) return $toast(refusal)
    if (page_type === 'relation') return relate(row)
    if (!isTicking.value) return openItem(row.id)
    if (isRelated(row)) related.value = related.value.filter((each) => String(each.id) !== String(row.id))
    else toggle(row)
  }

  /** The shelf slot, document or supplier for which the user chooses; the next page gets it with the chosen lines. */
  const header = page_type === 'location' ? { supplier: true, position: true } : handed.params
  /** A search page is replaced by the next page; other pages stay in the history. */
  const goOn = isSearch ? router.replace : router.push
  async function confirm() {
    // `number` is what the warehouse has of an item. The shelf slot has none of the added items yet.
    const added = page_type === 'location' ? chosen.value.map((row) => ({ ...row, number: 0 })) : chosen.value
    const rows = [...related.value, ...added]
    if (!rows.length) return $toast('请先选择一个商品')
    const { name, sku_index, relative_good, channel_id, from } = input
    if (isCard) {
      const card = {
        page_type,
        sku_index,
        relative_good,
        goods_id,
        goods_sku_id,
        channel_id,
        checked_data: rows,
      }
      handedCard = rows
      return goOn(pageInput('stockObjectRelationForm', { name: '商品关联', ...card }))
    }
    const { params, goods } = store.orderSubmitData
    const before = params === header ? goods : ''
    handedOn = withEntered(rows, before)
    store.setOrderSubmit({ params: header, goods: handedOn })
    await goOn(pageInput('stockEditGoods', { name, id, page_type, from }))
  }

  /** The lines of the cost card that the next page edits. It removes items from this very list. */
  let handedCard: CostCardGoods[] | undefined
  onActivated(() => {
    if (!handedCard) return
    const left = new Set(handedCard.map((row) => String(row.id)))
    const isLeft = (row: CostCardGoods) => left.has(String(row.id))
    related.value = related.value.filter(isLeft)
    chosen.value = chosen.value.filter(isLeft)
    handedCard = undefined
  })

  let handedOn = handed.goods || []
  // When the user returns from the page with the lines, take over items that a search there has added, and
  // drop items that were deleted there.
  onActivated(() => {
    const { params, goods } = store.orderSubmitData
    const isForLines = page_type === 'supplierForm' || page_type === 'location'
    if (!isForLines || params !== header || !goods) return
    const idsOf = (lines: StockOrderLine[]) => new Set(lines.map((line) => String(line.id)))
    const [before, now] = [idsOf(handedOn), idsOf(goods)]
    const isLeft = (row: CostCardGoods) => !before.has(String(row.id)) || now.has(String(row.id))
    const added = goods.filter((line) => !before.has(String(line.id)))
    related.value = related.value.filter(isLeft)
    chosen.value = [...chosen.value.filter(isLeft), ...(added as CostCardGoods[])]
    handedOn = goods
  })

  /** Deleting the ticked items was requested, but not confirmed: they may be gone. */
  let isInDoubt = false
  /** Unticks items that are no longer listed: the user couldn't, and deleting them again would be refused. */
  function untickGone(rows: CostCardGoods[]) {
    const listed = new Set(rows.map((row) => String(row.id)))
    if (isInDoubt) chosen.value = chosen.value.filter((row) => listed.has(String(row.id)))
    isInDoubt = false
  }

  const { submit } = useSubmit()
  /** Deletes the ticked items after asking. `renew` reloads the list. */
  const remove = (renew: () => unknown) =>
    submit(async () => {
      needTicked(chosen.value, '请先选择一个商品')
      await $confirmNew({ message: '确定要删除吗?', messageAlign: 'center' })
      const ids = chosen.value.map((row) => row.id)
      const isHere = onThisPage()
      isInDoubt = true
      await underMask(() => store.goodsDeletes({ ids }))
      isInDoubt = false
      clear()
      $toast('删除成功')
      if (isHere()) void renew()
    })

  const back = useBack()
  // Stepping back means that nothing was chosen, so restore the data that the page was given.
  onStepBack(() => store.setOrderSubmit({ ...handed, cover: true }))

  return {
    input,
    source,
    isCard,
    isManaging,
    related,
    opening,
    channel,
    chosen,
    isEditing,
    isTicking,
    isTicked,
    clear,
    edit,
    openItem,
    tap,
    confirm,
    untickGone,
    remove,
    back,
  }
}
