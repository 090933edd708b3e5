import type { RadioOption } from '@/types/rider'

/** An option's key is its `value`, even if that is 0 or an empty text. Options without a `value` go by their `id`. */
export const keyOf = ({ value, id }: RadioOption) => value ?? id ?? ''
export const titleOf = ({ title, name }: { title?: string; name?: string }) => title || name || ''
