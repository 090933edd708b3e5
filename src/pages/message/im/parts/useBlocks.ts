import { shallowRef, watch } from 'vue'
import type { ChatMessage } from '@/types/im'

const SIZE = 10

/**
 * The places of the messages in blocks, by a number that a block keeps. The browser lays out a block as one: with
 * thousands of messages by themselves each step of the finger would cost it time.
 */
export function useBlocks(msgList: () => ChatMessage[]) {
  const blocks = shallowRef(new Map<number, number[]>())
  /** Counted from this message on, no block changes when others come before or behind it. */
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
