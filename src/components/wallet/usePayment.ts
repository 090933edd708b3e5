import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { whileHere } from '@/utils/layers'
import { withField } from '@/utils/link'

interface Payment {
  type: 'quelvor' | 'juhe' | 'pps'
  /** Yuan; for the delivery wallets it is chosen on the page that opens. */
  amount?: number
  /** Flag of the pay method. */
  platform?: string
}

/** Leads to the page on which a wallet is filled. It reports nothing back: who shows a balance asks for it anew. */
export function usePayment() {
  const router = useRouter()

  async function openPayment(payment: Payment) {
    const { data } = await whileHere($api.call<{ url?: string }>('/service/recharge/', { ...payment }))
    const address = data?.url ?? ''
    const url = payment.type === 'quelvor' ? address : withField(address, 'is_app=1')
    await router.push(pageInput('/webview', { url, title: '充值', hideBack: true }, { hidden: true }))
  }

  return { openPayment }
}
