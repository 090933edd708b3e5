import { EMOJI_MAP } from '@/lib/const/im'
import { readJson } from '@/utils/json'

const pictures = import.meta.glob<string>('@/assets/emoji/*.png', {
  eager: true,
  // A hundred of them inside the code would hold up the first message.
  query: '?url&no-inline',
  import: 'default',
})

export const emojiPicture = (file: string) => pictures[`/src/assets/emoji/${file}`]

/** A piece of a text: words, or an emoji's code with its picture. */
export interface TextPart {
  text: string
  src?: string
}

/** Cuts a text at its emoji codes. Other words in brackets are words. */
export function decodeContent(content?: unknown): TextPart[] {
  // The service may send nothing, or a bare number.
  const parts = String(content ?? '')
    .split(/(\[[^[\]]*\])/)
    .filter(Boolean)
  return parts.map((text) => {
    const file = EMOJI_MAP.get(text)
    return file ? { text, src: emojiPicture(file) } : { text }
  })
}

/** The record that a card or a notice consists of; an empty one when it can't be read. */
export function decodeRecord<T extends object>(content: unknown): Partial<T> {
  try {
    const record = readJson(content)
    return record && typeof record === 'object' ? record : {}
  } catch {
    return {}
  }
}
