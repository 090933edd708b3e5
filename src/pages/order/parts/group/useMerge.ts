import { computed, onScopeDispose, reactive, ref } from 'vue'
import { $api } from '@/api'
import { amountOf } from '@/components/delivery/dispatch/quotes'
import { agreeToCall } from '@/components/delivery/dispatch/lastLook'
import { callCouriers } from '@/components/delivery/dispatch/useDispatchEntry'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { useSubmit } from '@/composables/useSubmit'
import { useAccountStore } from '@/store/modules/account'
import type { DispatchRider } from '@/types/courier'
import type { GroupProvider, GroupQuote, MapOrder, OrderGroup } from '@/types/group'
import type { Failure } from '@/types/reply'
import { withLists } from '@/utils/data'
import { $loading, $toast, underMask } from '@/utils/toast'

/** Some orders have left the selection, and the price was for all: the user must see the new one first. */
const PRICED_ANEW = '其余订单重新计价后，请再次下单'

/** How many orders one courier takes at most. */
const MOST = 10

/** A courier company with its price for the group. */
export interface ProviderRow extends GroupProvider, Omit<GroupQuote, 'amount'> {
  /** In yuan. */
  amount?: number
  /** The price has arrived, or failed to load. */
  isQuoted?: boolean
}

interface MergeOptions {
  /** The shop where the orders wait, and the back end that merges them. */
  place: () => { shopId: number | string; baseUrl: string }
  /** The orders were dispatched. */
  onSent: (orders: MapOrder[]) => void
  /** The answer was lost: the orders may have been dispatched or not. */
  onLost: () => void
}

/** Whether staff must choose a rider: own riders are selected, and they don't take orders themselves. */
const needsRider = (row?: ProviderRow) =>
  !!row?.isQuoted && row.tag === 'rider' && !(Number(row.dispatch_type) > 0)

/** Merges orders for one courier. Both back ends take the ids unchanged, including the "e". */
export function useMerge({ place, onSent, onLost }: MergeOptions) {
  const { riderSelector, openRemarkSelector, deliveryErrno, tellUnsent } = useDeliveryPickers()
  const { isSending, submit } = useSubmit()
  const account = useAccountStore()

  const container = ref<MapOrder[]>([])
  const groups = ref<OrderGroup>({})
  /** The selected orders have no group and no price, because loading has failed. */
  const isFailed = ref(false)
  const deliveryList = ref<ProviderRow[]>([])
  const currentDelivery = ref<ProviderRow>()
  const currentRemark = ref('')
  const btnStr = ref('配送下单')
  /** Ids of the orders for which `deliveryList` was loaded. */
  const groupedIds = ref('')
  /** The rider chosen last, who is offered first the next time. */
  let rider: Partial<DispatchRider> = {}
  let newest = 0
  /** The user has left the page. */
  let isGone = false
  /** The requests for prices. They end once they aren't needed: they would take the connections that others need. */
  let pricing = new AbortController()

  const selectedIds = computed(() => container.value.map(({ id }) => String(id)))
  const joinedIds = () => selectedIds.value.join(',')

  const nameButton = (text: string) =>
    void (btnStr.value = needsRider(currentDelivery.value) ? '选择配送员' : text)

  /** Also makes late replies count as outdated: they belong to the former selection. */
  function clearGroup() {
    newest++
    pricing.abort()
    $loading.close()
    groups.value = {}
    isFailed.value = false
    deliveryList.value = []
    currentDelivery.value = undefined
  }

  async function getDeliveryAmount(row: ProviderRow, ids: string, shop_id: number | string) {
    const controller = pricing
    const { id: logistic_id, tag: logistic_tag } = row
    const fields = { ids, shop_id, logistic_id, logistic_tag, delivery_time: 0 }
    let quote: GroupQuote
    try {
      const path = `${place().baseUrl}/group/amount/`
      quote = (await $api.call<GroupQuote>(path, fields, 'get', controller)).data ?? {}
    } catch {
      if (controller.signal.aborted) return
      quote = { code: -1 }
    }
    if (!deliveryList.value.includes(row)) return
    const { amount, coupon, preId, dispatch_type, code, message } = quote
    Object.assign(row, { amount: amountOf(amount), coupon, preId, dispatch_type, isQuoted: true })
    if (Number(code)) Object.assign(row, { code, message: message || '计价失败' })
    nameButton('立即配送')
  }

  function renderDeliveryAmount(logistics: GroupProvider[], ids: string, shopId: number | string) {
    groupedIds.value = ids
    deliveryList.value = logistics
    const rows = deliveryList.value
    currentDelivery.value = rows.findLast(({ is_default }) => Number(is_default) === 1) ?? rows[0]
    askPrices(shopId)
  }

  /** Requests the prices that are missing. */
  function askPrices(shopId: number | string) {
    pricing.abort()
    pricing = new AbortController()
    for (const row of deliveryList.value)
      if (!row.isQuoted) void getDeliveryAmount(row, groupedIds.value, shopId)
  }

  async function addGroups() {
    if (isGone) return
    if (!container.value.length) return clearGroup()
    const request = ++newest
    const ids = joinedIds()
    const { shopId, baseUrl } = place()
    pricing.abort()
    $loading.open()
    try {
      const fields = { ids, shop_id: shopId }
      const { data } = await $api.call<OrderGroup>(`${baseUrl}/group/groups/`, fields, 'get')
      if (request !== newest) return
      isFailed.value = false
      groups.value = withLists(data ?? {}, 'orders', 'logistics')
      renderDeliveryAmount(groups.value.logistics ?? [], ids, shopId)
      $loading.close()
    } catch (error) {
      if (request !== newest) return
      clearGroup()
      isFailed.value = true
      void deliveryErrno(error as Failure)
    }
  }

  function removeItem(...gone: Pick<MapOrder, 'id'>[]) {
    const ids = gone.map(({ id }) => String(id))
    container.value = container.value.filter(({ id }) => !ids.includes(String(id)))
    void addGroups()
  }

  /** Adds an order to the selection, or removes it. Returns false if the selection is full. */
  function toggle(order: MapOrder) {
    if (selectedIds.value.includes(String(order.id))) {
      removeItem(order)
      return true
    }
    if (container.value.length >= MOST) {
      $toast('最多可拼十单')
      return false
    }
    container.value = [...container.value, order]
    void addGroups()
    return true
  }

  function resetContainer() {
    container.value = []
    clearGroup()
  }

  function selectDelivery(row: ProviderRow) {
    currentDelivery.value = row
    nameButton('配送下单')
  }

  async function openRemark() {
    currentRemark.value = await openRemarkSelector({ remark: currentRemark.value })
  }

  async function submitDeliveryMerge(row: ProviderRow, rider_id: number | string = 0) {
    const { shopId, baseUrl } = place()
    const orders = container.value
    const fields = {
      ids: joinedIds(),
      shopId,
      rider_id,
      remark: currentRemark.value,
      logistic_id: row.id,
      logistic_tag: row.tag,
      preId: row.preId || 0,
      amount: row.amount ?? '',
      deliveryTime: 0,
      sns: orders.map(({ sn }) => sn).join(','),
    }
    const ids = selectedIds.value
    const agreed = await agreeToCall(...ids.map((id) => ({ id })))
    if (agreed.length < ids.length) {
      removeItem(...orders.filter(({ id }) => !agreed.includes(String(id))))
      return $toast(PRICED_ANEW)
    }
    try {
      if (!(await callCouriers(ids, `${baseUrl}/group/sends/`, fields))) return
      $toast('一取多投下单成功')
      removeItem(...orders)
      onSent(orders)
    } catch (error) {
      if (isGone) return tellUnsent(error as Failure, ids)
      if (error !== 'close') return void deliveryErrno(error as Failure)
      removeItem(...orders)
      onLost()
    } finally {
      btnStr.value = '配送下单'
    }
  }

  /** Only the quote tells whether a rider must be chosen: without it the orders could leave without one. */
  const canSubmit = computed(
    () => !!currentDelivery.value?.isQuoted && groupedIds.value === joinedIds() && !isSending.value,
  )

  async function doSubmit() {
    const row = currentDelivery.value
    if (!row || !canSubmit.value) return
    if (!account.supportOrderDelivery) return $toast('您没有配送下单的权限')
    const { shopId } = place()
    const send = (chosen?: DispatchRider) =>
      submit(() => {
        pricing.abort()
        return underMask(() => submitDeliveryMerge(row, chosen?.id)).finally(() => askPrices(shopId))
      })
    if (!needsRider(row)) return send()
    const sendWith = async (chosen: DispatchRider) => {
      // The sheet with the riders lies over the new price.
      if (!deliveryList.value.includes(row)) return $toast(PRICED_ANEW)
      rider = chosen
      await send(chosen)
    }
    pricing.abort()
    const choice = riderSelector({ orderId: joinedIds(), shopId, rider, again: sendWith })
    await sendWith(
      await choice.catch((how) => {
        askPrices(shopId)
        throw how
      }),
    )
  }

  onScopeDispose(() => {
    isGone = true
    clearGroup()
  })

  return reactive({
    isSending,
    container,
    selectedIds,
    groups,
    isFailed,
    deliveryList,
    currentDelivery,
    currentRemark,
    btnStr: computed(() => (isSending.value ? '正在下单...' : btnStr.value)),
    canSubmit,
    toggle,
    removeItem,
    resetContainer,
    selectDelivery,
    openRemark,
    doSubmit,
  })
}

export type Merge = ReturnType<typeof useMerge>
