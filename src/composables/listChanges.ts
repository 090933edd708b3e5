/** What lists have sent, until its answer comes. */
const sent = new Set<Promise<unknown>>()

/** For what lists show: after a refusal `renew` reads it again, for another phone may have been faster. */
export async function changeListed(change: () => Promise<unknown>, renew: () => unknown = () => {}) {
  const answer = change()
  sent.add(answer)
  try {
    await answer
  } catch (error) {
    // A question that was left has changed nothing.
    if (typeof error !== 'string') void renew()
    throw error
  } finally {
    sent.delete(answer)
  }
}

/** For a list that opens: what was sent from the page before may be done only later. */
export async function afterChanges(renew: () => unknown) {
  if (!sent.size) return
  await Promise.allSettled(sent)
  void renew()
}
