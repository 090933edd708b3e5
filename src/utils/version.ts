/** Compares part by part as numbers, a missing part as 0; a part that is no number as text. Above 0: `a` is newer. */
export function compareVersions(a: string, b: string) {
  const left = a.split('.')
  const right = b.split('.')
  for (let part = 0; part < Math.max(left.length, right.length); part++) {
    const [x = '0', y = '0'] = [left[part], right[part]]
    const difference = Number(x) - Number(y)
    if (difference) return Number.isNaN(difference) ? x.localeCompare(y) : difference
  }
  return 0
}
