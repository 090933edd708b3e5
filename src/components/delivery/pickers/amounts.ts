export const MAX_AMOUNT = 1_000_000

/** What the field holds after a change: a whole amount without a leading zero, nothing, or its former text. */
export function typedAmount(text: string, former: string) {
  const digits = text.replace(/\s/g, '')
  if (Number(digits) > MAX_AMOUNT) return String(MAX_AMOUNT)
  return /^([1-9]\d*)?$/.test(digits) ? digits : former
}
