import { ref } from 'vue'
import { showFailure } from '@/api'
import { followed } from './listChanges'

/** The end of a page (`usePageEnd`), from its first question or step until another page is open. */
export interface Ending {
  /** False once another page is open, or this one with another input. */
  isHere: () => boolean
  leave: () => unknown
  /** The page has sent what it is for, and can only be left. Not so if the user has just tapped the back icon. */
  isDone?: boolean
  /** The next page couldn't be opened. */
  hasFailed?: boolean
}

export const pageOnShow: { ending?: Ending } = {}

/** Whether the page on show has begun to end. If it is done but couldn't be left, this tries to leave it again. */
function hasEnded() {
  const { ending } = pageOnShow
  if (!ending?.isHere()) return false
  if (ending.hasFailed) void ending.leave()
  return true
}

/**
 * For a button that sends something: further taps do nothing until the request is done and, if it ends the
 * page, until the page has been left. Failures are toasted.
 */
export function useSubmit() {
  const isSending = ref(false)

  async function submit(send: () => Promise<unknown>) {
    if (isSending.value || hasEnded()) return
    isSending.value = true
    try {
      await followed(send, true)
      if (pageOnShow.ending) pageOnShow.ending.isDone = true
    } catch (error) {
      showFailure(error)
    } finally {
      isSending.value = false
    }
  }

  return { isSending, submit }
}
