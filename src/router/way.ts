import type { RouterHistory } from 'vue-router'

/** Pages on which only the source of a new goods is chosen: once that is saved, nobody goes back to them. */
const sources = /^\/goods\/(copyBuild|standardShop|shopsearch)|[?&]iscopy=/

/**
 * Notes in each new history entry at which positions the pages before it lie, for `useBackTo`: the browser only tells
 * the previous page. The notes begin anew behind all other pages, because a longer step back would lose what the user
 * has there, such as the results of a search or a form with unsaved entries. `visit` tells an entry from a former one at
 * the same position.
 */
export function noteWay(history: RouterHistory) {
  const { push } = history
  history.push = (to, data) => {
    const { location } = history
    const [path = ''] = location.split('?')
    const { position, way } = window.history.state ?? {}
    push(to, { ...data, visit: Date.now(), way: { ...(sources.test(location) && way), [path]: position } })
  }
}
