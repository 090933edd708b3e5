import type { Choice } from '@/types/app'
import type { OptionDetail, ProviderSetting, SettingItem } from '@/types/logisticSetting'

type Value = ProviderSetting[string]
/** The record that the option sheet edits: the choice, and other fields that are saved with it. */
export type Choices = Record<string, Value | (number | string)[]>

export const CHOICES = ['select', 'multiSelect', 'checkbox']

/** Whether no value is stored. Then the item's own `value` applies. */
const isEmpty = (value: Value) => value === undefined || Number(value) === 0
/** Compares as texts, since numbers may come as texts. A list with one value equals that value. */
export const isSame = (one: unknown, other: unknown) => String(one) === String(other)

/** The names of the options by their value, as a picker needs them. */
export const namesOf = (options: Choice[] | Record<string, string> = {}) =>
  Array.isArray(options) ? Object.fromEntries(options.map(({ value, name }) => [value, name])) : options

export const optionsOf = ({ options }: SettingItem) => (Array.isArray(options) ? options : [])

const valueOf = ({ field, value }: SettingItem, setting: ProviderSetting) =>
  isEmpty(setting[field]) ? value : setting[field]

/** The names of the chosen options. */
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

/** The choices with which the option sheet opens. */
export function choicesOf(item: SettingItem, setting: ProviderSetting): Choices {
  const current = valueOf(item, setting)
  const details = optionsOf(item).find(({ value }) => isSame(value, current))?.children ?? []
  return {
    [item.field]: storedChoice(item, setting),
    ...('service_pkg' in item && { service_pkg: item.service_pkg ?? '' }),
    ...Object.fromEntries(details.map(({ field }) => [field, setting[field]])),
  }
}

/** A change in the form that the service expects: several fields or values are joined with commas. */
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

/** These settings cost more or exclude others, so the service is asked before they are saved. */
export const needsCheck = ({ field }: SettingChange) => /extra_is_(cake|direct)/.test(field)

/** What is chosen for a detail (a further choice within an option): the first entry while none is stored. */
export const detailOf = ({ field, options }: OptionDetail, choices: Choices) =>
  options.find(({ value }) => isSame(value, choices[field])) ?? options[0]
