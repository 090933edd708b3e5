import { ref, type Ref } from 'vue'
import { useAccountStore } from '@/store/modules/account'

interface Draft {
  text: Ref<string>
  /** With this it begins, as far as it has come back. */
  returned: string
  /** Texts that came back though they may have arrived, each with the newest message before it. */
  doubts: Map<string, number>
}

const drafts = new Map<string, Draft>()

/**
 * What the staff have begun to write to a customer. It waits while they answer another one, and for the account that
 * wrote it also when its login has ended.
 */
export function draftOf(userId: number) {
  const key = `${useAccountStore().getAccountDetail.id}-${userId}`
  const draft = drafts.get(key) ?? { text: ref(''), returned: '', doubts: new Map() }
  drafts.set(key, draft)
  return draft
}

const lines = (...texts: string[]) => texts.filter(Boolean).join('\n')

/** What hasn't gone out comes back before what was typed meanwhile, in the order in which it was written. */
export function putBack(draft: Draft, words: string) {
  const { text, returned } = draft
  const isThere = `${text.value}\n`.startsWith(`${returned}\n`)
  const typed = isThere ? text.value.slice(returned.length + 1) : text.value
  draft.returned = lines(isThere ? returned : '', words)
  text.value = lines(draft.returned, typed)
}

/** A text without the lines that turn out to have arrived. */
export const without = (text: string, words: string) =>
  `\n${text}\n`.replace(`\n${words}\n`, '\n').slice(1, -1)
