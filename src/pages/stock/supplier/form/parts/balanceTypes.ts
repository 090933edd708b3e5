import type { SelectorOption } from '@/components/kit/Selector.vue'

/** When a supplier is paid, by the service's code. */
export const typeList: Record<string, SelectorOption> = {
  1: { value: 1, name: '货到付款', tips: '供应商先发出货物，采购方后付款' },
  2: { value: 2, name: '先付货款', tips: '采购方先付款，供应商收到货款后发货' },
  3: { value: 3, name: '定期结算', tips: '由采购方和供应商协商确定结款周期' },
}
