import { nextTick, onScopeDispose, shallowReactive, watch } from 'vue'
import { showFailure } from '@/api'
import { orderAsked } from '@/components/order/changeOrder'
import { masked } from '@/components/order/contact/useOrderContact'
import { loadOrderDetail } from '@/components/order/detail/loadOrderDetail'
import { takeOpening, type DetailInput } from '@/components/order/detail/openDetail'
import { subOrders } from '@/components/order/detail/subOrders'
import { readOrder, renewOrder } from '@/components/order/list/orderPages'
import { useBusEvent } from '@/composables/useBusEvent'
import type { OrderDetail } from '@/types/orderDetail'
import type { Failure } from '@/types/reply'
import { currentDay } from '@/utils/currentDay'
import { debounce, showsAfter } from '@/utils/timing'

type Opening = ReturnType<typeof takeOpening>

/**
 * The order's record from the page that opened this one, to be shown until the whole order is loaded. Not for
 * merged orders, which look different here, nor if the customer's data were unmasked there: they would be masked again.
 */
function startWith({ known }: NonNullable<Opening>, { orderInfo = {} }: DetailInput) {
  const isRevealed = Object.keys(orderInfo).length > 0
  if (isRevealed || Number(known.is_group) === 1) return
  // A greeting card brings a button with it. Drawn later, the button would push others aside.
  return readOrder({ ...known, ...masked.get(known), card: known.extra?.[1] }) as OrderDetail
}

/** Loads the order of the page, and keeps it up to date. */
export function useOrderDetail(input: DetailInput) {
  const opening = takeOpening(input.orderId)
  const state = shallowReactive({
    order: opening && (opening.whole ?? startWith(opening, input)),
    /** The whole order is loaded: `order` is no longer the record from the page that opened this one. */
    isWhole: !!opening?.whole,
    /** Why the order can't be shown, or isn't up to date. */
    problem: '',
    /** For a tap on "重试": if loading fails again, the user is told so. */
    retry: () => load(true),
    /** Waits until the whole order is loaded. Resolves with whether that worked. */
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

  /** An order that was opened by its barcode has no id until it is loaded. */
  const idNow = () => state.order?.id ?? String(input.orderId ?? '')

  async function load(isAsked = false, first?: Opening) {
    const id = idNow()
    if (!id && !input.barcode) return void (state.problem = '订单不存在')
    const turn = ++newest
    const tell = first?.tell ?? orderAsked(id)
    try {
      const address = id ? { orderId: id } : { barcode: input.barcode }
      const loaded = await (first?.loading ?? loadOrderDetail(address))
      // An answer counts even if a newer request is on its way: while news keep coming, there always is one.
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
    // The service refuses the order, so the record from the page that opened this one is no longer true.
    if (!state.isWhole && error.errno !== undefined) state.order = undefined
  }

  const isAbout = (id?: string) =>
    !id || id === idNow() || Object.values(subOrders(state.order ?? {})).some((order) => order.id === id)
  const renew = debounce(() => load(), 20)
  useBusEvent('resetOrder', ({ id } = {}) => isAbout(id) && renew())
  // This event doesn't name the order. "created" is always about another one.
  useBusEvent('refreshOrder', (status) => status !== 'created' && renew())
  useBusEvent('appResume', renew)
  watch(currentDay, renew)

  const loading = load(false, opening)
  showsAfter(loading)
  return state
}
