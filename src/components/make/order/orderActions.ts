import { h, ref } from 'vue'
import { showFailure } from '@/api'
import { addressOf } from '@/composables/pictures'
import { sendOrWarn } from '@/composables/sendOrWarn'
import type { Picture } from '@/types/picture'
import { sendFrom } from '@/composables/sendButtons'
import { useMakeStore } from '@/store/modules/make'
import { level } from '@/styles/tokens'
import type { MakerOrder, MakerStaff } from '@/types/make'
import { listOf } from '@/utils/data'
import { askYesNo } from '@/utils/dialog'
import { onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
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

/** Who is making an order right now, if anybody is: a maker can begin it at any time. */
async function makerOf({ order_id, order_source_id, order_sn }: MakerOrder) {
  const number = order_source_id
    ? { keyword: order_source_id, filter: 'order_source_id' }
    : { keyword: order_sn, filter: 'order_sn' }
  const { data } = await useMakeStore().makeSearchList({ page: 1, page_size: 10, ...number })
  const now = listOf(data).find((order) => String(order.order_id) === String(order_id))
  return now?.status_desc === 'making' ? now.account_real_name || '其他员工' : undefined
}

interface Assignment {
  staffList: MakerStaff[]
  order: MakerOrder
  /** The user knows that somebody is making the order, and hands it to somebody else. */
  isTransfer?: boolean
}

/** Asks which staff member is to make an order, and assigns it. */
export const openOrderAction = ({ staffList, order, isTransfer }: Assignment) =>
  openSheet<void>((sheet) => {
    const { confirm, beforeClose } = sendFrom(sheet, async ({ account_id, real_name }: MakerStaff) => {
      const isHere = onThisView()
      const maker = isTransfer ? undefined : await makerOf(order)
      if (maker) {
        if (!isHere()) return $toast(`订单未指派，${maker}已开始制作`)
        const title = `“${escapeText(maker)}”已开始制作当前订单，确认转给“${escapeText(real_name)}”么？`
        // After a no, the sheet closes as well, and the list that is loaded again shows who makes the order.
        if (!(await askYesNo({ title, titleAlign: 'center' }))) return
      }
      await useMakeStore().makeAssignOrder({ order_id: order.order_id, account_id })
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
