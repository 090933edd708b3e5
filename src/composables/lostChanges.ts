import { isUnanswered } from '@/api'

/**
 * For a form that sends only what was changed: names what the user had changed in saves that got no answer. The service
 * may have taken these, so they count as changed even with their former values. Call `forget` when the form loads anew.
 */
export function lostChanges<Key = string>() {
  const lost = new Set<Key>()
  return {
    has: (key: Key) => lost.has(key),
    forget: () => lost.clear(),
    /** Sends a save that changes `keys`. */
    async save<T>(keys: Iterable<Key>, send: () => Promise<T>) {
      const changed = [...keys]
      try {
        const answer = await send()
        lost.clear()
        return answer
      } catch (error) {
        if (isUnanswered(error)) for (const key of changed) lost.add(key)
        throw error
      }
    },
  }
}
