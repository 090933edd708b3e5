import './keyboard.css'

/** A text with formats is one field, but longer than the screen: there it is the paragraph. */
function placeOfCursor(field: Element) {
  const node = (field.matches('[contenteditable]') && getSelection()?.anchorNode) || field
  return node instanceof Element ? node : node.parentElement!
}

/**
 * The keyboard takes half the screen, and must not cover what is typed. Web views that don't make the page lower for it,
 * as those of iPhones, are helped to: there it would lie over button bars, and the page be moved up for a field.
 * What is filled in at once is seen together, as far as there is room, inside `data-together`.
 */
export function makeRoomForKeyboard() {
  const view = window.visualViewport
  if (!view) return
  const page = document.documentElement
  let { height } = view

  function fit() {
    const isLower = view!.height < height
    height = view!.height
    // Two fingers make the view smaller, too.
    const isZoomed = view!.scale !== 1
    const covered = isZoomed ? 0 : Math.trunc(innerHeight - height)
    page.classList.toggle('over-keyboard', covered > 0)
    page.style.setProperty('--keyboard', `${covered}px`)
    if (isZoomed) return

    const field = document.activeElement
    if (field?.matches('input, textarea, [contenteditable]')) {
      if (isLower) field.closest('[data-together]')?.scrollIntoView()
      placeOfCursor(field).scrollIntoView({ block: 'nearest' })
    }
    putBack()
  }

  function putBack() {
    if (view!.scale === 1) window.scrollTo(0, 0)
  }

  view.addEventListener('resize', fit)
  window.addEventListener('scroll', putBack)
  fit()
}
