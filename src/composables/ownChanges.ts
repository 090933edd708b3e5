import { deepClone, isObjectValueEqual } from '@/utils/data'
import { lostChanges } from './lostChanges'

/** Text fields and pickers hand 5 back as "5", which is no change. */
function asTexts(value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.map(asTexts)
  if (Object.prototype.toString.call(value) !== '[object Object]') return value
  return Object.fromEntries(Object.entries(value as object).map(([name, each]) => [name, asTexts(each)]))
}

/**
 * For a form that changes a stored record and sends all of it: tells what the user has changed from what only came from
 * the service. Before a save, the form takes the record as it is by then, so that a colleague's changes aren't undone.
 * `together` lists fields that depend on each other: if the user has changed one of them, all are the user's.
 */
export function ownChanges<T extends object>(form: () => T, together: (keyof T)[][] = []) {
  const lost = lostChanges<keyof T>()
  /** Each field as the form last got it from the service. */
  let given: Partial<T> = {}

  /** A record may have fields now that it didn't have before. */
  const groups = (now: T) => {
    const fields = Object.keys({ ...given, ...now }) as (keyof T)[]
    const single = fields.filter((field) => !together.flat().includes(field))
    return [...together, ...single.map((field) => [field])]
  }
  const isSame = (one: Partial<T>, other: Partial<T>) => (field: keyof T) =>
    isObjectValueEqual(asTexts(one[field]), asTexts(other[field]))
  const isOwn = (fields: (keyof T)[]) => fields.some(lost.has) || !fields.every(isSame(form(), given))

  return {
    /** Call this when the form is filled. */
    begin(loaded: T) {
      given = deepClone(loaded)
      lost.forget()
    },
    /** Puts into the form what a colleague has changed, except what was changed here too. Returns these fields. */
    takeNews(now: T) {
      const news = groups(now).filter((fields) => !isOwn(fields) && !fields.every(isSame(given, now)))
      const fields = news.flat()
      const values = Object.fromEntries(fields.map((field) => [field, now[field]])) as Partial<T>
      Object.assign(form(), values)
      Object.assign(given, deepClone(values))
      return fields
    },
    /** Sends the form. */
    async save<Answer>(send: () => Promise<Answer>) {
      const sent = deepClone(form())
      const answer = await lost.save(groups(form()).filter(isOwn).flat(), send)
      given = sent
      return answer
    },
  }
}
