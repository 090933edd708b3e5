import type { RadioOption } from '@/types/rider'

/** Any value counts, also 0 and an empty text. */
export const keyOf = ({ value, id }: RadioOption) => value ?? id ?? ''
export const titleOf = ({ title, name }: { title?: string; name?: string }) => title || name || ''
