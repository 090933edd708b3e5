const decimals = (value: number) => String(value).split('.')[1]?.length ?? 0

/** A sum without rounding errors: 0.29 - 0.01 is 0.28. */
export function addStep(value: number, step: number) {
  const scale = 10 ** Math.max(decimals(value), decimals(step))
  return Math.round(value * scale + step * scale) / scale
}

/**
 * What remains of a typed text: its digits, or the first number in it, with up to two decimal places; ".5" becomes 0.5.
 */
export function cleanNumber(text: string, integer: boolean) {
  if (integer) return text.replace(/\D/g, '')
  return (/\d*\.\d{0,2}|\d+/.exec(text)?.[0] ?? '').replace(/^\./, '0.')
}
