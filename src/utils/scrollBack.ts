/** So long, in milliseconds, a list may take until its rows are there again. */
const PATIENCE = 10_000

/**
 * Scrolls a box to where the user has left it. What stands there may still have to be loaded: the box follows its
 * content until the place is reached, or the user moves it.
 */
export function scrollBack(find: () => Element | undefined, top: number) {
  // A page from the page cache has come back by itself, to the row that was on show.
  if (find()?.scrollTop) return
  const reach = () => {
    const box = find()
    box?.scrollTo(0, top)
    return !!box && Math.abs(box.scrollTop - top) < 2
  }
  if (reach() || !top) return
  const observer = new MutationObserver(() => reach() && end())
  const timer = setTimeout(end, PATIENCE)
  const moves = ['touchstart', 'wheel', 'popstate']
  function end() {
    observer.disconnect()
    clearTimeout(timer)
    for (const move of moves) window.removeEventListener(move, end)
  }
  observer.observe(document.body, { childList: true, subtree: true })
  for (const move of moves) window.addEventListener(move, end, { passive: true })
}
