import type { Directive } from 'vue'

/** Without what is typed between the digits, and the country's code. */
const bare = (text: string) => text.replace(/^[\W0]*86|[\s\p{Cf}-]/gu, '')

/** "138 0013 8000" as it is typed, or copied with the country's code; nothing for a text that is no number. */
export function groupMobile(text: string | number = '') {
  const digits = bare(String(text)).slice(0, 11)
  if (/\D/.test(digits)) return undefined
  return digits.replace(/^(...)(.{1,4})/, '$1 $2 ').trim()
}

export const plainMobile = (text: string) => text.replace(/\s/g, '')

/** An account goes by its name or its mobile number. */
export const accountName = (text: string) => (/^1\d{10}$/.test(bare(text)) ? bare(text) : text.trim())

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
