/*
 * Asks the service which deliveries of an order can be claimed for, narrows them to one and opens
 * the place where its claim is made: a link or the claim form. With none, a toast ends it; with
 * exactly one, the sheet is skipped.
 */
import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'
import { useClaimStore } from '@/store/modules/claim'
import { level } from '@/styles/tokens'
import type { ClaimableDelivery } from '@/types/claim'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/**
 * Resolves with the row that the list emits as `select`, because `sheet.answer` is the listener.
 */
const openClaimList = (claimList: ClaimableDelivery[]) =>
  openSheet<ClaimableDelivery>((sheet) => ({
    title: '请选择需要理赔的配送',
    component: () => import('./ClaimList.vue'),
    options: { claimList },
    events: { select: sheet.answer },
    zIndex: level.delivery,
  }))

/** Starts a claim for compensation from a courier company (售后理赔). */
export function useClaim() {
  const router = useRouter()
  const store = useClaimStore()
  const { openLink } = useLink()

  /** Opens the claim for a delivery of an order. If several can be claimed for, the user chooses one. */
  async function applyClaim({ id: order_id }: { id: string }) {
    const { data } = await whileHere(underMask(() => store.getClaimApplyList({ order_id })))
    const deliveries = listOf(data)
    const [first] = deliveries
    if (!first) return $toast('暂无可理赔的配送')
    const chosen = deliveries.length > 1 ? await openClaimList(deliveries) : first
    if (chosen.claim_type === 'url') return openLink(chosen.link)
    // Both ids come from the chosen delivery, not from the argument; the form's page takes them in
    // camel case.
    const { delivery_id: deliveryId, order_id: orderId } = chosen
    await router.push(pageInput('claimForm', { deliveryId, orderId }))
  }

  return { applyClaim }
}
