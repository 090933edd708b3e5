import { shallowRef, watch } from 'vue'
import type { ChatMessage } from '@/types/im'

const SIZE = 10

/**
 * Puts the messages' indexes into blocks, each with a number that doesn't change. The browser lays out a
 * block as a whole; with thousands of single messages scrolling would be slow.
 */
export function useBlocks(msgList: () => ChatMessage[]) {
  const blocks = shallowRef(new Map<number, number[]>())
  /** Id of the message from which blocks are counted, so that new messages don't change old blocks. */
  let origin: number | undefined

  function divide(messages: ChatMessage[]) {
    if (!messages.some(({ id }) => id === origin)) origin = messages[0]?.id
    const start = messages.findIndex(({ id }) => id === origin)
    const divided = new Map<number, number[]>()
    for (const place of messages.keys()) {
      const number = Math.floor((place - start) / SIZE)
      divided.set(number, [...(divided.get(number) ?? []), place])
    }
    blocks.value = divided
  }
  watch(msgList, divide, { immediate: true })

  return blocks
}
