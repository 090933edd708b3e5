/** Milliseconds until a code that stays in front of the camera is read again. */
const PAUSE = 500
/** A repeated code counts as new if it has not been read for so many milliseconds. */
const FORGET = 10_000

/**
 * For a scanner that goes on reading: tells whether a code differs from the last one. A code that stays in
 * view is ignored, or it would be sent again and again; `restart` then reads the next code.
 */
export function watchCodes(restart: () => void) {
  let last = ''
  let forgetting: ReturnType<typeof setTimeout> | undefined

  return (code: string) => {
    // The timer was set for the former code. It must not clear `last` while the new code is being sent.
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
