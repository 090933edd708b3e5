/** Sends requests one after the other, so that a later one can't overtake an earlier one on a slow line. */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(send: () => Promise<T>) => {
    const own = last.then(send)
    last = own.catch(() => {})
    return own
  }
}
