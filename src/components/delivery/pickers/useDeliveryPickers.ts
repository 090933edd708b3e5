import { showFailure } from '@/api'
import { useRiderStore } from '@/store/modules/rider'
import { level } from '@/styles/tokens'
import type { DispatchRider, PayMethod } from '@/types/courier'
import { listOf } from '@/utils/data'
import { eventBus } from '@/utils/eventBus'
import { whileHere } from '@/utils/layers'
import { openSheet, type PopupButton, type PopupOptions, type Sheet } from '@/utils/popup'
import { $loading, $toast } from '@/utils/toast'
import { useCourierPickers } from './useCourierPickers'
import { useDispatchErrors } from '@/components/delivery/dispatch/useDispatchErrors'

type Id = number | string

interface RiderQuestion {
  /** A single order's id without its "e", or several joined by ",". */
  orderId: Id
  shopId: Id
  /** Chosen before. */
  rider?: Partial<DispatchRider>
  /** The sheet is still open, since the dispatch has failed, and its button was tapped again. */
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
  /** Label of the day. */
  date?: string
  days?: number
  /** Labels of the first days; only "今天" counts as today. */
  dateList?: string[]
  /** Today's first entry: now. */
  firstTime?: string
  /** What weekdays are called; an empty one leaves them out. */
  weekMap?: Record<string, string>
  /** Minutes between two times. */
  step?: number
  /** Above 0: asks for a period. */
  isInterval?: Id
}

interface AmountQuestion {
  title?: string
  amount?: Id
  amountList?: number[]
  /** Stands for 0. */
  customItemText?: string
  /** False: the choice waits for "确认". */
  closeOnClickItem?: boolean
  showPayMethod?: boolean
  payMethod?: PayMethod[]
  /** Title of the recharge agreement. */
  tips?: string
}

export interface PickedTime {
  /** Label of the day. */
  date: string
  /** "10:30", or the first entry of today. */
  time: string
  /** Of a period: "11:30", or Unix seconds when it begins at once. */
  end?: Id
  /** Of a period: a day was tapped. */
  isSelectedDate?: boolean
}

export interface PickedAmount {
  /** Whole yuan. */
  amount: number
  /** Flag of the pay method, when one was asked for. */
  platform: string
}

const buttons = <T>(sheet: Sheet<T>, confirm: () => void): PopupButton[] => [
  { text: '取消', cb: () => sheet.close('cancel') },
  { text: '确认', class: 'primary', cb: confirm },
]

/**
 * What a screen asks before it dispatches an order, and how it answers a refused dispatch. Every question is a
 * promise that always settles. Left without a choice it rejects with "cancel" or "close", a failure with the reply:
 * `catch (error) { showFailure(error) }` says what is to be said.
 */
export function useDeliveryPickers() {
  /** One of the merchant's own riders. The sheet stays until an order is sent (`resetOrder`). */
  async function riderSelector({ orderId, shopId, rider = {}, again }: RiderQuestion) {
    $loading.open()
    const riders = useRiderStore().dispatch({ shop_id: shopId, order_id: orderId })
    const { data } = await whileHere(riders.finally($loading.close)).catch((failure) => {
      showFailure(failure)
      throw 'close'
    })
    return openSheet<DispatchRider>((sheet) => {
      let chosen = rider
      let isSent = false
      const close = () => sheet.close()
      const send = () => {
        if (!chosen.id) return $toast('请选择配送员')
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
        onEnd: () => eventBus.$off('resetOrder', close),
      }
    })
  }

  /** Whole kilograms. */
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

  /** A text for the courier, which may be empty. With the id "page-popup" what is half written waits with the page. */
  const openRemarkSelector = ({ title = '配送备注', remark = '', id }: RemarkQuestion = {}) =>
    openSheet<string>((sheet) => {
      let text = remark
      /** Holds the sheet while removed remarks are not saved. */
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

  /** A day and a time; the first tap on a time decides. */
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

  /** A tip or a recharge. */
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

  /** A code that the customer tells. */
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
