/** A number of a report; without a value it is 0. */
export interface Figure {
  title: string
  value?: number | string
  unit?: string
}
