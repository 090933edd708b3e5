import type { ObjectDirective } from 'vue'

const former = new WeakMap<HTMLElement, HTMLElement>()

/**
 * For what covers the page: it is read aloud when it opens, and has the keys, which else would reach what lies beneath.
 * Then they go back. Whoever is typing isn't disturbed.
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
