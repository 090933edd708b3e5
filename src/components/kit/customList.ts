import type { Component } from 'vue'

export type Row = Record<string, unknown>

/** What both search lists take. They stand in a popup that slides in from the right. */
export interface CustomListProps {
  /** Draws one row: it gets the row as `itemData` and emits `click`. */
  component?: Component
  /** Further props of each row. */
  componentOptions?: Row
  /** Ids of the chosen rows, with commas between them; marked when `checked` is set. */
  value?: string | number
  /** The field of a row that holds its id. */
  valueKey?: string
  checked?: boolean
  searchPlaceholder?: string
}
