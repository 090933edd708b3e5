import type { Query } from '@/api/HttpRequest'
import { chooseGroup } from '@/components/goods/print/groups'
import { usePrinterStore } from '@/store/modules/printer'

/** Puts the ticked goods of an online shop into a print plan. */
export function usePlanGoods() {
  const printer = usePrinterStore()

  /** Rejects when the user leaves it. */
  return async function plansRelate({ id: channel_id = 0, tag: channel_tag = '' }: Query) {
    const plans = (await printer.getPlan()) ?? []
    await chooseGroup('选择打印方案', plans, (plan) =>
      printer.plansRelate({
        ids: printer.checkIds,
        ...(plan && { plan_id: plan }),
        channel_id,
        channel_tag,
      }),
    )
    printer.resetCheckIds()
  }
}
