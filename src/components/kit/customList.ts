import type { Component } from 'vue'

export type Row = Record<string, unknown>

/** Props of `CustomList` and `LocalCustomList`, which open in a popup that slides in from the right. */
export interface CustomListProps {
  /** Draws one row: it gets the row as `itemData` and emits `click`. */
  component?: Component
  /** Further props for `component`. */
  componentOptions?: Row
  /** Ids of the selected rows, with commas between them. They are marked if `checked` is set. */
  value?: string | number
  /** The field of a row that holds its id. */
  valueKey?: string
  checked?: boolean
  searchPlaceholder?: string
}
