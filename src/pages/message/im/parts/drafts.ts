import { ref, type Ref } from 'vue'
import { onMerchantEnd } from '@/store/merchant'

let drafts = new Map<number, Ref<string>>()
// What is put back late stays in the record of those who wrote it.
onMerchantEnd(() => (drafts = new Map()))

/** What the staff have begun to write to a customer. It waits while they answer another one. */
export function draftOf(userId: number) {
  const draft = drafts.get(userId) ?? ref('')
  drafts.set(userId, draft)
  return draft
}
