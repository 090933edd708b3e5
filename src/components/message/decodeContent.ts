import { EMOJI_MAP } from '@/lib/const/im'
import { readJson } from '@/utils/json'

const pictures = import.meta.glob<string>('@/assets/emoji/*.png', {
  eager: true,
  // Inlined in the code, a hundred pictures would delay the first message.
  query: '?url&no-inline',
  import: 'default',
})

export const emojiPicture = (file: string) => pictures[`/src/assets/emoji/${file}`]

/** A piece of a text: words, or an emoji's code with its picture. */
export interface TextPart {
  text: string
  src?: string
}

/** Splits a text at its emoji codes. Other words in brackets stay text. */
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

/** Reads the record in the text of a card or notice; gives an empty record if it can't be read. */
export function decodeRecord<T extends object>(content: unknown): Partial<T> {
  try {
    const record = readJson(content)
    return record && typeof record === 'object' ? record : {}
  } catch {
    return {}
  }
}
