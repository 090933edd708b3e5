import { computed, reactive, ref, shallowRef } from 'vue'
import { followed } from '@/composables/listChanges'
import { sendFrom } from '@/composables/sendButtons'
import { makeLoad, type Load } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { usePickStore } from '@/store/modules/pick'
import { level } from '@/styles/tokens'
import type { PickBatchGoods, PickGoods, PickOutMap, PickScope } from '@/types/pick'
import { hasFields, isObjectValueEqual, writeJson } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { openSheet, Popup, type PopupObject } from '@/utils/popup'
import { $toast, needTicked, underMask } from '@/utils/toast'
import CheckPicked from '../goods/CheckPicked.vue'
import ReportGoods from '../goods/ReportGoods.vue'
import { ALL, isUnchanged, keepMarks, piecesOf, readPages, tickedLines } from './goods'

/** A tab with the goods of all orders, or of one. The lines in `data` also hold the picker's ticks. */
export interface BatchPage extends Load<PickBatchGoods> {
  key: string
  title: string
  scope: PickScope
}

interface Host {
  /** The number (`pick_sn`) that the service has given to the orders that are picked together. */
  getNumber(): string
  /** Id of an order, to show only that one. */
  order?: string
  /** A tab that the user switches back to is shown as it was. By default it is reloaded. */
  keepsPages?: boolean
  /** Called after goods were sent as picked or missing, even if that failed. */
  onSent?(): void
}

export type Batch = ReturnType<typeof useBatch>

/** Orders that are picked together: their goods, the picker's ticks, and the reports that are sent. */
export function useBatch({ getNumber, order = '', keepsPages = false, onSent }: Host) {
  const pick = usePickStore()
  const { submit } = useSubmit()
  let pick_sn = ''

  const outs = makeLoad<PickOutMap>(async () => (await pick.pickOutList({ pick_sn })).data ?? {})
  const pages: Load<BatchPage[]> = makeLoad(async () => {
    const entries = readPages(order ? {} : (await pick.pickTop({ pick_sn })).data)
    return entries.map((entry) => pages.data?.find(({ key }) => key === entry.key) ?? makePage(entry))
  })

  function makePage(entry: { key: string; title: string }) {
    const scope = { order_str: entry.key === ALL ? order : entry.key, pick_sn }
    const goods = makeLoad(async () => {
      const { data } = await pick.pickGet(scope)
      return reactive(keepMarks(data || {}, page.data))
    })
    const page: BatchPage = Object.assign(goods, entry, { scope })
    // Restore what the tab held before, but not an empty list: there may be new goods by now, and an empty
    // list makes the page `pick/detail` leave for "拣货助手" at once.
    page.data = pick.seen.find(
      (former) => hasFields(former.data) && isObjectValueEqual(former.scope, scope),
    )?.data
    return page
  }

  const turnedTo = ref('')
  const shown = computed(() => pages.data?.find(({ key }) => key === turnedTo.value) ?? pages.data?.[0])
  const canReport = computed(() => shown.value?.key === ALL)
  const isEmpty = computed(
    () => !!pages.data?.some(({ key, data }) => key === ALL && data && !hasFields(data)),
  )

  /** Tabs that needn't be reloaded when the user switches to them. */
  const fresh = new Set<BatchPage>()

  async function readShown() {
    const page = shown.value
    if (!page || fresh.has(page)) return
    fresh.add(page)
    await page.load()
  }

  const key = computed({
    get: () => shown.value?.key ?? '',
    set(next) {
      if (next === key.value) return
      turnedTo.value = next
      if (!keepsPages) fresh.clear()
      void readShown()
    },
  })

  /** Reloads the current tab. The ticks stay. */
  async function refresh() {
    fresh.clear()
    await Promise.all([!order && outs.load(), readShown()])
  }

  /** Loads the orders that are picked together now. The ticks stay as long as `pick_sn` is the same. */
  async function open() {
    const number = getNumber()
    if (number !== pick_sn) pages.data = outs.data = undefined
    if (isEmpty.value) turnedTo.value = ''
    pick_sn = number
    await Promise.all([pages.load(), refresh()])
    if (pages.data) pick.seen = pages.data
    // The current tab may be gone, or the first tabs may only have arrived now.
    await readShown()
  }

  /** Called after something was sent, even if that failed: an order may be finished by now. */
  function renew() {
    onSent?.()
    void open()
  }

  /**
   * Reloads the goods before sending: a colleague may have been faster, an order cancelled, or an answer
   * lost. If something has changed, the picker must check it first.
   */
  async function send(
    page: BatchPage,
    lines: PickGoods[],
    run: (goods_arr: string) => Promise<unknown>,
    marks: Partial<PickGoods> = {},
  ) {
    await page.load()
    // The user has already been told of this failure.
    if (page.isFailed) throw {}
    if (!isUnchanged(lines, page.data)) {
      renew()
      $toast('商品有变动，请核对后再确认')
      throw 'close'
    }
    await run(writeJson(lines))

    // Remove the ticks and the other tabs' goods, so that nothing is sent twice, even if reloading fails now.
    for (const other of pages.data ?? []) if (other !== page) other.data = undefined
    for (const line of tickedLines(page.data)) Object.assign(line, { is_checked: false, ...marks })
    turnedTo.value = ''
    basket.value?.closed()
  }

  const confirm = ({ hint, question }: { hint: string; question: string }) =>
    submit(async () => {
      const lines = tickedLines(shown.value?.data)
      needTicked(lines, hint)
      const page = shown.value!
      await $confirmNew({ title: question, titleAlign: 'center', confirmBtnText: '确认' })
      const sendLines = (goods_arr: string) =>
        pick.pickPickSubmit({ ...page.scope, goods_arr, pick_status: '2' })
      await followed(() => underMask(() => send(page, lines, sendLines, { is_pick: 1 })))
    })

  /** `closesFirst`: the sheet closes before the report is sent. By default it closes once the service has accepted it. */
  const report = ({ hint, closesFirst = false }: { hint: string; closesFirst?: boolean }) =>
    submit(async () => {
      const lines = tickedLines(shown.value?.data)
      needTicked(lines, hint)
      const page = shown.value!
      const sendLines = () =>
        send(page, lines, (goods_arr) => pick.pickOutSubmit({ pick_sn: page.scope.pick_sn, goods_arr }))
      await openSheet<void>((sheet) => {
        const { confirm, beforeClose } = sendFrom(sheet, sendLines)
        const cb = closesFirst ? () => sheet.answer() : confirm
        return {
          component: ReportGoods,
          options: { render: lines, buttons: [{ text: '确认', class: 'primary', cb }] },
          title: '缺货上报',
          showFooter: true,
          zIndex: level.sheet,
          beforeClose,
        }
      })
      if (closesFirst) await followed(() => underMask(sendLines))
    })

  /** The popup with the picked goods, while it is open. */
  const basket = shallowRef<PopupObject<unknown>>()

  /** Shows the picked goods. `zIndex` must leave the page's footer usable. */
  function openBasket(lines: PickGoods[], zIndex: number) {
    if (!lines.length) return $toast('暂无已经拣货商品')
    for (const line of lines) line.pick_num = piecesOf(line)
    basket.value = Popup.new({
      id: 'page-popup',
      position: 'bottom',
      component: CheckPicked,
      options: { render: lines },
      title: `已拣${lines.length}件`,
      showHeader: true,
      showClose: true,
      closeOnClickOverlay: true,
      zIndex,
      onEnd: () => (basket.value = undefined),
    })
    basket.value.show()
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
    renew,
    confirm,
    report,
    basket,
    openBasket,
  }
}
