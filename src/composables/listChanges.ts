import { onActivated } from 'vue'

/** What lists have sent, until its answer comes. */
const sent = new Set<Promise<unknown>>()

/** For what lists show: after a refusal `renew` reads it again, for another phone may have been faster. */
export async function changeListed<T>(change: () => Promise<T>, renew: () => unknown = () => {}) {
  const answer = change()
  sent.add(answer)
  try {
    return await answer
  } catch (error) {
    // A question that was left has changed nothing.
    if (typeof error !== 'string') void renew()
    throw error
  } finally {
    sent.delete(answer)
  }
}

/**
 * For a list that other pages change: `renew` reads it again when the user comes back from them, and once more when what
 * they have sent is done.
 */
export function useFresh(renew: () => unknown) {
  async function follow() {
    if (!sent.size) return
    await Promise.allSettled(sent)
    void renew()
  }
  void follow()
  onActivated(() => {
    void renew()
    void follow()
  })
}
