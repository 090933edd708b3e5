import { ref, type Ref } from 'vue'
import { useAccountStore } from '@/store/modules/account'

interface Draft {
  text: Ref<string>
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
  const draft = drafts.get(key) ?? { text: ref(''), doubts: new Map() }
  drafts.set(key, draft)
  return draft
}

/** What hasn't gone out comes back before what was typed meanwhile. */
export function putBack({ text }: Draft, words: string) {
  text.value = [words, text.value].filter(Boolean).join('\n')
}

/** What came back has arrived after all. */
export function takeOut({ text }: Draft, words: string) {
  if (`${text.value}\n`.startsWith(`${words}\n`)) text.value = text.value.slice(words.length + 1)
}
