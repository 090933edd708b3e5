/*
 * Writes a courier of the user's choice into a dispatch entry, as `appointId`, `appointName` and
 * `appointPhone`. `openAppoint` picks the way by the entry's tag, waits for a list, form or
 * scanned code, and passes the result to `appoint`. The entry is written to after the wait, so a
 * picker that fails leaves the former courier in place.
 */
import { showFailure } from '@/api'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { useScan } from '@/components/scan/useScan'
import { useDeliveryStore } from '@/store/modules/delivery'
import type { Courier } from '@/types/courier'
import type { DispatchContext, DispatchEntry } from '@/types/delivery'
import type { Providers } from './useProviders'

/**
 * Takes 'shunfengc' and whatever has 'shunfeng' before the first '|', so 'shunfeng|x' counts but
 * 'shunfengc|x' doesn't.
 */
const isShunfeng = (tag: string) => tag === 'shunfengc' || tag.split('|')[0] === 'shunfeng'

/** Writes the wanted courier into the entry. `id` 0: no certain courier. */
export function appoint(entry: DispatchEntry, { id, name, phone }: Partial<Courier>) {
  // Missing fields are overwritten too, so nothing of a former courier stays: `appoint(entry, {})`
  // clears the appointment.
  Object.assign(entry, { appointId: id || 0, appointName: name || '', appointPhone: phone || '' })
}

/** Lets the user name a certain courier. Each courier company has its own way: a list, a code or a form. */
export function useAppointedCourier(
  context: () => DispatchContext,
  click: (module: string) => void,
  { keepChoice }: Pick<Providers, 'keepChoice'>,
) {
  const pickers = useDeliveryPickers()
  const { startScan } = useScan()

  /** Appoints the courier whose code is scanned. */
  async function scan(entry: DispatchEntry) {
    const { code: text } = await startScan({ tips: '对准配送员二维码' })
    const { tag } = entry
    const scanned = pickers.parseQrCode(tag, text)
    // An unreadable code changes nothing.
    if (!scanned) return
    // Here the code itself tells who the courier is. For the others its id is first looked up for
    // the shop.
    if (isShunfeng(tag)) return appoint(entry, scanned)
    const fields = { tag, code: String(scanned.id), shop_id: context().shop_id ?? '' }
    // The list is kept on the entry, because `choose` offers it at a later tap. If it is empty,
    // the next line clears the appointment.
    entry.appointList = await useDeliveryStore().appointShop(fields)
    appoint(entry, entry.appointList[0] ?? {})
  }

  async function choose(entry: DispatchEntry) {
    const { tag, appointId = 0, appointName = '', appointPhone = '', appointList = [] } = entry
    const courier = { id: appointId, name: appointName, phone: appointPhone }
    const shopId = context().shop_id
    if (['dada', 'dadac', 'dadaz'].includes(tag)) {
      return appoint(entry, await pickers.appointDaDaSelector({ logistic: entry, shopId, appoint: courier }))
    }
    if (tag === 'uupt') {
      return appoint(entry, await pickers.appointUuptSelector({ logisticTag: tag, shopId }))
    }
    if (tag === 'other') {
      const extraData = { shop_id: shopId }
      appoint(entry, await pickers.openAppointForm({ courier, extraData, tips: entry.tips }))
      // Reported after the form has given a courier, so a form that fails isn't counted.
      return click('HandConfirmRider')
    }
    // Without an appointed courier there is no list to choose from yet, so the first tap falls
    // through to the scan, and a later one opens the list that the scan has stored.
    if (['bingex', 'caosong'].includes(tag) && appointId) {
      return appoint(entry, await pickers.openAppointCourierSelector({ courier, couriers: appointList }))
    }
    await scan(entry)
  }

  return {
    openAppoint(entry: DispatchEntry) {
      // Runs before the picker opens, thus also if the user then names nobody.
      keepChoice()
      return choose(entry).catch(showFailure)
    },
  }
}
