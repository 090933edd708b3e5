import { level } from '@/styles/tokens'
import type { DeliveryQuote, DispatchEntry, DispatchGroup, ServicePackage } from '@/types/delivery'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import type { Dispatch } from './useDispatch'

/** The sheets of the dispatch popup about a single courier company. */
export function useEntrySheets({ keepChoice, priceWith, takePackages, click }: Dispatch) {
  /** The chosen packages are written into the entry once they are confirmed, with the price that was shown. */
  function chooseServices(entry: DispatchEntry) {
    keepChoice()
    return openSheet<void>((sheet) => ({
      title: `[${escapeText(entry.name)}]增值服务`,
      component: () => import('./ServicesList.vue'),
      options: { entry, price: (packages: ServicePackage[]) => priceWith(entry, packages) },
      events: {
        confirm(packages: ServicePackage[], quote: Partial<DeliveryQuote>) {
          takePackages(entry, packages, quote)
          sheet.answer()
        },
      },
      zIndex: level.drawer,
    }))
  }

  const lookSubsidy = ({ compensation_info }: DispatchEntry) =>
    openSheet<void>((sheet) => ({
      component: () => import('./Subsidy.vue'),
      headerComponent: () => import('./SubsidyTitle.vue'),
      options: {
        compensationInfo: compensation_info,
        buttons: [{ text: '我知道了', class: 'primary', cb: () => sheet.answer() }],
      },
      showFooter: true,
      zIndex: level.delivery,
    }))

  /** Lists the courier companies that can't take the order, and why. */
  function lookDelivery({ items }: DispatchGroup) {
    click('DeliveryUnLogistic')
    return openSheet<void>(() => ({
      title: '以下配送不可发单',
      component: () => import('./UnDeliveryList.vue'),
      options: { deliveryList: items.filter(({ isFailed }) => isFailed) },
      zIndex: level.drawer,
    }))
  }

  return { chooseServices, lookSubsidy, lookDelivery }
}
