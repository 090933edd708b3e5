import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { useSubmit } from '@/composables/useSubmit'
import { useClaimStore } from '@/store/modules/claim'
import type { ClaimRecord } from '@/types/claim'
import { $confirmNew } from '@/utils/dialog'
import { $toast, underMask } from '@/utils/toast'

/** What the user can do with a claim, in a list or on its own page. `renew` loads the shown claims again. */
export function useClaimActions(
  claim: () => Pick<ClaimRecord, 'order_id' | 'delivery_id'>,
  renew: () => unknown,
) {
  const router = useRouter()
  const store = useClaimStore()
  const { submit } = useSubmit()

  function open(page: 'claimDetail' | 'claimForm') {
    const { order_id: orderId, delivery_id: deliveryId } = claim()
    return router.push(pageInput(page, { orderId, deliveryId }))
  }

  const withdraw = () =>
    submit(async () => {
      const { order_id, delivery_id } = claim()
      await $confirmNew({ title: '确认撤销理赔吗？' })
      await underMask(() => store.rollBackClaim({ order_id, delivery_id }))
      $toast('撤销成功')
      void renew()
    })

  return { open, withdraw }
}
