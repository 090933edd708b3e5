import { computed, onScopeDispose, reactive, ref } from 'vue'
import { changeListed } from '@/composables/listChanges'
import { sendFrom } from '@/composables/sendButtons'
import { makeLoad, type Load } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { usePickStore } from '@/store/modules/pick'
import { level } from '@/styles/tokens'
import type { PickGoods, PickOutMap } from '@/types/pick'
import { hasFields } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { openSheet, Popup, type PopupObject } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import CheckPicked from '../goods/CheckPicked.vue'
import ReportGoods from '../goods/ReportGoods.vue'
import { ALL, isUnchanged, keepMarks, piecesOf, readPages, tickedLines, type BatchGoods } from './goods'

/** The goods of all orders, or of one. The picker's marks stand on their lines. */
export interface BatchPage extends Load<BatchGoods> {
  key: string
  title: string
}

interface Host {
  /** The number under which orders are picked together. */
  getNumber(): string
  /** Only this one of them. */
  order?: string
  /** A page that is shown again is as it was; otherwise it is read again. */
  keepsPages?: boolean
  /** Goods were sent as picked or missing, whatever became of it. */
  onSent?(): void
}

export type Batch = ReturnType<typeof useBatch>

/** The orders that are picked together: their goods, what the picker ticks off, and what becomes of it. */
export function useBatch({ getNumber, order = '', keepsPages = false, onSent }: Host) {
  const pick = usePickStore()
  const { submit } = useSubmit()
  let pick_sn = ''
  const turnedTo = ref('')
  let basket: PopupObject<unknown> | undefined

  const outs = makeLoad<PickOutMap>(async () => (await pick.pickOutList({ pick_sn })).data ?? {})
  const pages: Load<BatchPage[]> = makeLoad(async () => {
    const entries = readPages(order ? {} : (await pick.pickTop({ pick_sn })).data)
    return entries.map((entry) => pages.data?.find(({ key }) => key === entry.key) ?? makePage(entry))
  })

  function makePage(entry: { key: string; title: string }) {
    const goods = makeLoad(async () => {
      const { data } = await pick.pickGet({ order_str: scopeOf(page), pick_sn })
      return reactive(keepMarks(data || {}, page.data))
    })
    const page: BatchPage = Object.assign(goods, entry)
    if (pick.left?.pick_sn === pick_sn) page.data = pick.left.goods[scopeOf(page)]
    return page
  }
  onScopeDispose(() => {
    const goods = pages.data?.map((page) => [scopeOf(page), page.data])
    if (goods) pick.left = { pick_sn, goods: Object.fromEntries(goods) }
  })

  /** The order whose goods a page shows; none for all. */
  const scopeOf = ({ key }: BatchPage) => (key === ALL ? order : key)

  const shown = computed(() => pages.data?.find(({ key }) => key === turnedTo.value) ?? pages.data?.[0])
  const isEmpty = computed(
    () => !!pages.data?.some(({ key, data }) => key === ALL && data && !hasFields(data)),
  )
  const canReport = computed(() => shown.value?.key === ALL)

  /** Pages that need not be read again. */
  const fresh = new Set<BatchPage>()

  async function readShown() {
    if (!shown.value) return
    fresh.add(shown.value)
    await shown.value.load()
  }

  const key = computed({
    get: () => shown.value?.key ?? '',
    set(next) {
      if (next === key.value) return
      turnedTo.value = next
      if (!keepsPages || !fresh.has(shown.value!)) void readShown()
    },
  })

  /** Reads again what is on show; the ticks stay. */
  async function refresh() {
    fresh.clear()
    await Promise.all([!order && outs.load(), readShown()])
  }

  /** Begins with all orders that are picked together now. Ticks stay as long as it is the same round. */
  async function open() {
    const number = getNumber()
    if (number !== pick_sn || isEmpty.value) {
      pages.data = outs.data = undefined
      turnedTo.value = ''
    }
    pick_sn = number
    await Promise.all([pages.load(), refresh()])
    if (pages.data) pick.left = undefined
    // The page that was on show may be gone, or the first ones have only come now.
    if (shown.value && !fresh.has(shown.value)) await readShown()
  }

  /** Also after a refusal, or when no answer came: an order may be finished by now. */
  function renew() {
    onSent?.()
    void open()
  }

  /** Once it is done, no tick and no page may offer the same again, even if nothing can be read just now. */
  async function send(run: () => Promise<unknown>, marks: Partial<PickGoods> = {}) {
    await changeListed(run, renew)
    for (const page of pages.data ?? []) if (page !== shown.value) page.data = undefined
    for (const line of tickedLines(shown.value?.data)) Object.assign(line, { is_checked: false, ...marks })
    turnedTo.value = ''
    // It shows what was picked before.
    basket?.closed()
    renew()
  }

  /**
   * A colleague may have been faster, an order been cancelled, an answer been lost: what has changed is sent only once
   * the picker has seen it.
   */
  async function lookAgain(page: BatchPage, lines: PickGoods[]) {
    await page.load()
    // Its failure has been shown.
    if (page.isFailed) throw {}
    if (isUnchanged(lines, page.data)) return
    renew()
    $toast('商品有变动，请核对后再确认')
    throw 'close'
  }

  const confirm = ({ hint, question }: { hint: string; question: string }) =>
    submit(async () => {
      const page = shown.value
      const lines = tickedLines(page?.data)
      if (!page || !lines.length) return $toast(hint)
      const sent = {
        order_str: scopeOf(page),
        pick_sn,
        goods_arr: JSON.stringify(lines),
        pick_status: '2',
      } as const
      await $confirmNew({ title: question, titleAlign: 'center', confirmBtnText: '确认' })
      await underMask(async () => {
        await lookAgain(page, lines)
        await send(() => pick.pickPickSubmit(sent), { is_pick: 1 })
      })
    })

  const report = ({
    getLines,
    hint,
    closesFirst = false,
  }: {
    getLines: (goods?: BatchGoods) => PickGoods[]
    hint: string
    /** Otherwise it closes once the service has taken the report. */
    closesFirst?: boolean
  }) =>
    submit(async () => {
      const number = pick_sn
      const page = shown.value
      const lines = getLines(page?.data)
      if (!page || !lines.length) return $toast(hint)
      const sendLines = async () => {
        await lookAgain(page, lines)
        await send(() => pick.pickOutSubmit({ pick_sn: number, goods_arr: JSON.stringify(lines) }))
      }
      await openSheet<void>((sheet) => {
        const { confirm, beforeClose } = sendFrom(sheet, closesFirst ? async () => {} : sendLines)
        return {
          component: ReportGoods,
          options: { render: lines, buttons: [{ text: '确认', class: 'primary', cb: confirm }] },
          title: '缺货上报',
          showFooter: true,
          zIndex: level.sheet,
          beforeClose,
        }
      })
      if (closesFirst) await underMask(sendLines)
    })

  /** Shows what is in the basket, above a footer that can still be used. */
  function openBasket(lines: PickGoods[], zIndex: number, onEnd?: () => void) {
    if (!lines.length) return void $toast('暂无已经拣货商品')
    for (const line of lines) line.pick_num = piecesOf(line)
    basket = Popup.new({
      id: 'page-popup',
      position: 'bottom',
      component: CheckPicked,
      options: { render: lines },
      title: `已拣${lines.length}件`,
      showHeader: true,
      showClose: true,
      closeOnClickOverlay: true,
      zIndex,
      onEnd,
    })
    basket.show()
    return basket
  }

  return {
    pages,
    outs,
    shown,
    key,
    isEmpty,
    canReport,
    keepsPages,
    open,
    refresh,
    confirm,
    report,
    openBasket,
  }
}
