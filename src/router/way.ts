import type { RouterHistory } from 'vue-router'

/**
 * Notes in each new history entry at which positions the pages before it lie, for `useBackTo`: the browser only tells
 * the previous page. The notes begin anew when the user comes from another area, because a form with unsaved entries
 * may wait there, which a longer step back would pass.
 */
export function noteWay(history: RouterHistory) {
  const { push } = history
  history.push = (to, data) => {
    const [path = ''] = history.location.split('?')
    const { position, way } = window.history.state ?? {}
    const isSameArea = path.split('/')[1] === to.split('/')[1]
    push(to, { ...data, way: { ...(isSameArea && way), [path]: position } })
  }
}
