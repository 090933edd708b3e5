import type { ObjectDirective } from 'vue'

const former = new WeakMap<HTMLElement, HTMLElement>()

/**
 * For elements that cover the page. When one opens it gets the focus: screen readers read it, and keys don't reach the
 * page below. When it closes, the focus goes back. An input in which the user is typing keeps the focus.
 */
export const vFocus: ObjectDirective<HTMLElement, boolean | undefined> = {
  mounted(cover, { value: isCovering = true }) {
    const before = document.activeElement
    if (!isCovering || !(before instanceof HTMLElement)) return
    if (before.matches('input, textarea, [contenteditable]')) return
    former.set(cover, before)
    cover.focus({ preventScroll: true })
  },
  beforeUnmount(cover) {
    if (cover.contains(document.activeElement)) former.get(cover)?.focus({ preventScroll: true })
  },
}
