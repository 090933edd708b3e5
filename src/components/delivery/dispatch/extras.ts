import type { DispatchEntry, Extra, ServicePackage } from '@/types/delivery'

const extras: Extra[] = [
  'car',
  'direct',
  'cake',
  'insure',
  'special',
  'priority',
  'from_door',
  'to_door',
  'door_service',
  'traffic',
]

const offer = (entry: DispatchEntry, type: ServicePackage['type']) => Number(entry[type] ?? 0)

/**
 * Switches on the extras that are offered as switched on (`is_...` is 2). An extra without such a field is only
 * switched on in the group of the same name ("car", "direct").
 */
export function presetExtras(entry: DispatchEntry) {
  for (const extra of extras) {
    const isOn =
      entry[`is_${extra}`] === undefined ? entry.group_value === extra : offer(entry, `is_${extra}`) > 1
    entry[extra] = isOn ? 1 : 0
  }
}

/** Whether the courier company takes `kind`, such as a tip or an extra. If its entry doesn't say, it is assumed so. */
export function takes(entry: DispatchEntry, kind: string) {
  const flag = (entry as unknown as Record<string, unknown>)[`is_${kind}`]
  return flag === undefined || Number(flag) > 0
}

/** Switches the extras as in `former`. Answers whether all that were on are still offered. */
export function switchAgain(entry: DispatchEntry, former: DispatchEntry) {
  const offered = extras.filter((extra) => takes(entry, extra))
  for (const extra of offered) entry[extra] = former[extra]
  return extras.every((extra) => !former[extra] || offered.includes(extra))
}

/** Like `presetExtras`, for the ticks of service packages. A package that isn't offered as an extra keeps its tick. */
export function presetPackages(entry: DispatchEntry) {
  for (const each of entry.service_pkg_list ?? []) {
    const offered = offer(entry, each.type)
    each.is_checked = offered > 0 ? offered > 1 : !!each.is_checked
  }
}

export function dropPackages({ service_pkg_list = [] }: DispatchEntry) {
  for (const each of service_pkg_list) each.is_checked = false
}

/** Ticks the packages as in `former`. Answers whether all that were booked are still offered. */
export function bookAgain({ service_pkg_list = [] }: DispatchEntry, former: ServicePackage[]) {
  const sameIn = (list: ServicePackage[], { type }: ServicePackage) => list.find((each) => each.type === type)
  for (const each of service_pkg_list) each.is_checked = (sameIn(former, each) ?? each).is_checked
  return former.every((each) => !each.is_checked || sameIn(service_pkg_list, each))
}

export type ChosenExtras = Record<Extra, 0 | 1>

/** The extras that a dispatch includes. For a ticked entry, its service packages overrule the switches. */
export function chosenExtras(entry: DispatchEntry): ChosenExtras {
  const packages = (entry.is_checked && entry.service_pkg_list) || []
  const choice = (extra: Extra) => {
    const booked = packages.findLast(({ type }) => type === `is_${extra}`)
    return (booked ? booked.is_checked : entry[extra]) ? 1 : 0
  }
  return Object.fromEntries(extras.map((extra) => [extra, choice(extra)])) as ChosenExtras
}

/** The chosen extras as a text. If it differs from `pricedFor`, the entry's price is out of date. */
export const extrasKey = (entry: DispatchEntry) => Object.values(chosenExtras(entry)).join('')

export const bookedPackages = ({ service_pkg_list = [] }: DispatchEntry) =>
  service_pkg_list.filter(({ is_checked }) => is_checked)

export const packageTitles = (packages: ServicePackage[]) => packages.map(({ title }) => title).join('、')
