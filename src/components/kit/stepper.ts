const decimals = (value: number) => String(value).split('.')[1]?.length ?? 0

/** A sum without rounding errors: 0.29 - 0.01 is 0.28. */
export function addStep(value: number, step: number) {
  const scale = 10 ** Math.max(decimals(value), decimals(step))
  return Math.round(value * scale + step * scale) / scale
}

/** Chinese keyboards have another sign for the point of a number. */
export const withPoint = (text: string) => text.replace(/[。．]/g, '.')

/**
 * What remains of a typed text: the first number in it, with up to two decimal places; ".5" becomes 0.5. Of a whole number
 * the digits up to a point remain, and the point: without it, the next key would make 15 of 1.5.
 */
export function cleanNumber(text: string, integer: boolean) {
  const typed = withPoint(text)
  if (integer) return typed.replace(/[^\d.]/g, '').replace(/\..*/, '.')
  return (/\d*\.\d{0,2}|\d+/.exec(typed)?.[0] ?? '').replace(/^\./, '0.')
}
