/**
 * The browser gives a tap to what lies under the finger when it is lifted. A button that took the place of another
 * meanwhile, because an answer came or a list moved, was not meant: its tap does nothing.
 */
export function keepTapsToTheirOwn() {
  let touched: EventTarget[] | undefined
  const begin = (event: Event) => void (touched = event.composedPath())
  const end = (event: MouseEvent) => {
    if ((event as PointerEvent).pointerType !== 'touch') return
    const button = (event.target as Element).closest('button, [role]')
    if (!button || !touched || touched.includes(button)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  document.addEventListener('pointerdown', begin, { capture: true, passive: true })
  document.addEventListener('click', end, { capture: true })
}
