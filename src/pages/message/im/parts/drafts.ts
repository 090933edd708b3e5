import { ref, type Ref } from 'vue'
import { useAccountStore } from '@/store/modules/account'

interface Draft {
  text: Ref<string>
  /** The lines at the beginning of `text` that were put back because they couldn't be sent. */
  returned: string
  /** Texts that were put back but may have arrived, each with the id of the newest message before it was sent. */
  doubts: Map<string, number>
}

const drafts = new Map<string, Draft>()

/**
 * The unfinished text to a customer. It is kept while the staff answer somebody else, and even after a
 * logout, for the account that wrote it.
 */
export function draftOf(userId: number) {
  const key = `${useAccountStore().getAccountDetail.id}-${userId}`
  const draft = drafts.get(key) ?? { text: ref(''), returned: '', doubts: new Map() }
  drafts.set(key, draft)
  return draft
}

const lines = (...texts: string[]) => texts.filter(Boolean).join('\n')

/** Puts unsent text back in front of what was typed meanwhile, in the order in which it was written. */
export function putBack(draft: Draft, words: string) {
  const { text, returned } = draft
  const isThere = `${text.value}\n`.startsWith(`${returned}\n`)
  const typed = isThere ? text.value.slice(returned.length + 1) : text.value
  draft.returned = lines(isThere ? returned : '', words)
  text.value = lines(draft.returned, typed)
}

/** Removes the lines `words` from a text, because they have arrived after all. */
export const without = (text: string, words: string) =>
  `\n${text}\n`.replace(`\n${words}\n`, '\n').slice(1, -1)
