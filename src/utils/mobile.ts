import type { Directive } from 'vue'

/**
 * Removes separators, Chinese words and the country code 86; latin letters stay. Numbers can begin with 186, so
 * "86" counts as the country code only from twelve characters on.
 */
const bare = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/\W/g, '')
    .replace(/^(?=.{12})0*86/, '')

/**
 * Groups a mobile number while it is typed or pasted: "138 0013 8000". Undefined for a text that is no mobile number.
 */
export function groupMobile(text: string | number = '') {
  const digits = bare(String(text))
  if (/\D|.{12}/.test(digits)) return undefined
  return digits.replace(/^(...)(.{1,4})/, '$1 $2 ').trim()
}

export const plainMobile = (text: string) => text.replace(/\s/g, '')

/** The mobile number in a text; undefined if there is none. */
export const readMobile = (text: string) => /^1\d{10}$/.exec(bare(text))?.[0]

/**
 * The account name that was typed for a login: a mobile number loses its blanks, any other name only the blank that
 * keyboards add after a suggested word.
 */
export const accountName = (text: string) => readMobile(text) ?? text.trim()

/**
 * Groups the mobile number in the input inside this element while it is edited, and keeps the cursor after
 * the same digit.
 */
export const vMobile: Directive<HTMLElement> = {
  mounted(element) {
    let former = ''
    const note = ({ target }: Event) => void (former = (target as HTMLInputElement).value)
    element.addEventListener('beforeinput', note)
    // Runs before the input's own listeners, which read the text that is set here.
    element.addEventListener(
      'input',
      ({ target }) => {
        const input = target as HTMLInputElement
        const { value } = input
        const end = input.selectionStart!
        // If only a blank was deleted, the user means the digit before it.
        const isBlank = value.length === former.length - 1 && plainMobile(value) === plainMobile(former)
        const typed = value.slice(0, isBlank ? end - 1 : end)
        const text = groupMobile(typed + value.slice(end))
        input.value = text ?? former
        const cursor = text === undefined ? end - value.length + former.length : groupMobile(typed)!.length
        input.setSelectionRange(cursor, cursor)
      },
      true,
    )
  },
}
