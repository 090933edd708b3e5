import type { Query } from '@/api/HttpRequest'
import { chooseGroup, type GroupLink } from '@/components/goods/print/groups'
import { usePrinterStore } from '@/store/modules/printer'
import type { PrintPlan } from '@/types/printer'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'

export const managePlans: GroupLink = { text: '管理打印方案', to: { name: 'goodsPlanMap' } }

/** Puts the ticked goods of an online shop into a print plan. */
export function usePlanGoods() {
  const printer = usePrinterStore()

  /** Rejects if the user closes the sheet. `done` runs once the goods are saved, even if that is after closing. */
  return async function plansRelate({ id: channel_id = 0, tag: channel_tag = '' }: Query, done = () => {}) {
    const plans = await whileHere(underMask(printer.getPlan))
    async function save(plan?: PrintPlan['id']) {
      await printer.plansRelate({
        ids: printer.checkIds,
        ...(plan && { plan_id: plan }),
        channel_id,
        channel_tag,
      })
      printer.resetCheckIds()
      done()
    }
    await chooseGroup({ title: '选择打印方案', groups: plans, manage: managePlans, save })
  }
}
