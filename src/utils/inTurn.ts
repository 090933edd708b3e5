/** For what is sent faster than a poor line takes it: each waits for the one before, which it must not overtake. */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(send: () => Promise<T>) => {
    const own = last.then(send)
    last = own.catch(() => {})
    return own
  }
}
