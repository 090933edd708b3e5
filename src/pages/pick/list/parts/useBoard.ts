import { computed, ref, watch } from 'vue'
import { useFresh } from '@/composables/useFresh'
import { useBusEvent } from '@/composables/useBusEvent'
import { makeLoad, type Load } from '@/composables/useLoad'
import { usePagedList } from '@/composables/usePagedList'
import { useSubmit } from '@/composables/useSubmit'
import { useBatch } from '@/components/pick/batch/useBatch'
import { usePickStore } from '@/store/modules/pick'
import type { PickOrder, PickSummary, PickTab } from '@/types/pick'
import { currentDay } from '@/utils/currentDay'
import { hasFields } from '@/utils/data'
import { service } from '@/utils/service'
import { askTwice, debounce } from '@/utils/timing'
import { $toast, underMask } from '@/utils/toast'

type Id = number | string

const TABS: { key: PickTab; title: string; count?: Id }[] = [
  { key: 'will_get_num', title: '待领取' },
  { key: 'will_pick_num', title: '待拣货' },
  { key: 'picking_num', title: '拣货中' },
  { key: 'done_num', title: '已完成' },
]
const PAGE_SIZE = 10

const getNumber = () => service.getPickInfo().pick_sn ?? ''

/** The orders for the pickers of a shop by status, and those that are being picked on this phone. */
export function useBoard() {
  const pick = usePickStore()
  const { submit } = useSubmit()
  const tab = ref<PickTab>('will_get_num')

  const counters: Load<PickSummary> = makeLoad(async () => {
    const ask = () => pick.pickGetSummary({ pick_sn: getNumber() })
    const reply = await askTwice(ask).catch(() => ({}) as PickSummary)
    return hasFields(reply.summary) ? reply : (counters.data ?? {})
  })
  /** Seconds after which an order is late. */
  const overtime = computed(() => counters.data?.outTime ?? 0)

  const tabs = computed(() => {
    const known = counters.data?.summary
    // Until the first reply it isn't known which tabs there are, but the lists below them are needed: keep all
    // tabs, without titles.
    if (!counters.data) return TABS.map((each) => ({ ...each, title: '' }))
    // The counters failed to load: show all tabs without numbers.
    if (!known) return TABS
    return TABS.filter(({ key }) => known[key]).map((each) => {
      const { num = 0 } = known[each.key]!
      return { ...each, count: Number(num) === 0 ? '--' : num }
    })
  })
  watch(tabs, (shown) => {
    if (shown.length && !shown.some(({ key }) => key === tab.value)) tab.value = shown[0]!.key
  })

  const listOf = (pick_status: 0 | 1 | 3, options = {}) =>
    usePagedList(async (page) => {
      if (page === 1) void counters.load()
      const pick_sn = pick_status === 3 ? getNumber() : ''
      const orders = (await pick.pickGetOrderList({ pick_status, page, pick_sn })).data ?? []
      return {
        rows: orders.map((order) => ({ ...order, id: order.saas_order_id })),
        isLast: orders.length < PAGE_SIZE,
      }
    }, options)
  const lists = {
    will_get_num: listOf(0),
    // "开始拣货" starts all these orders at once, and the text beside it counts them: so load them all.
    will_pick_num: listOf(1, { isWhole: true, isFree: true }),
    done_num: listOf(3),
  }
  const batch = useBatch({ getNumber, onSent: counters.load })

  const renew = () => (tab.value === 'picking_num' ? counters.load() : lists[tab.value].renew())
  useFresh(() => (tab.value === 'picking_num' ? batch.renew() : renew()))
  const renewSoon = debounce(renew)
  useBusEvent('update_picker_order', renewSoon)
  useBusEvent('appResume', renewSoon)
  watch(currentDay, renewSoon)
  watch(
    tab,
    (now) => {
      void renew()
      if (now === 'picking_num') void batch.open()
    },
    { immediate: true },
  )

  /** Takes orders off the list of a tab when they have moved on to the next: one, or all if `id` is empty. */
  const drop = ({ rows, setRows }: (typeof lists)['will_get_num'], id: Id) =>
    setRows(rows.value.filter((order) => id && order.id !== id))

  /** Id of the order claimed last. Its card can stay visible for a moment, so a second tap is ignored. */
  let taken: Id | undefined
  const claim = ({ saas_order_id: id }: PickOrder) =>
    submit(async () => {
      const { rows } = lists.will_get_num
      // An empty id would claim all orders.
      if (!id || (id === taken && !rows.value.some((order) => order.id === id))) return
      await underMask(() => pick.pickGetSubmit({ order_str: id, pick_status: '1' }))
      taken = id
      $toast('订单领取成功')
      drop(lists.will_get_num, id)
      renewSoon()
    })

  async function start(order_str: Id) {
    await underMask(async () => {
      const { pickSn } = await pick.pickGetSubmit({ order_str, pick_status: '2' })
      service.setPickInfo({ pick_sn: pickSn || getNumber() })
    })
    drop(lists.will_pick_num, order_str)
    tab.value = 'picking_num'
  }
  const startAll = () => submit(() => start(''))
  const startOne = ({ saas_order_id: id }: PickOrder) => submit(async () => void (id && (await start(id))))

  return { tab, tabs, overtime, lists, batch, claim, startAll, startOne }
}
