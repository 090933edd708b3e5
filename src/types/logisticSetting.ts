import type { Choice } from './app'
import type { TemplateField } from './logistic'

/** Numbers and flags of the service may come as texts. */
type Value = number | string
type Flag = number | string

/** An order in which a shop's providers are offered. */
export interface SortMode {
  /** 3: the merchant's own order. */
  mode: Value
  title: string
  tip?: string
  is_checked?: Flag | boolean
  items?: SortedProvider[]
}
export interface SortedProvider {
  id: Value
  name: string
  label?: string
}

/** A provider's settings as the service stores them, by field: a list has commas between its values. */
export type ProviderSetting = Record<string, Value | undefined>

/** A part of a provider's settings page. */
export interface SettingGroup {
  title?: string
  /** "form": one row that opens a form; "btns" is not shown. */
  type?: string
  /** Of a form its fields. */
  item?: SettingItem[] | TemplateField[]
  /** "logistic_service": its choices need explaining. */
  flag?: string
  /** Of a form: the field that its row shows. */
  show_field?: string
  disabled?: Flag
}

export interface SettingItem {
  /** "select", "multiSelect", "checkbox", "switch" or "text". */
  type: string
  field: string
  label?: string
  /** Markup. */
  tips?: string
  /** Holds while none is stored. */
  value?: Value
  /** A list, or names by value, which only a picker shows. */
  options?: SettingOption[] | Record<string, string>
  /** Of a text. */
  content?: string
  disabled?: Flag
  /** Is saved together with the choice. */
  service_pkg?: string
}

export interface SettingOption extends Choice {
  tips?: string
  /** Of a checkbox: the field that it is saved in. */
  field?: string
  /** What is chosen along with it. */
  children?: OptionDetail[]
}
export interface OptionDetail {
  name: string
  field: string
  options: Choice[]
}
