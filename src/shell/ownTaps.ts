const controls =
  'a, button, input, label, [role="button"], [role="tab"], [role="option"], [role="menuitem"], [role="checkbox"], [role="radio"], [role="switch"]'
const controlAt = (target: EventTarget | null) =>
  target instanceof Element ? target.closest(controls) : null

/**
 * The browser gives a tap to what lies under the finger when it is lifted. A button that took the place of another
 * meanwhile, because an answer came or a list moved, was not meant: its tap does nothing. A finger that came down
 * beside all buttons may mean the nearest: phones widen such a tap.
 */
export function keepTapsToTheirOwn() {
  let touched: Element | null = null
  const begin = ({ target }: Event) => void (touched = controlAt(target))
  const end = (event: MouseEvent) => {
    const control = controlAt(event.target)
    if ((event as PointerEvent).pointerType !== 'touch' || !touched || !control) return
    if (touched.contains(control) || control.contains(touched)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  document.addEventListener('pointerdown', begin, { capture: true, passive: true })
  document.addEventListener('click', end, { capture: true })
}
