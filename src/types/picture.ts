/** A picture in a form: not yet uploaded (`file`, shown from `path`), or on the server (`src` or `url`). */
export interface Picture {
  file?: File
  path?: string
  src?: string
  url?: string
  [field: string]: unknown
}
