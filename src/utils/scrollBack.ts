/** Milliseconds that a list may take to load its rows again. */
const PATIENCE = 10_000
/** Milliseconds without a change after which the rows count as drawn. Until then their heights are estimates. */
const CALM = 400

/**
 * Scrolls an element back to where the user left it. Its content may still be loading: it scrolls again after
 * each change, until the position is final or the user scrolls or leaves the page.
 */
export function scrollBack(find: () => Element | undefined, top: number) {
  // A kept-alive page restores its scroll position itself, to the row that was on show.
  if (!top || find()?.scrollTop) return
  const { href } = location
  let calm: ReturnType<typeof setTimeout> | undefined
  function follow() {
    clearTimeout(calm)
    if (location.href !== href) return end()
    const box = find()
    box?.scrollTo(0, top)
    if (box && Math.abs(box.scrollTop - top) < 2) calm = setTimeout(end, CALM)
  }
  const observer = new MutationObserver(follow)
  const timer = setTimeout(end, PATIENCE)
  const moves = ['touchstart', 'wheel', 'popstate']
  function end() {
    observer.disconnect()
    for (const each of [calm, timer]) clearTimeout(each)
    for (const move of moves) window.removeEventListener(move, end)
  }
  observer.observe(document.body, { childList: true, subtree: true })
  for (const move of moves) window.addEventListener(move, end, { passive: true })
  follow()
}
