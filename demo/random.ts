/** Random values that repeat: the same seed gives the same world in every test. */
export interface Random {
  /** From 0 up to, not including, 1. */
  (): number
  /** A whole number, both ends included. */
  int(from: number, to: number): number
  chance(share: number): boolean
  pick<T>(list: readonly T[]): T
  /** Some of the list, in another order. */
  some<T>(list: readonly T[], count: number): T[]
  digits(count: number): string
}

export function createRandom(seed: string): Random {
  let state = 2166136261
  for (const char of seed) state = Math.imul(state ^ char.charCodeAt(0), 16777619)

  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  const int = (from: number, to: number) => from + Math.floor(next() * (to - from + 1))

  return Object.assign(next, {
    int,
    chance: (share: number) => next() < share,
    pick: <T>(list: readonly T[]) => list[int(0, list.length - 1)]!,
    some<T>(list: readonly T[], count: number) {
      const left = [...list]
      return Array.from(
        { length: Math.min(count, left.length) },
        () => left.splice(int(0, left.length - 1), 1)[0]!,
      )
    },
    digits: (count: number) => Array.from({ length: count }, () => int(0, 9)).join(''),
  })
}
