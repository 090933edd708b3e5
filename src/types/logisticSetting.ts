import type { Choice } from './app'
import type { TemplateField } from './logistic'

/** Numbers and flags of the service may come as texts. */
type Value = number | string
type Flag = number | string

/** A way to sort the courier companies of a shop. */
export interface SortMode {
  /** 3: the merchant arranges the courier companies by hand. */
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

/** A courier company's settings by field, as the service stores them. Several values are joined with commas. */
export type ProviderSetting = Record<string, Value | undefined>

/** A part of a courier company's settings page. */
export interface SettingGroup {
  title?: string
  /** "form": a single row that opens a form; a part of type "btns" isn't shown. */
  type?: string
  /** The settings in this part, or the fields of the form. */
  item?: SettingItem[] | TemplateField[]
  /** "logistic_service": the options open in a sheet that explains them. */
  flag?: string
  /** Only for a form: the setting whose value the row shows. */
  show_field?: string
  disabled?: Flag
}

export interface SettingItem {
  /** "select", "multiSelect", "checkbox", "switch" or "text". */
  type: string
  field: string
  label?: string
  /** May contain HTML: shown through `RichText`. */
  tips?: string
  /** Applies while no value is stored. */
  value?: Value
  /** A list, or a record with names by value. Names from a record are only shown in the picker, not in the row. */
  options?: SettingOption[] | Record<string, string>
  /** The text of an item of type "text". */
  content?: string
  disabled?: Flag
  /** Saved together with the chosen option. */
  service_pkg?: string
}

export interface SettingOption extends Choice {
  tips?: string
  /** Only for a checkbox: the field in which the tick of this option is saved. */
  field?: string
  /** Further choices that belong to this option. */
  children?: OptionDetail[]
}
export interface OptionDetail {
  name: string
  field: string
  options: Choice[]
}
