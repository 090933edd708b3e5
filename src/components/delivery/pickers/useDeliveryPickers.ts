import { shallowRef } from 'vue'
import { showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { holdOnce } from '@/composables/useBack'
import { useRiderStore } from '@/store/modules/rider'
import { level } from '@/styles/tokens'
import type { DispatchRider, PayMethod } from '@/types/courier'
import { listOf } from '@/utils/data'
import { eventBus } from '@/utils/eventBus'
import { whileHere } from '@/utils/layers'
import { openSheet, type PopupButton, type PopupOptions, type Sheet } from '@/utils/popup'
import { $toast, isLoading, underMask } from '@/utils/toast'
import { useCourierPickers } from './useCourierPickers'
import { useDispatchErrors } from '@/components/delivery/dispatch/useDispatchErrors'

type Id = number | string

interface RiderQuestion {
  /** Id of the order as its back end knows it, without the "e" of the client; or several ids joined by ",". */
  orderId: Id
  shopId: Id
  /** The rider who is selected at first; by default the first one of the list. */
  rider?: Partial<DispatchRider>
  /** Runs when the button is tapped again: after a failed dispatch the sheet is still open. */
  again: (rider: DispatchRider) => void
}

interface RemarkQuestion {
  title?: string
  remark?: string
  id?: PopupOptions['id']
}

interface TimeQuestion {
  title?: string
  time?: Id
  end?: Id
  /** Label of the chosen day, such as "今天". */
  date?: string
  days?: number
  /** Labels of the first days; only "今天" counts as today. */
  dateList?: string[]
  /** The first of today's times, such as "立即发单": it stands for now. */
  firstTime?: string
  /** Names of the weekdays, by their English names; an empty table leaves them out. */
  weekMap?: Record<string, string>
  /** Minutes between two times. */
  step?: number
  /** Above 0: asks for a period, not for a single time. */
  isInterval?: Id
}

interface AmountQuestion {
  title?: string
  amount?: Id
  amountList?: number[]
  /** The text shown for the amount 0. */
  customItemText?: string
  /** False: the choice counts only after a tap on "确认". */
  closeOnClickItem?: boolean
  showPayMethod?: boolean
  payMethod?: PayMethod[]
  /** Title of the recharge agreement. */
  tips?: string
}

export interface PickedTime {
  /** Label of the chosen day, such as "今天". */
  date: string
  /** "10:30", or a text that stands for now, such as "立即发单". */
  time: string
  /** End of a period: "11:30", or Unix seconds if the period starts now. */
  end?: Id
  /** Only for a period: whether the user has tapped a day. */
  isSelectedDate?: boolean
}

export interface PickedAmount {
  /** Whole yuan. */
  amount: number
  /** Flag of the chosen way to pay, if there was a choice. */
  platform: string
}

const buttons = <T>(sheet: Sheet<T>, confirm: () => void): PopupButton[] => [
  { text: '取消', cb: () => sheet.close('cancel') },
  { text: '确认', class: 'primary', cb: confirm },
]

/**
 * The questions before an order is dispatched, and the messages about a refused dispatch. Every question is a promise
 * that always settles. If the user leaves without a choice, it rejects with "cancel" or "close"; after a failed
 * request, with the reply. `catch (error) { showFailure(error) }` shows a message where one is needed.
 */
export function useDeliveryPickers() {
  /** Asks for one of the merchant's own riders. The sheet stays open until the order is sent (`resetOrder`). */
  async function riderSelector({ orderId, shopId, rider = {}, again }: RiderQuestion) {
    const ask = () => useRiderStore().dispatch({ shop_id: shopId, order_id: orderId })
    const { data } = await whileHere(underMask(ask)).catch((failure) => {
      showFailure(failure)
      throw 'close'
    })
    return openSheet<DispatchRider>((sheet) => {
      let chosen = rider
      let isSent = false
      const tries = shallowRef(0)
      const holds = holdOnce(tries)
      const ids = String(orderId).split(',')
      /** While the order is being sent, an earlier change of another one may be answered. */
      const close = ({ id }: { id?: string } = {}) => {
        if (!id || ids.includes(orderRoot(id).orderId)) sheet.close()
      }
      const send = () => {
        if (!chosen.id) return $toast('请选择配送员')
        tries.value++
        if (isSent) return again(chosen as DispatchRider)
        isSent = true
        eventBus.$on('resetOrder', close)
        sheet.hand(chosen as DispatchRider)
      }
      return {
        title: '配送员',
        component: () => import('./Rider.vue'),
        options: {
          rider,
          riders: listOf(data),
          shopId,
          orderId,
          buttons: [{ text: '配送下单', class: 'primary', cb: send }],
        },
        events: { selected: (row: DispatchRider) => void (chosen = row) },
        showFooter: true,
        // While the order is being sent, what lies below the sheet must stay covered, too.
        beforeClose: async () => {
          if (isLoading.value && holds()) throw 'close'
        },
        onEnd: () => eventBus.$off('resetOrder', close),
      }
    })
  }

  /** Asks for a weight in whole kilograms. */
  const openWeightSelector = ({
    weight = 0,
    min = 1,
    max = 50,
  }: { weight?: Id; min?: number; max?: number } = {}) =>
    openSheet<number>((sheet) => {
      let chosen = Number(weight)
      return {
        title: '商品重量',
        component: () => import('./WeightSelector.vue'),
        options: { weight: chosen, min, max, buttons: buttons(sheet, () => sheet.answer(chosen)) },
        events: { changed: (kilograms: number) => void (chosen = kilograms) },
        showFooter: true,
      }
    })

  /**
   * Asks for a remark to the courier, which may be empty. With the id "page-popup" the sheet belongs to the
   * page: it stays open, with what was typed, while the user is on another page.
   */
  const openRemarkSelector = ({ title = '配送备注', remark = '', id }: RemarkQuestion = {}) =>
    openSheet<string>((sheet) => {
      let text = remark
      /** Keeps the sheet open while deleted remarks aren't saved. */
      const beforeClose = async () => sheet.content<{ onConfirm(): Promise<void> }>()?.onConfirm()
      const [cancel, confirm] = buttons(sheet, () => sheet.answer(text))
      cancel.cb = () =>
        void beforeClose().then(
          () => sheet.close('cancel'),
          () => {},
        )
      return {
        id,
        title,
        component: () => import('./RemarkSelector.vue'),
        options: { remark, buttons: [cancel, confirm] },
        events: { selected: (typed: string) => void (text = typed) },
        showFooter: true,
        beforeClose,
      }
    })

  /** Asks for a day and a time. The first tap on a time is the answer. */
  const openDeliveryTimeSelector = ({ title = '预约时间', isInterval, ...options }: TimeQuestion = {}) =>
    openSheet<PickedTime>((sheet) => ({
      title,
      component:
        Number(isInterval) > 0
          ? () => import('./DeliveryTimeRange.vue')
          : () => import('./DeliveryTimeSelector.vue'),
      options: { time: '', end: '', date: '', ...options },
      events: { selected: sheet.answer },
    }))

  /** Asks for the amount of a tip or a recharge. */
  const openAmountSelector = ({
    title = '设置金额',
    closeOnClickItem = true,
    ...options
  }: AmountQuestion = {}) =>
    openSheet<PickedAmount>((sheet) => {
      let chosen: PickedAmount = { amount: Number(options.amount) || 0, platform: '' }
      const confirm = () => (chosen.amount > 0 ? sheet.answer(chosen) : $toast('请输入正确金额'))
      return {
        title,
        component: () => import('./AmountSelector.vue'),
        options: { amountList: [], ...options, closeOnClickItem, buttons: buttons(sheet, confirm) },
        events: {
          selected: (picked: PickedAmount) => (closeOnClickItem ? sheet.answer(picked) : (chosen = picked)),
          changed: ({ amount }: { amount: number }) => void (chosen = { ...chosen, amount }),
          close: () => sheet.close(),
        },
        showFooter: !closeOnClickItem,
      }
    })

  /** Asks for a code that the customer reads out. */
  const openConfirmInput = (params: { title?: string; placeholder?: string; tips?: string }) =>
    openSheet<{ text: string }>((sheet) => ({
      title: params.title,
      component: () => import('./ConfirmInput.vue'),
      options: { params },
      events: { confirm: sheet.answer, close: () => sheet.close('cancel') },
      zIndex: level.drawerAbove,
    }))

  return {
    ...useCourierPickers(),
    ...useDispatchErrors(),
    riderSelector,
    openWeightSelector,
    openRemarkSelector,
    openDeliveryTimeSelector,
    openAmountSelector,
    openConfirmInput,
  }
}
