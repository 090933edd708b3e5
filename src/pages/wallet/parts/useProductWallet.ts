/*
 * Shows the wallet's balance and lets the user add to it or take money out. The balance is derived
 * from one loaded record, which is read again when the app resumes. A recharge fetches the payment
 * methods, asks for amount and method, and hands over to the payment. A refund runs inside a
 * sheet: the sheet reports what is typed, and its button checks that against the balance before
 * sending it.
 */
import { computed, reactive } from 'vue'
import { useRouter } from 'vue-router'
import { $api, isUnanswered } from '@/api'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { usePayment } from '@/components/wallet/usePayment'
import { useFresh } from '@/composables/useFresh'
import { sendButtons } from '@/composables/sendButtons'
import { useBusEvent } from '@/composables/useBusEvent'
import { useLoad } from '@/composables/useLoad'
import { usePageStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { level } from '@/styles/tokens'
import type { PayMethod } from '@/types/courier'
import type { Failure } from '@/types/reply'
import type { ProductWallet } from '@/types/wallet'
import { listOf } from '@/utils/data'
import { warnOfUnanswered } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'

/** The amounts in yuan that the user can recharge. */
const amountList = [10, 20, 30, 50, 100, 200, 500, 1000]

/** The balance of the product wallet, which pays for services by use: recharge and refund. */
export function useProductWallet() {
  const router = useRouter()
  const { openAmountSelector } = useDeliveryPickers()
  const { openPayment } = usePayment()
  const { moduleClick } = usePageStatistic('wallet')
  const { isSending, submit } = useSubmit()

  const loaded = useLoad(async () => (await $api.call<ProductWallet>('/service/vip/')).data ?? {})
  // Is 0 until the record is loaded, and also if it has no wallet.
  const balance = computed(() => loaded.data?.wallet?.balance || 0)
  // Somebody may have paid in meanwhile, in another app or on another phone.
  useBusEvent('appResume', loaded.load)
  useFresh(loaded.load)

  const doRecharge = () =>
    submit(async () => {
      // The request starts before the click is reported and is awaited after it, so neither holds
      // up the other, and the click counts even if the request fails.
      const request = whileHere(underMask(() => $api.call<PayMethod[]>('/service/getPayChannel/')))
      void moduleClick({ module: 'WalletRecharge' })
      const { data } = await request
      const { amount, platform } = await openAmountSelector({
        title: '充值',
        amount: 100,
        amountList,
        closeOnClickItem: false,
        showPayMethod: true,
        payMethod: listOf(data),
        tips: '沃岚钱包充值协议',
      })
      await openPayment({ type: 'quelvor', amount, platform })
    })

  // Throws on input that can't be refunded, so nothing is sent then.
  async function refund(typed: string) {
    const amount = Number(typed)
    // Written as a negation to catch NaN too: 'abc' becomes NaN, and `NaN <= 0` would be false and
    // let it through. An empty input becomes 0 and is refused as well.
    if (!(amount > 0)) throw { message: '请输入退款金额' }
    if (amount > Number(balance.value)) throw { message: '退款金额不能大于当前余额' }
    // Sends the text as typed; the number serves only for the checks.
    const request = $api.call('/service/refundWallet/', { amount: typed })
    // Errors that did come as an answer are passed on unchanged. Without an answer it is open
    // whether the refund went through, so the user is pointed to the balance and the journal
    // instead. Throwing 'close' ends the refund here, before the success toast.
    await request.catch((error: Failure) => {
      if (!isUnanswered(error)) throw error
      $toast.close()
      if (error.message) void warnOfUnanswered('余额和流水明细')
      throw 'close'
    })
    $toast('退款成功')
  }

  function goRefund() {
    void moduleClick({ module: 'WalletRefund' })
    return openSheet<void>((sheet) => {
      // Belongs to this one opening, so each sheet starts empty. The `changed` event writes it,
      // and the button reads it only when pressed. `reactive` unwraps `balance` in the options, so
      // the sheet follows when the balance is loaded again.
      let typed = ''
      const { buttons, beforeClose } = sendButtons(sheet, () => refund(typed))
      return {
        title: '退款',
        component: () => import('@/components/wallet/PayOut.vue'),
        options: reactive({ balance, buttons }),
        events: { changed: (text: string) => void (typed = text) },
        showFooter: true,
        beforeClose,
        zIndex: level.sheet,
      }
    })
  }

  function goJournalDetails() {
    void router.push({ name: 'walletJournalList' })
    void moduleClick({ module: 'WalletJournalDetails' })
  }

  return { loaded, balance, isSending, doRecharge, goRefund, goJournalDetails }
}
