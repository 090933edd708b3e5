export const MAX_AMOUNT = 1_000_000

/** The field's text after typing: a whole amount without leading zeros, or empty; else the former text. */
export function typedAmount(text: string, former: string) {
  const digits = text.replace(/\s/g, '')
  if (Number(digits) > MAX_AMOUNT) return String(MAX_AMOUNT)
  return /^([1-9]\d*)?$/.test(digits) ? digits : former
}
