import { h, ref } from 'vue'
import { showFailure } from '@/api'
import { addressOf } from '@/composables/pictures'
import type { Picture } from '@/types/picture'
import { sendFrom } from '@/composables/sendButtons'
import { sendOnce } from '@/composables/sendOnce'
import { useMakeStore } from '@/store/modules/make'
import { level } from '@/styles/tokens'
import type { MakerOrder, MakerStaff } from '@/types/make'
import { openSheet, type Sheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Reports an order as made, with photos of the goods. Resolves after a refusal too: then its list knows more. */
export const openUploadMakeImage = (order: MakerOrder) =>
  openSheet<void>((sheet) => {
    const imagesLength = ref(order.media_images?.length ?? 0)

    const { confirm, beforeClose } = sendFrom(sheet, async (photos: Picture[]) => {
      try {
        await useMakeStore().makeFinish({ order_id: order.order_id, report: photos.map(addressOf) })
        $toast('制作上报完成')
      } catch (error) {
        showFailure(error)
      }
    })
    return {
      headerComponent: () => ({
        render: () => h('h2', { style: 'font-size: var(--qvr-fs-md)' }, `成品图上报${imagesLength.value}/6`),
      }),
      component: () => import('./FinishImage.vue'),
      options: { orderData: order },
      events: {
        isImages: (photos: Picture[]) => void (imagesLength.value = photos.length),
        finishUpload: confirm,
      },
      beforeClose,
      zIndex: level.drawerAbove,
    }
  })

/**
 * For a sheet that stays open after a failure. Left then, it resolves as if that was done: the order may be gone, or in
 * other hands, and its list knows more.
 */
function sendAgain<Given>(sheet: Sheet<void>, send: (given: Given) => Promise<void>) {
  let hasFailed = false
  const { confirm, beforeClose } = sendFrom(sheet, (given: Given) =>
    send(given).catch((error) => {
      // Without an answer it may be done.
      if (error === 'close') return
      hasFailed = true
      throw error
    }),
  )
  return {
    confirm,
    async beforeClose() {
      await beforeClose()
      if (hasFailed) sheet.answer()
    },
  }
}

/** Hands an order to one of the staff. Resolves once that is done, or was refused. */
export const openOrderAction = ({
  staffList,
  orderId: order_id,
}: {
  staffList: MakerStaff[]
  orderId: MakerOrder['order_id']
}) =>
  openSheet<void>((sheet) => {
    const { confirm, beforeClose } = sendAgain(sheet, async ({ account_id }: MakerStaff) => {
      await useMakeStore().makeAssignOrder({ order_id, account_id })
      $toast('指派成功')
    })
    return {
      title: '选择接单人员',
      component: () => import('./StaffList.vue'),
      options: { staffList },
      events: { confirmRider: confirm },
      beforeClose,
      zIndex: level.drawerAbove,
    }
  })

/** Takes back some of what an order earned its maker. Resolves once that is done, may be done or was refused. */
export const openDeductMoney = (order_id: MakerOrder['order_id']) =>
  openSheet<void>((sheet) => {
    const { confirm, beforeClose } = sendAgain(sheet, async (deduct_amount: number) => {
      await sendOnce(() => useMakeStore().makeSetPerf({ order_id, deduct_amount }), '该订单是否已扣款')
      $toast('扣款成功')
    })
    return {
      title: '扣款',
      component: () => import('./DeductMoney.vue'),
      options: { orderId: order_id },
      events: {
        confirmDeduct: ({ deduct_money }: { deduct_money: number | '' }) =>
          deduct_money === '' ? $toast('请输入扣款金额') : confirm(deduct_money),
        close: () => void beforeClose().then(() => sheet.close('cancel')),
      },
      beforeClose,
      zIndex: level.drawerAbove,
    }
  })
