import { onActivated, ref, shallowRef, watch } from 'vue'
import type { Query } from '@/api/HttpRequest'
import { useLoad } from '@/composables/useLoad'
import { usePagedList, type Page } from '@/composables/usePagedList'
import { useGoodsStore } from '@/store/modules/goods'
import type { GoodsPage } from '@/store/modules/printer'
import type { ChannelCategory, PrintChannel, PrintGoods } from '@/types/printer'
import { listOf } from '@/utils/data'
import { $toast, underMask } from '@/utils/toast'

type Id = number | string

/** A store's list of ticked goods. */
export interface Ticks {
  checkIds: Id[]
  isChecked(goods: PrintGoods): boolean
  checkItem(goods: PrintGoods): void
  resetCheckIds(): void
}

interface Source<Answer> {
  /** What goods are asked for with. The page sets its own fields in it, and asks anew. */
  params: Query
  ticks: Ticks
  /** Ticks the goods of the page that came last, or none. */
  checkAll(isOn: boolean): void
  /** Keeps the goods of the page that came last. */
  keep(goods: PrintGoods[]): void
  getPage(params: Query): Promise<Answer>
  /** Which shops are offered. */
  channelType?: number
  /** What else the page needs before it shows goods; asked for again with every shop. */
  prepare?(): Promise<unknown>
  /** Fields that change with the shop, and with the category. */
  forChannel?(channel: PrintChannel): Query
  forCategory?(category: ChannelCategory): Query
  onPage?(answer: Answer): void
  /** The user has ticked or unticked these goods, or all. */
  onTick?(goods?: PrintGoods): void
}

interface AnsweredPage<Answer> extends Page<PrintGoods> {
  sent: Query
  answer: Answer
}

const all: ChannelCategory = { id: '0', name: '全部' }

/** The goods of one online shop at a time, by category, to be ticked: what the pages that sort goods for printing share. */
export function usePrintGoods<Answer extends GoodsPage>(source: Source<Answer>) {
  const { params, ticks } = source
  const goodsStore = useGoodsStore()
  const channels = shallowRef<PrintChannel[]>([])
  const channel = shallowRef<PrintChannel>()
  const category = shallowRef(all)
  const checkedAll = ref(false)
  /** Goods have been asked for once. */
  const hasRequest = ref(false)
  /** What the page that came last was asked for with. */
  let asked = params

  const list = usePagedList<AnsweredPage<Answer>>(async (page) => {
    // After a change of category some services are asked without a number.
    if (params.page !== '') params.page = page
    const sent = { ...params }
    const answer = await source.getPage(sent)
    const known = new Set(page > 1 ? listed().map(({ id }) => id) : [])
    return {
      // A list that was sorted anew since the former page brings some goods again.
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
  // The search page shares them.
  onActivated(lookAtTicks)
  watch(
    () => ticks.checkIds.length,
    (count) => count || (checkedAll.value = false),
  )

  /** Answers whether the goods came. */
  async function load(ask: typeof list.next) {
    const page = await ask()
    hasRequest.value = true
    // Goods of a former shop may come while the next one's categories are asked for.
    if (!page || page.sent.id !== params.id) return false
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

  /** For other goods: those on show must not be ticked, nor bound, as if they were these. */
  function restart() {
    source.keep([])
    return load(list.restart)
  }

  /** Without a number the first page came: the next call brings it again. */
  const next = () => (params.page === '' ? reload() : load(list.next))

  /** Both outlive their pages: what was listed or ticked for another shop or printer must not be bound for this one. */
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
    // A search opened meanwhile would take the goods that are coming for those of the former shop.
    const found = await underMask(getCategories)
    void restart()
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
    /** For a search in the goods that came last. */
    asked: () => asked,
  }
}
