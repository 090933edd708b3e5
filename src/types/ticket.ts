/** On or off; the service also writes 1 and 0. */
type Flag = boolean | number

/** The settings of a line on a ticket. A line has only those that apply to it. */
export interface ModuleProperties {
  /** 1 small, 2 medium, 3 large, 4 extra large. */
  font_size?: number
  /** 1 black, 2 red. */
  font_color?: number
  font_weight?: Flag
  /** 1 left, 2 centre, 3 right. */
  align?: number
  is_show?: Flag
  /** The merchant may use this line. */
  is_setting?: Flag
  /** The customer's data are printed in full, not masked. */
  is_plaintext?: Flag
  /** A text, a link or a picture. A newly chosen picture is uploaded when the template is saved. */
  content?: string | { file: File | Blob; path: string }
  /** Width of the picture, in percent of the ticket's width. */
  print_ratio?: number
  /** The columns of the goods list: `value` has the chosen ones, `option` all that are offered. */
  tpl?: { value: number[]; option: { key: string; value: number }[] }
  /** Order of the goods: 0 as they come, 1 by price, 2 by quantity. */
  rank?: number
}

export interface ModuleChild {
  name: string
  /** The line's own key. */
  field: string
  tips?: string
  properties: ModuleProperties
}

/** A part of a printed ticket. Fields that aren't named here go back to the service unchanged. */
export interface TemplateModule {
  /** Tells what is printed. A template has each type only once. */
  type: string
  name: string
  is_show: Flag
  /** The module can be added again after it was hidden. */
  is_setting?: Flag
  /** The module's place, counted from 1. Hidden modules count too. */
  sort: number
  /** The module's lines by name. Some modules have none. */
  child?: Record<string, ModuleChild>
  /** Only used inside the client: the module is being edited. */
  is_editing?: boolean
}
