/** So long, in milliseconds, a list may take until its rows are there again. */
const PATIENCE = 10_000
/** Once nothing has changed for so long, its rows are as high as they stay: until they are drawn that is a guess. */
const CALM = 400

/**
 * Scrolls a box to where the user has left it. What stands there may still have to be loaded: the box follows its
 * content until the place is reached for good, or the user moves it or goes on.
 */
export function scrollBack(find: () => Element | undefined, top: number) {
  // A page from the page cache has come back by itself, to the row that was on show.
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
