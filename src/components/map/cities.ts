export interface City {
  name: string
  code?: number | string
}

/** A city in the service's list, with the letter under which it is listed. */
export interface CityRow extends City {
  letter: string
}

interface Group {
  name: string
  items: (City & { value: number })[]
}

/** Groups cities by letter, in the order of the list; `value` is the index in the list. */
export function groupCities(list: CityRow[]) {
  const groups: Group[] = []
  list.forEach(({ letter, name, code }, value) => {
    if (groups.at(-1)?.name !== letter) groups.push({ name: letter, items: [] })
    groups.at(-1)!.items.push({ name, code, value })
  })
  return groups
}
