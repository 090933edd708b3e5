import { useTemplateRef } from 'vue'
import { $api } from '@/api'
import type QvrSwitch from '@/components/kit/QvrSwitch.vue'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useMissed } from '@/composables/useMissed'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import { $confirmNew } from '@/utils/dialog'

/** The switch for the review of new prices. It only moves once the service has saved the change. */
export function useReview() {
  const review = useLoad(async () => {
    const { data } = await $api.call<{ is_open?: number | string }>(`${API_GOODS}/set/openinfo/`)
    return Number(data?.is_open) === 1
  })
  useFresh(review.load)
  // If the answer to a change got lost, the switch may have failed to load after that, too.
  useMissed(review.load)

  const reviewSwitch = useTemplateRef<InstanceType<typeof QvrSwitch>>('reviewSwitch')
  const { isSending, submit } = useSubmit()

  function toggle() {
    reviewSwitch.value?.reset()
    const is_open = review.data ? 0 : 1
    return submit(async () => {
      if (!is_open) await $confirmNew({ title: '确认关闭报价审核吗?', titleAlign: 'center' })
      await $api.call(`${API_GOODS}/set/openSave/`, { is_open })
      review.data = !!is_open
      // A load that began before may still answer with the former state; this one overtakes it.
      void review.load()
    })
  }

  return { review, isSending, toggle }
}
