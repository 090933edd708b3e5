import './keyboard.css'

/**
 * What to keep in view: the field, or in a text editor (often longer than the screen) the paragraph with the cursor.
 */
function placeOfCursor(field: Element) {
  const node = (field.matches('[contenteditable]') && getSelection()?.anchorNode) || field
  return node instanceof Element ? node : node.parentElement!
}

/**
 * Keeps the focused field visible while the keyboard takes half the screen. Some web views, such as those of iPhones,
 * don't shorten the page when the keyboard opens: the keyboard would cover the buttons at the bottom, and push the page
 * up. Fields inside the same `data-together` are shown together, as far as there is room.
 */
export function makeRoomForKeyboard() {
  const view = window.visualViewport
  if (!view) return
  const page = document.documentElement
  let { height } = view

  function fit() {
    const isLower = view!.height < height
    height = view!.height
    // Zooming in with two fingers makes the visible part smaller, too.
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
