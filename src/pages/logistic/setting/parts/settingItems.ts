import type { Choice } from '@/types/app'
import type { OptionDetail, ProviderSetting, SettingItem } from '@/types/logisticSetting'

type Value = ProviderSetting[string]
/** What the option sheet edits: the choice, and what is saved together with it. */
export type Choices = Record<string, Value | (number | string)[]>

export const CHOICES = ['select', 'multiSelect', 'checkbox']

/** Nothing is stored: the item's own value holds. */
const isEmpty = (value: Value) => value === undefined || Number(value) === 0
/** Numbers come as texts, too. A list of one counts as that one. */
export const isSame = (one: unknown, other: unknown) => String(one) === String(other)

/** For a picker. */
export const namesOf = (options: Choice[] | Record<string, string> = {}) =>
  Array.isArray(options) ? Object.fromEntries(options.map(({ value, name }) => [value, name])) : options

export const optionsOf = ({ options }: SettingItem) => (Array.isArray(options) ? options : [])

const valueOf = ({ field, value }: SettingItem, setting: ProviderSetting) =>
  isEmpty(setting[field]) ? value : setting[field]

/** The names of what is chosen. */
export function choiceText(item: SettingItem, setting: ProviderSetting) {
  const options = optionsOf(item)
  const current = String(valueOf(item, setting) ?? '')
  if (item.type !== 'checkbox') return options.find(({ value }) => isSame(value, current))?.name ?? ''
  const chosen = current.split(',')
  const names = options.filter(({ value }) => chosen.includes(String(value))).map(({ name }) => name)
  return names.join(',')
}

function storedChoice({ type, field }: SettingItem, setting: ProviderSetting) {
  const stored = setting[field]
  const values = String(stored ?? '')
    .split(',')
    .filter(Boolean)
  if (type === 'checkbox') return values
  if (type === 'multiSelect') return Number(stored) <= 0 ? [] : values.map(Number)
  return stored
}

/** What the option sheet begins with. */
export function choicesOf(item: SettingItem, setting: ProviderSetting): Choices {
  const current = valueOf(item, setting)
  const details = optionsOf(item).find(({ value }) => isSame(value, current))?.children ?? []
  return {
    [item.field]: storedChoice(item, setting),
    ...('service_pkg' in item && { service_pkg: item.service_pkg ?? '' }),
    ...Object.fromEntries(details.map(({ field }) => [field, setting[field]])),
  }
}

/** How the service wants to be told of a change: several fields and values have commas between them. */
export interface SettingChange {
  field: string
  val: number | string
}

export function changeOf(item: SettingItem, choices: Choices): SettingChange {
  const { type, field } = item
  const chosen = choices[field]
  if (Array.isArray(chosen) && type === 'checkbox') {
    const fields = chosen.flatMap((value) =>
      optionsOf(item)
        .filter((option) => option.field && isSame(option.value, value))
        .map((option) => option.field),
    )
    return { field: fields.join() || field, val: chosen.join() }
  }
  if (Array.isArray(chosen) && !chosen.length) return { field, val: '' }
  return { field: Object.keys(choices).join(), val: Object.values(choices).join() }
}

/** These cost more or exclude others: the service is asked first. */
export const needsCheck = ({ field }: SettingChange) => /extra_is_(cake|direct)/.test(field)

/** The option shown for a detail: the first one while none is stored. */
export const detailOf = ({ field, options }: OptionDetail, choices: Choices) =>
  options.find(({ value }) => isSame(value, choices[field])) ?? options[0]
