const decimals = (value: number) => String(value).split('.')[1]?.length ?? 0

/** A sum without the noise of binary fractions: 0.29 - 0.01 is 0.28. */
export function addStep(value: number, step: number) {
  const scale = 10 ** Math.max(decimals(value), decimals(step))
  return Math.round(value * scale + step * scale) / scale
}

/** What a typed text keeps: its digits, or from the first digit on a number with two decimal places at most. */
export function cleanNumber(text: string, integer: boolean) {
  return integer ? text.replace(/\D/g, '') : (/\d+(\.\d{0,2})?/.exec(text)?.[0] ?? '')
}
