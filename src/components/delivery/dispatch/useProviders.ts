import { computed, ref, shallowRef } from 'vue'
import type { DispatchEntry, DispatchGroup, DispatchSetting, Extra, ServicePackage } from '@/types/delivery'
import { withLists } from '@/utils/data'
import { $toast } from '@/utils/toast'
import {
  bookAgain,
  dropPackages,
  extrasKey,
  presetExtras,
  presetPackages,
  switchAgain,
  takes,
} from './extras'
import type { DispatchForm } from './quotes'
import { isGrabbing, isMulti, isQuoted, preselect, toggle, toggleGroup } from './selection'
import type { DispatchStyle } from './style'
import { usePricing } from './usePricing'

/** So long after the first price, the merchant's usual choice is ticked without the missing ones, for now. */
const PATIENCE_MS = 2000

/** The courier companies for one order, with their prices and ticks. */
export function useProviders(orderId: string, style: DispatchStyle, form: DispatchForm) {
  const groups = ref<DispatchGroup[]>([])
  const setting = shallowRef<DispatchSetting>({})
  const entries = computed(() => groups.value.flatMap(({ items }) => items))
  const chosen = computed(() => entries.value.filter(({ is_checked }) => is_checked))
  /** Entries in the order in which they were ticked. */
  const tickOrder = shallowRef<DispatchEntry[]>([])
  const ticked = computed(() => {
    const place = (entry: DispatchEntry) => tickOrder.value.indexOf(entry) + 1 || Infinity
    return [...chosen.value].sort((a, b) => place(a) - place(b) || 0)
  })
  /** The merchant's usual choice is still to be ticked. */
  let isUsualChoiceDue = false
  /** What a usual choice has ticked without the `late` prices. It is made anew when one of them comes. */
  let tickedForNow: DispatchEntry[] = []
  let late: DispatchEntry[] = []
  /** The popup's service packages from before the list was loaded anew. The new ones come with the prices. */
  const formerPackages = new WeakMap<DispatchEntry, ServicePackage[]>()

  const pricing = usePricing(orderId, style, form, (entry) => {
    const packages = formerPackages.get(entry)
    formerPackages.delete(entry)
    if (packages && entry.is_checked && !bookAgain(entry, packages)) {
      $toast(`${entry.name}的增值服务已变化，请核对后再发单`)
    }
    isUsualChoiceDue ||= late.includes(entry)
    tickUsualChoice()
    tickUsualChoiceLater()
  })
  const { requestPrice } = pricing

  /** Shows courier companies with the prices and ticks that they already have. */
  function showGroups(newGroups: DispatchGroup[], newSetting: DispatchSetting) {
    pricing.forgetPrices()
    keepChoice()
    groups.value = newGroups
    setting.value = newSetting
    tickOrder.value = chosen.value
  }

  /** Shows courier companies, requests their prices, and then ticks the merchant's usual choice. */
  function showAndPrice(newGroups: DispatchGroup[], newSetting: DispatchSetting) {
    const all = newGroups.flatMap(({ items }) => items)
    const defaultEntry = all.find(({ is_default }) => Number(is_default) === 1)
    for (const { value, items } of newGroups) {
      for (const entry of items) {
        entry.group_value = value
        presetExtras(withLists(entry, 'service_pkg_list'))
        if (style.mode) entry.is_checked = entry === defaultEntry
      }
    }
    showGroups(newGroups, newSetting)
    isUsualChoiceDue = true
    requestPrices(entries.value)
  }

  /** Tip, weight or time has changed. Entries that don't depend on it keep their price and their tick. */
  function requote(kind: 'tips' | 'weight' | 'delivery_time') {
    const affected = entries.value.filter((entry) => takes(entry, kind))
    if (style.choosesAnew) {
      isUsualChoiceDue = true
      late = []
      for (const entry of affected) entry.is_checked = false
    }
    requestPrices(affected)
  }

  function requestPrices(list: DispatchEntry[]) {
    for (const entry of list) if (isQuoted(entry)) void requestPrice(entry, style.choosesAnew)
    tickUsualChoice()
  }

  /** Waits until no missing price can change the choice any more. `isLate`: doesn't wait. */
  function tickUsualChoice(isLate = late.length > 0) {
    const standing = chosen.value.filter((entry) => !tickedForNow.includes(entry))
    const usual = isUsualChoiceDue && preselect(groups.value, setting.value, style, isLate, tickedForNow)
    if (usual) {
      isUsualChoiceDue = false
      late = isLate ? entries.value.filter(({ asked }) => asked) : []
      tickedForNow = late.length ? usual.filter((entry) => !standing.includes(entry)) : []
      tickOrder.value = usual
    }
    renewOutdatedPrices()
  }
  let timer: ReturnType<typeof setTimeout> | undefined
  function tickUsualChoiceLater() {
    timer ??= setTimeout(() => {
      timer = undefined
      tickUsualChoice(true)
    }, PATIENCE_MS)
  }

  /** Ticks, switches and packages change an entry's extras. If its price is for other extras, it gets a new one. */
  function renewOutdatedPrices() {
    for (const entry of entries.value) {
      const isOutdated = entry.pricedFor !== undefined && entry.pricedFor !== extrasKey(entry)
      if (isOutdated) void requestPrice(entry, false)
    }
  }

  /** The user goes on with the choice on show, so the merchant's usual choice changes nothing any more. */
  function keepChoice() {
    isUsualChoiceDue = false
    late = []
    tickedForNow = []
  }

  /** A tap of the user on courier companies. Their packages go with their ticks; new ticks start with the preset ones. */
  function changeTicks(change: () => void) {
    const former = chosen.value
    keepChoice()
    change()
    for (const entry of former) if (!entry.is_checked) dropPackages(entry)
    for (const entry of chosen.value) if (!former.includes(entry)) presetPackages(entry)
    renewOutdatedPrices()
  }

  function tick(entry: DispatchEntry) {
    changeTicks(() => toggle(groups.value, entry, setting.value, style))
    const others = tickOrder.value.filter((each) => each.is_checked && each !== entry)
    // Where several can be ticked, riders who take orders themselves don't become `current`.
    const isCurrent = entry.is_checked && !(isMulti(setting.value) && isGrabbing(entry))
    tickOrder.value = isCurrent ? [...others, entry] : others
  }

  /**
   * Ticks the same courier companies as before the list was loaded anew, with the same services and courier. Another shop
   * can have other accounts with them, and has other couriers. Gives what the user has to choose again.
   */
  function tickAgain(former: DispatchEntry[], isSameShop: boolean) {
    const kindOf = ({ group_value, tag, type }: DispatchEntry) => [group_value, tag, type].join()
    const again: DispatchEntry[] = []
    const lost = new Set<string>()
    for (const entry of former) {
      const { id, tag, is_appoint, appointId, appointName, appointPhone, appointList } = entry
      const alike = entries.value.filter((each) => kindOf(each) === kindOf(entry) && !again.includes(each))
      const same = alike.find((each) => each.id === id) ?? alike[0]
      if (!same) {
        lost.add('配送')
        continue
      }
      again.push(same)
      if (style.mode) formerPackages.set(same, entry.service_pkg_list ?? [])
      else if (!switchAgain(same, entry)) lost.add('增值服务')
      if ((isSameShop || tag === 'other') && same.is_appoint === is_appoint) {
        Object.assign(same, { appointId, appointName, appointPhone, appointList })
      } else if (appointId || appointName) lost.add('配送员')
    }
    // Nobody else is ticked for a company that is lost: a hurried tap would call him.
    changeTicks(() => {
      for (const entry of entries.value) entry.is_checked = again.includes(entry)
    })
    tickOrder.value = again
    return [...lost]
  }

  const tickGroup = (group: DispatchGroup) => changeTicks(() => toggleGroup(groups.value, group))

  /** Switches an extra for all entries of the same courier company that offer it. */
  function switchExtra(extra: Extra, changed: DispatchEntry, isOn: boolean) {
    keepChoice()
    for (const entry of entries.value) {
      const isSame = entry.tag === changed.tag && takes(entry, extra)
      if (isSame || entry === changed) entry[extra] = isOn ? 1 : 0
    }
    renewOutdatedPrices()
  }

  return {
    groups,
    entries,
    chosen,
    /** The chosen entries in the order in which they were ticked. */
    ticked,
    /** The entry whose extras the page shows. */
    current: computed(() => tickOrder.value.at(-1)),
    isMulti: computed(() => isMulti(setting.value)),
    isPricing: computed(() => entries.value.some(({ asked }) => asked)),
    showGroups,
    showAndPrice,
    requote,
    tick,
    tickGroup,
    tickAgain,
    switchExtra,
    keepChoice,
    priceWith: pricing.priceWith,
    takePackages: pricing.takePackages,
    pausePrices: pricing.pausePrices,
    resumePrices: pricing.resumePrices,
    togglePackage(entry: DispatchEntry, changed: ServicePackage) {
      keepChoice()
      return pricing.togglePackage(entry, changed)
    },
  }
}

export type Providers = ReturnType<typeof useProviders>
