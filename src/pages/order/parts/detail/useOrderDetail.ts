import { nextTick, onScopeDispose, shallowReactive } from 'vue'
import { showFailure } from '@/api'
import { orderAsked } from '@/components/order/changeOrder'
import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import { takeOpening, type DetailInput } from '@/components/order/detail/openDetail'
import { subOrders } from '@/components/order/detail/subOrders'
import { readOrder, renewOrder } from '@/components/order/list/orderPages'
import { useBusEvent } from '@/composables/useBusEvent'
import type { OrderDetail } from '@/types/orderDetail'
import type { Failure } from '@/types/reply'
import { debounce, showsAfter } from '@/utils/timing'

type Opening = ReturnType<typeof takeOpening>

/** What the opener has on show. A merged order looks other than that, and revealed data would be masked again. */
function startWith({ known }: NonNullable<Opening>, { orderInfo = {} }: DetailInput) {
  const isRevealed = Object.keys(orderInfo).length > 0
  if (isRevealed || Number(known.is_group) === 1) return
  // Its greeting card brings a button with it, which must not push others aside later.
  return readOrder({ ...known, card: known.extra?.[1] }) as OrderDetail
}

/** One order, kept up to date. */
export function useOrderDetail(input: DetailInput) {
  const opening = takeOpening(input.orderId)
  const state = shallowReactive({
    order: opening && (opening.whole ?? startWith(opening, input)),
    /** All about the order has come, not only what its opener knew. */
    isWhole: !!opening?.whole,
    /** Why the order can't be shown, or isn't up to date. */
    problem: '',
    /** The user asks again, and hears of it when that fails too. */
    retry: () => load(true),
    /** Answers whether the order can be worked with, once that is known. */
    async ready() {
      if (!state.isWhole) await loading
      if (!state.isWhole) await load(true)
      return state.isWhole
    },
  })
  let newest = 0
  let answered = 0
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  /** An order that is found by its barcode tells its id itself. */
  const idNow = () => state.order?.id ?? String(input.orderId ?? '')

  async function load(isAsked = false, first?: Opening) {
    const id = idNow()
    if (!id && !input.barcode) return void (state.problem = '订单不存在')
    const turn = ++newest
    const tell = first?.tell ?? orderAsked(id)
    try {
      const address = id ? { orderId: id } : { barcode: input.barcode }
      const loaded = await (first?.loading ?? loadOrderDetail(address))
      // One that a newer request has overtaken still counts: news can keep coming.
      if (turn < answered) return
      answered = turn
      state.order = state.isWhole ? renewOrder(loaded, state.order) : loaded
      Object.assign(state, { isWhole: true, problem: '' })
      void nextTick(tell)
    } catch (error) {
      if (turn <= answered || isLeft) return
      if (isAsked || !state.problem) showFailure(error)
      fail(error as Failure)
    }
  }

  function fail(error: Failure) {
    state.problem = error.message || '订单加载失败'
    // The service refuses it: what the opener knew is no longer so.
    if (!state.isWhole && error.errno !== undefined) state.order = undefined
  }

  const isAbout = (id?: string) =>
    !id || id === idNow() || Object.values(subOrders(state.order ?? {})).some((order) => order.id === id)
  const renew = debounce(() => load(), 20)
  useBusEvent('resetOrder', ({ id } = {}) => isAbout(id) && renew())
  // News don't say of which order; a new one is another.
  useBusEvent('refreshOrder', (status) => status !== 'created' && renew())
  useBusEvent('appResume', renew)

  const loading = load(false, opening)
  showsAfter(loading)
  return state
}
