/** A number in a report. Without a value, 0 is shown. */
export interface Figure {
  title: string
  value?: number | string
  unit?: string
}
