import type { Key } from '@/components/kit/choices'

/** Named by its `value`, or by its `id` where it has none. */
export interface RadioOption {
  value?: Key | null
  id?: Key
  title?: string
  name?: string
  /** Markup. */
  desc?: string
}
