import type { Directive } from 'vue'

/** Without what is typed between the digits, and the country's code, which isn't told from 186 before the twelfth digit. */
const bare = (text: string) => text.replace(/[\s\p{Cf}+-]/gu, '').replace(/^(?=.{12})0*86/, '')

/** "138 0013 8000" as it is typed, or copied with the country's code; nothing for a text that is no number. */
export function groupMobile(text: string | number = '') {
  const digits = bare(String(text)).slice(0, 11)
  if (/\D/.test(digits)) return undefined
  return digits.replace(/^(...)(.{1,4})/, '$1 $2 ').trim()
}

export const plainMobile = (text: string) => text.replace(/\s/g, '')

/** The number in a text that needn't be a mobile's: an account goes by its name too, a shop has a landline. */
export const readMobile = (text: string) => /^1\d{10}$/.exec(bare(text))?.[0]

/** Keeps the number in the input below it grouped while it is edited, and the cursor behind the same digit. */
export const vMobile: Directive<HTMLElement> = {
  mounted(element) {
    let former = ''
    const note = ({ target }: Event) => void (former = (target as HTMLInputElement).value)
    element.addEventListener('beforeinput', note)
    // Before the input's own listeners: they take over the text as it stands here.
    element.addEventListener(
      'input',
      ({ target }) => {
        const input = target as HTMLInputElement
        const typed = input.value.slice(0, input.selectionStart!)
        input.value = groupMobile(input.value) ?? former
        const cursor = groupMobile(typed)?.length ?? input.value.length
        input.setSelectionRange(cursor, cursor)
      },
      true,
    )
  },
}
