/**
 * Positive if `a` is newer than `b`. Compares part by part, and a missing part counts as 0. Numbers are
 * compared by value ("1.0.10" follows "1.0.9"), everything else as text.
 */
export function compareVersions(a: string, b: string) {
  const left = a.split('.')
  const right = b.split('.')
  for (let at = 0; at < Math.max(left.length, right.length); at++) {
    const difference = (left[at] || '0').localeCompare(right[at] || '0', 'en', { numeric: true })
    if (difference) return difference
  }
  return 0
}
