/** On or off; the service also writes 1 and 0. */
type Flag = boolean | number

/** What can be set about a line of a ticket; a line has only those that apply to it. */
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
  /** Nothing of the customer's data is masked. */
  is_plaintext?: Flag
  /** A text, a link, or a picture: one that was just chosen is uploaded when the template is saved. */
  content?: string | { file: File | Blob; path: string }
  /** Width of a picture in percent of the ticket's. */
  print_ratio?: number
  /** Columns of the goods list. */
  tpl?: { value: number[]; option: { key: string; value: number }[] }
  /** Order of the goods: 0 as they come, 1 by price, 2 by quantity. */
  rank?: number
}

export interface ModuleChild {
  name: string
  /** Its own key. */
  field: string
  tips?: string
  properties: ModuleProperties
}

/** A part of a printed ticket. Fields that are not named here go back to the service as they came. */
export interface TemplateModule {
  /** Tells what is printed; each type stands once in a template. */
  type: string
  name: string
  is_show: Flag
  /** Optional: once hidden, it can be added again. */
  is_setting?: Flag
  /** From 1, hidden modules included. */
  sort: number
  /** Its lines by name: some have none. */
  child?: Record<string, ModuleChild>
  /** The client's own: under edit. */
  is_editing?: boolean
}
