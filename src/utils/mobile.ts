import type { Directive } from 'vue'

/** Without what stands around the digits, and the country's code, which isn't told from 186 before the twelfth digit. */
const bare = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/\W/g, '')
    .replace(/^(?=.{12})0*86/, '')

/** "138 0013 8000" as it is typed, or copied with the country's code; nothing for a text that is no number. */
export function groupMobile(text: string | number = '') {
  const digits = bare(String(text))
  if (/\D|.{12}/.test(digits)) return undefined
  return digits.replace(/^(...)(.{1,4})/, '$1 $2 ').trim()
}

export const plainMobile = (text: string) => text.replace(/\s/g, '')

/** The number in a text that needn't be a mobile's. */
export const readMobile = (text: string) => /^1\d{10}$/.exec(bare(text))?.[0]

/** An account goes by its mobile number, too. Keyboards leave a blank behind a name that they suggest. */
export const accountName = (text: string) => readMobile(text) ?? text.trim()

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
        const { value } = input
        const end = input.selectionStart!
        // Whoever deletes a blank means the digit before it.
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
