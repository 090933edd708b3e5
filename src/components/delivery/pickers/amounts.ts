import { withPoint } from '@/components/kit/stepper'

export const MAX_AMOUNT = 1_000_000

/**
 * The field's text after typing: a whole amount without leading zeros, or empty; else the former text. A point at its end
 * stays, though it isn't part of the amount: without it, the next key would make 15 of 1.5.
 */
export function typedAmount(text: string, former: string) {
  const typed = withPoint(text.replace(/\s/g, ''))
  if (Number(typed) > MAX_AMOUNT) return String(MAX_AMOUNT)
  return /^([1-9]\d*)?\.?$/.test(typed) ? typed : former
}
