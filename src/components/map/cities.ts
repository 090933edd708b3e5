export interface City {
  name: string
  code?: number | string
}

/** As the service lists it. */
export interface CityRow extends City {
  letter: string
}

interface Group {
  name: string
  items: (City & { value: number })[]
}

/** Cities under their letters, in the list's own order; `value` is their place in it. */
export function groupCities(list: CityRow[]) {
  const groups: Group[] = []
  list.forEach(({ letter, name, code }, value) => {
    if (groups.at(-1)?.name !== letter) groups.push({ name: letter, items: [] })
    groups.at(-1)!.items.push({ name, code, value })
  })
  return groups
}
