import { computed, ref, shallowRef } from 'vue'
import { $api } from '@/api'
import type {
  DeliveryQuote,
  DispatchEntry,
  DispatchGroup,
  DispatchSetting,
  Extra,
  ServicePackage,
} from '@/types/delivery'
import type { Failure } from '@/types/reply'
import { withLists } from '@/utils/data'
import { debounce } from '@/utils/timing'
import { $toast } from '@/utils/toast'
import { extrasKey, presetExtras, presetPackages } from './extras'
import { quoteRequest, takeFailure, takeQuote, type DispatchForm } from './quotes'
import { isGrabbing, isMulti, isQuoted, preselect, toggle, toggleGroup } from './selection'
import type { DispatchStyle } from './style'

/** If no further price comes for so long, the merchant's usual choice is ticked without the missing prices. */
const PATIENCE_MS = 2000

/** Whether the courier company takes `kind`, such as a tip or an extra. If its entry doesn't say, it is assumed so. */
function takes(entry: DispatchEntry, kind: string) {
  const flag = (entry as unknown as Record<string, unknown>)[`is_${kind}`]
  return flag === undefined || Number(flag) > 0
}

/** The courier companies for one order, with their prices and ticks. */
export function useProviders(orderId: string, style: DispatchStyle, form: DispatchForm) {
  const groups = ref<DispatchGroup[]>([])
  const setting = shallowRef<DispatchSetting>({})
  const entries = computed(() => groups.value.flatMap(({ items }) => items))
  const chosen = computed(() => entries.value.filter(({ is_checked }) => is_checked))
  /** The ticked entries, in the order in which they were ticked. */
  const sequence = shallowRef<DispatchEntry[]>([])
  const ticked = computed(() => {
    const place = (entry: DispatchEntry) => sequence.value.indexOf(entry) + 1 || Infinity
    return [...chosen.value].sort((a, b) => place(a) - place(b) || 0)
  })
  const isPricing = computed(() => entries.value.some(({ asked }) => asked))
  let asked = 0
  /** The merchant's usual choice is still to be ticked. */
  let isDue = false

  async function ask(entry: DispatchEntry) {
    const { url, fields } = quoteRequest(orderId, entry, form, style)
    return (await $api.call<Partial<DeliveryQuote>>(url, fields)).data ?? {}
  }

  /** Requests an entry's price. If several requests run for one entry, only the latest answer counts. */
  async function renew(entry: DispatchEntry, isAnew: boolean) {
    const turn = (entry.asked = ++asked)
    entry.pricedFor = extrasKey(entry)
    const quote = await ask(entry).catch(() => undefined)
    if (entry.asked !== turn) return
    entry.asked = undefined
    if (quote) takeQuote(entry, quote, style, isAnew)
    else takeFailure(entry)
    choose()
    hurry()
  }

  function choose(isLate = false) {
    const usual = isDue && preselect(groups.value, setting.value, style, isLate)
    if (usual) {
      isDue = false
      sequence.value = usual
    }
    refresh()
  }
  const hurry = debounce(() => choose(true), PATIENCE_MS)

  /** Ticks and switches change the extras of a dispatch. Entries whose extras have changed get a new price. */
  function refresh() {
    for (const entry of entries.value) {
      if (entry.pricedFor !== undefined && entry.pricedFor !== extrasKey(entry)) void renew(entry, false)
    }
  }

  function askAll(list: DispatchEntry[]) {
    for (const entry of list) if (isQuoted(entry)) void renew(entry, style.choosesAnew)
    choose()
  }

  /** Shows courier companies that already have their prices. */
  function show(list: DispatchGroup[], how: DispatchSetting) {
    groups.value = list
    setting.value = how
    sequence.value = chosen.value
  }

  function open(list: DispatchGroup[], how: DispatchSetting) {
    const plain = list.flatMap(({ value, items }) => {
      for (const entry of items) entry.group_value = value
      return items
    })
    const usual = plain.find(({ is_default }) => Number(is_default) === 1)
    for (const entry of plain) {
      presetExtras(withLists(entry, 'service_pkg_list'))
      if (style.mode) entry.is_checked = entry === usual
    }
    show(list, how)
    isDue = true
    askAll(entries.value)
  }

  /** Tip, weight or time has changed. Entries that don't depend on it keep their price and their tick. */
  function requote(kind: 'tips' | 'weight' | 'delivery_time') {
    const affected = entries.value.filter((entry) => takes(entry, kind))
    if (style.choosesAnew) {
      isDue = true
      for (const entry of affected) entry.is_checked = false
    }
    askAll(affected)
  }

  function follow(entry: DispatchEntry) {
    const others = sequence.value.filter((each) => each.is_checked && each !== entry)
    const isShown = entry.is_checked && !(isMulti(setting.value) && isGrabbing(entry))
    sequence.value = isShown ? [...others, entry] : others
  }

  /** After the user's own tap, the usual choice isn't ticked any more. New ticks start with the preset packages. */
  function decide(change: () => void) {
    const former = chosen.value
    isDue = false
    change()
    for (const entry of chosen.value) if (!former.includes(entry)) presetPackages(entry)
  }

  function tick(entry: DispatchEntry) {
    decide(() => toggle(groups.value, entry, setting.value, style))
    follow(entry)
    refresh()
  }

  function tickGroup(group: DispatchGroup) {
    decide(() => toggleGroup(groups.value, group))
    refresh()
  }

  /** Switches an extra for all entries of the same courier company that offer it. */
  function turn(extra: Extra, changed: DispatchEntry, isOn: boolean) {
    for (const entry of entries.value) {
      const isSame = entry.tag === changed.tag && takes(entry, extra)
      if (isSame || entry === changed) entry[extra] = isOn ? 1 : 0
    }
    refresh()
  }

  /** Requests the price with other packages. Rejects with the reason if there is no price. */
  async function priceWith(entry: DispatchEntry, service_pkg_list: ServicePackage[]) {
    const quote = await ask({ ...entry, service_pkg_list })
    if (quote.code || quote.amount === undefined) throw { message: quote.message } satisfies Failure
    return quote
  }

  function takePackages(entry: DispatchEntry, packages: ServicePackage[], quote: Partial<DeliveryQuote>) {
    // A running price request was sent with the former packages: its answer is ignored.
    entry.asked = undefined
    entry.service_pkg_list = packages
    entry.pricedFor = extrasKey(entry)
    takeQuote(entry, quote, style, false)
  }

  /** Ticks or unticks a package once the new price has come. Without a price nothing changes. */
  async function togglePackage(entry: DispatchEntry, changed: ServicePackage) {
    if (entry.asked) return
    const packages = (entry.service_pkg_list ?? []).map((each) =>
      each === changed ? { ...each, is_checked: !each.is_checked } : each,
    )
    const turn = (entry.asked = ++asked)
    const isWanted = () => entry.asked === turn && entry.is_checked
    try {
      const quote = await priceWith(entry, packages)
      if (isWanted()) takePackages(entry, packages, quote)
    } catch (error) {
      if (isWanted()) $toast((error as Failure).message || '计价失败')
    }
    if (entry.asked === turn) entry.asked = undefined
  }

  return {
    groups,
    entries,
    chosen,
    /** The chosen entries in the order in which they were ticked. */
    ticked,
    /** The entry whose extras the page shows. */
    current: computed(() => sequence.value.at(-1)),
    isMulti: computed(() => isMulti(setting.value)),
    isPricing,
    show,
    open,
    requote,
    tick,
    tickGroup,
    turn,
    priceWith,
    takePackages,
    togglePackage,
  }
}

export type Providers = ReturnType<typeof useProviders>
