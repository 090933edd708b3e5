import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { sendButtons } from '@/composables/sendButtons'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { level } from '@/styles/tokens'
import type { OwnRider } from '@/types/rider'
import { toYuan } from '@/utils/money'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** Records what riders were paid outside the app. */
export function useWithdraw() {
  const router = useRouter()

  async function settle({ id }: OwnRider, balance: number, amount: string) {
    if (!(Number(amount) > 0)) throw { message: '请输入提现金额' }
    if (Number(amount) > balance) throw { message: '结算金额不能大于当前余额' }
    await sendOrWarn(
      () => $api.call('/rider/balanceSubmit/', { id, amount }),
      '结算明细',
      () => router.push({ name: 'riderCash' }),
    ).catch((error) => {
      // After the warning about a lost answer the sheet closes too, because it still shows the old balance.
      throw typeof error === 'string' ? 'close' : error
    })
    // Shown even if the user has gone to another page meanwhile.
    $toast('结算成功')
  }

  const withdraw = (rider: OwnRider) =>
    openSheet<void>((sheet) => {
      const balance = toYuan(rider.amount)
      let amount = balance > 0 ? String(balance) : ''
      const { buttons, beforeClose } = sendButtons(sheet, () => settle(rider, balance, amount))
      return {
        title: '线下结算',
        component: () => import('./Withdraw.vue'),
        options: { rider, balance, amount, buttons },
        events: { changed: (typed: string) => void (amount = typed) },
        showFooter: true,
        beforeClose,
        zIndex: level.sheet,
      }
    })

  return { withdraw }
}
