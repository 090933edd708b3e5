/** A code that stays in front of the camera is looked at again after so many milliseconds. */
const PAUSE = 500
/** One that was read again counts as new so long after its last read. */
const FORGET = 10_000

/**
 * For a scanner that reads on: tells whether a code is another one than the last. That one is left alone while it stays
 * in view, for it would be sent again and again; `restart` then reads the next code.
 */
export function watchCodes(restart: () => void) {
  let last = ''
  let forgetting: ReturnType<typeof setTimeout> | undefined

  return (code: string) => {
    // What was to be forgotten is the former code, never the one that is being sent.
    clearTimeout(forgetting)
    if (code !== last) {
      last = code
      return true
    }
    forgetting = setTimeout(() => (last = ''), FORGET)
    setTimeout(restart, PAUSE)
    return false
  }
}
