/*
 * Turns the taps on a production order's card into requests, questions, sheets and page changes.
 * Begin, pause and a finish without photos go through `change`, which shows its message only after
 * the request has succeeded; the sheets opened from here send for themselves. `order` is a getter,
 * so an action reads the row as it is at the tap. Beginning and finishing need a maker who is on
 * duty, pausing doesn't.
 */
import { useRouter } from 'vue-router'
import { useDispatchEntry } from '@/components/delivery/dispatch/useDispatchEntry'
import { $createImagePreview } from '@/composables/imagePreview'
import { followed } from '@/composables/listChanges'
import { pageInput } from '@/composables/pageInput'
import { useSubmit } from '@/composables/useSubmit'
import { OFF_DUTY } from '@/lib/const/make'
import { useMakeStore } from '@/store/modules/make'
import type { OrderStatus } from '@/types/order'
import { listOf } from '@/utils/data'
import { $confirmNew, askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import type { MakeRow } from '../orders'
import { openDeductMoney, openOrderAction, openUploadMakeImage } from './orderActions'

/** With these statuses a courier has been called already. */
const calledStatuses: (OrderStatus | undefined)[] = ['delivery', 'delivering', 'pickup', 'expect']

/**
 * `Number` lets a status that comes as text match the constant. A missing one becomes NaN, which
 * equals nothing, so that person counts as on duty.
 */
const isOff = ({ duty_status }: { duty_status?: number | string }) => Number(duty_status) === OFF_DUTY

/** The actions of a production order's card. The list is reloaded after each change. */
export function useMakerActions(order: () => MakeRow) {
  const router = useRouter()
  const make = useMakeStore()
  const { quickSend } = useDispatchEntry()
  const { isSending, submit } = useSubmit()

  const change = (send: () => Promise<unknown>, done?: string) =>
    submit(async () => {
      await followed(send)
      if (done) $toast(done)
    })

  function mayMake() {
    if (!isOff(make.getMakeLoginConfig)) return true
    $toast('您已下班，请上班后进行制作')
    return false
  }

  return {
    isSending,

    async makeBegin() {
      if (!mayMake()) return
      const { order_id, order_status } = order()
      // The value of the answer isn't used: only a rejection of the question keeps the order from
      // being begun.
      if (calledStatuses.includes(order_status)) await $confirmNew({ title: '已呼叫配送，是否继续制作?' })
      await change(() => make.makeBegin({ order_id }), '订单开始制作')
    },

    makePause: () => change(() => make.makePause({ order_id: order().order_id })),

    async makeFinish() {
      if (!mayMake()) return
      const { order_id, upload_done_photo } = order()
      // Any value but 2, a missing one included, opens the sheet, which calls the store's
      // `makeFinish` itself with the photos as `report`. That is why nothing is sent here in that
      // case.
      if (Number(upload_done_photo) !== 2) await openUploadMakeImage(order())
      else await change(() => make.makeFinish({ order_id }), '制作上报完成')
    },

    /** Assigns the order to a staff member: one that waits, or, as a transfer, one that somebody is making. */
    async assignOrder({ isTransfer = false } = {}) {
      // Read once, so that the staff request and the sheet concern the same order even if the
      // getter returns another row after the waits.
      const item = order()
      const ask = () => make.makeStaffList({ page: 1, page_size: 10, order_id: item.order_id })
      // If the service refuses, the list is reloaded: the order may be gone, or assigned to somebody else.
      const { data } = await whileHere(followed(() => underMask(ask), true))
      const staff = listOf(data)
      if (!staff.length) {
        const title = isTransfer ? '暂无可转员工' : '暂未创建员工账号'
        if (await askEither({ title, confirmBtn: { text: '去添加' } }))
          await router.push({ name: 'makeGradeType' })
        return
      }
      // Filtered only after the check for an empty list, because having no staff and having nobody
      // on duty lead to different messages.
      const staffList = staff.filter((member) => !isOff(member))
      if (!staffList.length) return $toast('暂无上班员工')
      await openOrderAction({ staffList, order: item, isTransfer })
    },

    deductMoney: () => openDeductMoney(order().order_id),

    lookImages() {
      const { images: imgs } = order()
      if (imgs?.length) $createImagePreview({ imgs }).show()
      else $toast('暂无可查看效果图')
    },

    // Takes the full `id`, not the `order_id` that the make store gets: for an eleme order 12 that
    // is "e12".
    quickSend: () => quickSend(order().id),

    deliveryOrder: () => router.push(pageInput('orderDetail', { orderId: order().id })),
  }
}
