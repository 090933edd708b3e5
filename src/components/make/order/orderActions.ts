import { h, ref } from 'vue'
import { showFailure } from '@/api'
import { addressOf } from '@/composables/pictures'
import { sendOrWarn } from '@/composables/sendOrWarn'
import type { Picture } from '@/types/picture'
import { sendFrom } from '@/composables/sendButtons'
import { useMakeStore } from '@/store/modules/make'
import { level } from '@/styles/tokens'
import type { MakerOrder, MakerStaff } from '@/types/make'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Reports an order as made, with photos. The sheet closes even after a refusal: the reloaded list shows why. */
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

/** Asks which staff member is to make an order, and assigns it. */
export const openOrderAction = ({
  staffList,
  orderId: order_id,
}: {
  staffList: MakerStaff[]
  orderId: MakerOrder['order_id']
}) =>
  openSheet<void>((sheet) => {
    const { confirm, beforeClose } = sendFrom(sheet, async ({ account_id }: MakerStaff) => {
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

/** Deducts an amount from what the maker earned with an order. */
export const openDeductMoney = (order_id: MakerOrder['order_id']) =>
  openSheet<void>((sheet) => {
    const { confirm, beforeClose } = sendFrom(sheet, async (deduct_amount: number) => {
      await sendOrWarn(() => useMakeStore().makeSetPerf({ order_id, deduct_amount }), '该订单是否已扣款')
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
