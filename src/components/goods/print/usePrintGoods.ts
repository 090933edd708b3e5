import { getCurrentScope, onActivated, ref, shallowRef, watch } from 'vue'
import type { Query } from '@/api/HttpRequest'
import { useLoad } from '@/composables/useLoad'
import { usePagedList, type Page } from '@/composables/usePagedList'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsPage } from '@/store/modules/printer'
import type { ChannelCategory, PrintChannel, PrintGoods } from '@/types/printer'
import { listOf } from '@/utils/data'
import { $toast, underMask } from '@/utils/toast'

type Id = number | string

/** The ids of ticked goods, as a Pinia store keeps them. */
export interface Ticks {
  checkIds: Id[]
  isChecked(goods: PrintGoods): boolean
  checkItem(goods: PrintGoods): void
  resetCheckIds(): void
}

interface Source<Answer> {
  /** Fields of the request for goods. A screen sets its own fields in this object, then calls `restart`. */
  params: Query
  ticks: Ticks
  /** Ticks the goods of the last reply, not the whole list, or unticks everything. */
  checkAll(isOn: boolean): void
  /** Stores the goods of the last reply: `checkAll` ticks them, and the search looks through them. */
  keep(goods: PrintGoods[]): void
  getPage(params: Query): Promise<Answer>
  /** Type of the online shops to offer; all if not given. */
  channelType?: number
  /** Loads what else the screen needs before it shows goods. Called again for each chosen shop. */
  prepare?(): Promise<unknown>
  /** Request fields that change with the chosen shop, or with the chosen category. */
  forChannel?(channel: PrintChannel): Query
  forCategory?(category: ChannelCategory): Query
  onPage?(answer: Answer): void
  /** Called after the user has ticked or unticked these goods, or all if none are passed. */
  onTick?(goods?: PrintGoods): void
}

interface AnsweredPage<Answer> extends Page<PrintGoods> {
  sent: Query
  answer: Answer
}

const all: ChannelCategory = { id: '0', name: '全部' }

/** State of `PrintGoodsPage`: the goods of one online shop at a time, by category, and their ticks. */
export function usePrintGoods<Answer extends GoodsPage>(source: Source<Answer>) {
  const { params, ticks } = source
  const goodsStore = useGoodsStore()
  const channels = shallowRef<PrintChannel[]>([])
  const channel = shallowRef<PrintChannel>()
  const category = shallowRef(all)
  const checkedAll = ref(false)
  /** Whether a first request for goods has ended. */
  const hasRequest = ref(false)
  /** The fields of the last request for goods that was answered. */
  let asked = params

  const list = usePagedList<AnsweredPage<Answer>>(async (page) => {
    // The label printer's screen empties `page` when the category changes, and then asks without a page number.
    if (params.page !== '') params.page = page
    const sent = { ...params }
    const answer = await source.getPage(sent)
    const known = new Set(page > 1 ? listed().map(({ id }) => id) : [])
    return {
      // If somebody has re-sorted the goods since the last request, some arrive a second time: leave them out.
      rows: listOf(answer.goods).filter(({ id }) => !known.has(id)),
      isLast: Number(answer.total_page) <= Number(sent.page),
      sent,
      answer,
    }
  })
  const { rows } = list
  const listed = (): PrintGoods[] => rows.value

  function lookAtTicks() {
    checkedAll.value = rows.value.length > 0 && rows.value.every(ticks.isChecked)
  }
  // The search, which is a page of its own, may have changed the ticks.
  onActivated(lookAtTicks)
  watch(
    () => ticks.checkIds.length,
    (count) => count || (checkedAll.value = false),
  )

  const scope = getCurrentScope()
  /** The user has left the page: what the store keeps may be another page's by now. */
  const isClosed = () => scope?.active === false

  /** Resolves with whether goods of the current shop have arrived. */
  async function load(ask: typeof list.next) {
    const page = await ask()
    hasRequest.value = true
    // While the categories of a new shop load, goods of the former shop may still arrive: ignore them.
    if (!page || isClosed() || page.sent.id !== params.id) return false
    const { sent, answer } = page
    asked = sent
    params.offset = answer.cursor_id ?? 0
    source.keep(listOf(answer.goods))
    if (!answer.goods) $toast('当前页无商品，下拉加载下一页')
    source.onPage?.(answer)
    lookAtTicks()
    return true
  }

  function reload() {
    params.page = 1
    return load(list.reload)
  }

  /** Loads other goods. Forgets the old ones first, or "全选" and the search could still reach them. */
  function restart() {
    source.keep([])
    return load(list.restart)
  }

  /** Loads more goods. After a request without a page number it loads page 1 again, with its number. */
  const next = () => (params.page === '' ? reload() : load(list.next))

  /** The store keeps ticks and goods when the user leaves, but they must not be saved for another shop or printer. */
  function forget() {
    ticks.resetCheckIds()
    source.keep([])
  }
  forget()

  async function getCategories() {
    if (!channels.value.length) {
      const type = source.channelType
      channels.value = listOf((await goodsStore.getChannels(type ? { type } : {})).data)
      channel.value = channels.value[0]
    }
    const { value: id = 0, tag = '' } = channel.value ?? {}
    Object.assign(params, { id, tag })
    const [{ data }] = await Promise.all([goodsStore.getPlansCategory({ id, tag }), source.prepare?.()])
    return [all, ...listOf(data)]
  }
  const categories = useLoad(async () => {
    // Masked, so that no search opens meanwhile: it would save the new shop's goods for the former shop.
    const found = await underMask(getCategories)
    if (!isClosed()) void restart()
    return found
  })

  function onSelectChannel(chosen: PrintChannel) {
    forget()
    rows.value = []
    channel.value = chosen
    category.value = all
    Object.assign(params, { category: all.id, page: 1 }, source.forChannel?.(chosen))
    categories.data = undefined
    void categories.load()
  }

  function onChangeSide(chosen: ChannelCategory) {
    if (chosen === category.value) return
    ticks.resetCheckIds()
    category.value = chosen
    Object.assign(params, { category: chosen.id || chosen.name }, source.forCategory?.(chosen))
    void restart()
  }

  function onCheckItem(goods: PrintGoods) {
    ticks.checkItem(goods)
    lookAtTicks()
    source.onTick?.(goods)
  }

  function onCheckedAll() {
    checkedAll.value = !checkedAll.value
    source.checkAll(checkedAll.value)
    source.onTick?.()
  }

  return {
    channels,
    channel,
    categories,
    category,
    ...list,
    hasRequest,
    checkedAll,
    ticks,
    reload,
    restart,
    next,
    onSelectChannel,
    onChangeSide,
    onCheckItem,
    onCheckedAll,
    /** The fields of the last answered request for goods, for a search among these goods. */
    asked: () => asked,
  }
}
